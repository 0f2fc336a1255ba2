#pragma once

#include "battle/input/stick/qtcjoystick.h"
#include "platform/component.h"

namespace Town {

/// The joystick of the main screen, which moves the player's character in town.
class TownStick : public M_QtcJoystick {
protected:
    void OnCreate() override;

private:
    void Steer(glm::vec2 way);
    void Stop() { Steer({ 0, 0 }); }
};

/// Makes characters and buildings transparent that stand between the camera and the player's character.
class SeeThrough : public Component {
private:
    void OnAfterFrame() override;
};

}
