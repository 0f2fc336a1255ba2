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

/// One of the day's free stamina gifts, in the form that its screen shows.
struct UserActionGet {
    int32_t id = 0, status = 0, actionNum = 0;
    std::string titleStr;
    int32_t repickSpar = 0; // price for collecting the gift after its time, in pearls
    std::string award;
};
struct UserActivityAction : UserActionGet { };

/// One of the deposits that the bank offers.
struct UserActivityBank {
    int32_t id = 0, status = 0;
    float earningsPercent = 0.1f;
    int32_t deposit = 0, award = 0;
};
