#pragma once

#include "platform/component.h"

#include <glm/gtc/quaternion.hpp>

/// Follows a value that trembles: large steps soon, small ones slowly.
class ShakeNot {
public:
    struct Times {
        float dis = 0.05f, timeShort = 0.1f, timeLong = 1; // a step of more than `dis` takes the short time
    };
    /// To be called once in a frame of that length. Returns the smooth value.
    float Update(float wanted, float seconds, const Times& times);

private:
    float cur_ = 0, target_ = 0, speed_ = 0;
    bool isNew_ = true;
};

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
    ShakeNot::Times smoothing;

private:
    void OnStart() override;
    void OnFrame() override;
    void Pose(const glm::vec3& position, const glm::quat& rotation);

    glm::vec3 originalPosition { 0 }, originalTarget_ { 0 };
    glm::quat originalRotation { 1, 0, 0, 0 };
    ShakeNot shakeNotX, shakeNotY;
};
