#pragma once

#include "platform/gameobject.h"

/// The controls of the town.
class Town_Controller {
public:
    /// Shows or hides the joystick, while there is one.
    static void SetJoystickActive(bool active)
    {
        if (joystick && joystick->Active() != active)
            joystick->Active(active);
    }

    /// The town's screen enters it.
    static inline Ref<GameObject> joystick;
};
