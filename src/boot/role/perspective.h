#pragma once

#include "platform/component.h"

#include <glm/gtc/quaternion.hpp>

/// Smooths a value that fluctuates: it follows large changes quickly, and small ones slowly.
class ShakeNot {
public:
    struct Times {
        // in seconds; a change of more than `dis` takes `timeShort`, any other `timeLong`
        float dis = 0.05f, timeShort = 0.1f, timeLong = 1;
    };
    /// Must be called once per frame with its length. Returns the smoothed value of the last frame.
    float Update(float wanted, float seconds, const Times& times);

private:
    float cur_ = 0, target_ = 0, speed_ = 0;
    bool isNew_ = true;
};

/// Moves and turns the picture of the start screen a little when the device is tilted.
class Perspective : public Component {
public:
    /// Switches the movement off, and returns the picture to its original position within half a second.
    Routine Rest();

    bool isInput = true; // whether the device's sensor is used; otherwise other code sets `acceleration`
    glm::vec3 acceleration { 0 };

    // range of the sensor's values that moves the picture from one end to the other
    glm::vec2 basePosX { -0.15f, 0.15f }, basePosY { -0.8f, -0.9f };
    glm::vec2 rangePosX { -0.4f, 0.4f }, rangePosY { -0.12f, 0.12f };
    glm::vec2 rangeRotX { 0.5f, -0.5f }, rangeRotY { 0.8f, -0.8f }; // in degrees
    ShakeNot::Times smoothing;

private:
    void OnStart() override;
    void OnFrame() override;
    void Pose(const glm::vec3& position, const glm::quat& rotation);

    glm::vec3 originalPosition { 0 }, originalTarget_ { 0 };
    glm::quat originalRotation { 1, 0, 0, 0 };
    ShakeNot shakeNotX, shakeNotY;
};
