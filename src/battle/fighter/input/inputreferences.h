#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/ref.h"

#include <string>
#include <vector>

/// One reading of an axis or a button. The default is no input.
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

/// An axis or a button of one fighter: what it is bound to, and what it does in this physics step.
struct InputReferences {
    /// The same binding for another fighter, untouched.
    Ptr<InputReferences> Clone() const;
    bool IsAxis() const { return inputType <= Enums::InputType::VerticalAxis || inputType == Enums::InputType::RotateAxis; }

    std::string inputButtonName; // also its name in network messages
    Enums::InputType inputType = Enums::InputType::HorizontalAxisFB;
    /// For an axis, the direction in which it was pushed last.
    Enums::ButtonPress engineRelatedButton = Enums::ButtonPress::Foward;
    std::string joystickAxisName;
    // Keys, for players with a keyboard. An empty key is that of its name's end.
    std::string KwinputPositiveKeyName, KwinputPositiveDefaultKey, KwinputPositiveAlternativeKey;
    std::string KwinputNegativeKeyName, KwinputNegativeDefaultKey, KwinputNegativeAlternativeKey;

    // This step
    bool tempButton = false; // pressed
    bool tempButtonDown = false; // never set: combinations of two buttons are not played
    bool tempDoButtonDown = false; // since this step
    bool tempDoButton = false; // since an earlier one
    bool tempDoButtonUp = false; // released in this step
    float tempAxisRaw = 0;
    float tempHeldDown = 0; // for how many seconds before this step
    float tempLastHeldDown = 0; // the same, kept for the release
    float heldDown = 0;
    uint64_t currentFrameCount = UINT64_MAX; // in which it went down
};

/// The bindings that the battle's settings begin with. Three axes come first; then the buttons, as moves name them:
///
/// | "attack1" to "attack3" | "skill1" to "skill10" | "roll"   |
/// | Button1 to Button3     | Button4 to Button13   | Button14 |
std::vector<Ptr<InputReferences>> StandardInputs();

}
