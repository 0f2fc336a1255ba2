#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/ref.h"

#include <string>
#include <vector>

/// One sample of an axis or a button. By default nothing is pressed.
struct InputEvents {
    InputEvents() = default;
    explicit InputEvents(bool button)
        : button(button)
    {
    }
    explicit InputEvents(float axis)
        : InputEvents(axis, axis)
    {
    }
    /// An axis counts as pressed when its raw value isn't 0.
    InputEvents(float axis, float axisRaw)
        : axis(axis)
        , axisRaw(axisRaw)
        , button(axisRaw != 0)
    {
    }
    bool operator==(const InputEvents&) const = default;

    float axis = 0, axisRaw = 0;
    bool button = false;
};

namespace M {

/// The binding of an axis or button of one fighter, and its state in this physics step.
struct InputReferences {
    /// Returns a copy for another fighter, with nothing pressed.
    Ptr<InputReferences> Clone() const;
    bool IsAxis() const { return inputType <= Enums::InputType::VerticalAxis || inputType == Enums::InputType::RotateAxis; }

    std::string inputButtonName; // also identifies the binding in network messages
    Enums::InputType inputType = Enums::InputType::HorizontalAxisFB;
    /// The button. For an axis, the direction in which it was pushed last.
    Enums::ButtonPress engineRelatedButton = Enums::ButtonPress::Foward;
    std::string joystickAxisName;
    // Keys of the keyboard. For an axis, an empty key means the arrow key of that direction.
    std::string KwinputPositiveKeyName, KwinputPositiveDefaultKey, KwinputPositiveAlternativeKey;
    std::string KwinputNegativeKeyName, KwinputNegativeDefaultKey, KwinputNegativeAlternativeKey;

    // State in this physics step
    bool tempButton = false; // pressed
    bool tempButtonDown = false; // always false; combinations of two buttons aren't supported
    bool tempDoButtonDown = false; // pressed in this step
    bool tempDoButton = false; // held since an earlier step
    bool tempDoButtonUp = false; // released in this step
    float tempAxisRaw = 0;
    float tempHeldDown = 0; // seconds for which it had been held before this step
    float tempLastHeldDown = 0; // the same, but not reset when it is released
    float heldDown = 0;
    uint64_t currentFrameCount = UINT64_MAX; // number of the frame in which it was pressed
};

/// The bindings that the battle's settings begin with. Three axes come first; then the buttons, as moves name them:
///
/// | "attack1" to "attack3" | "skill1" to "skill10" | "roll"   |
/// | Button1 to Button3     | Button4 to Button13   | Button14 |
std::vector<Ptr<InputReferences>> StandardInputs();

}
