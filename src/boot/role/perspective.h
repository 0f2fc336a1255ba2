#pragma once

#include "platform/component.h"

#include <glm/gtc/quaternion.hpp>

/// Moves and turns the picture of the cover a little as the device is tilted.
class Perspective : public Component {
public:
    /// Switches it off and brings the picture back to where it began, in half a second.
    Routine Rest();

    bool isInput = true; // reads the device; else `acceleration` is set from outside
    glm::vec3 acceleration { 0 };

    glm::vec2 basePosX { -0.15f, 0.15f }, basePosY { -0.8f, -0.9f }; // of the device, for the full way
    glm::vec2 rangePosX { -0.4f, 0.4f }, rangePosY { -0.12f, 0.12f };
    glm::vec2 rangeRotX { 0.5f, -0.5f }, rangeRotY { 0.8f, -0.8f }; // degrees
    /// A change larger than `dis` takes the short time, a smaller one the long.
    struct Smoothing {
        float dis = 0.05f, timeShort = 0.1f, timeLong = 1;
    } smoothing;

private:
    /// Follows a value: a jump at once, small changes slowly.
    struct Smoother {
        float Follow(float target, float seconds, const Smoothing& smoothing);
        float value = 0, target = 0, speed = 0;
        bool isNew = true;
    };

    void OnStart() override;
    void OnFrame() override;
    void Pose(const glm::vec3& position, const glm::quat& rotation);

    glm::vec3 originalPosition { 0 }, originalTarget_ { 0 };
    glm::quat originalRotation { 1, 0, 0, 0 };
    Smoother shakeNotX, shakeNotY;
};
