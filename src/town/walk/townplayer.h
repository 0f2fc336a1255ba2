#pragma once

#include "platform/data.h"

#include <glm/glm.hpp>

/// Another player in the town, as the town server describes them in its messages.
struct UserVo {
    void SetUserVo(const UserVo& other) { *this = other; }
    void SetPosition(float x, float y, float z) { position = { x, y, z }; }
    void SetRotation(float x, float y, float z) { rotation = { x, y, z }; }
    void SetTargetPos(float x, float y, float z) { targetPos = { x, y, z }; }
    void SetVelocity(float x, float y, float z) { velocity = { x, y, z }; }
    void SetUID(int32_t u) { uid = u; }
    void SetState(int32_t s) { state = s; }
    /// Returns whether the target's position is more than a step away.
    bool LimitCompare(const UserVo& target) const;

    glm::vec3 position { 0 }, rotation { 0 }, targetPos { 0 }, velocity { 0 };
    int32_t state = 0, uid = 0;
};
