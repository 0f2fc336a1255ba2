#pragma once

#include "platform/component.h"
#include "presentation/stick/qtcjoystick.h"

namespace Town {

/// The stick of the main screen, which steers the player's figure in town.
class TownStick : public M_QtcJoystick {
protected:
    void OnCreate() override;

private:
    void Steer(glm::vec2 way);
    void Stop() { Steer({ 0, 0 }); }
};

/// Figures and buildings that stand between the camera and the player's figure let it be seen.
class SeeThrough : public Component {
private:
    void OnAfterFrame() override;
};

}
