/*
 * Connects a fighter's named bindings to the controls object of the fight. SelectInputType looks
 * once through this object and its parents and stores functions that read the nearest controls
 * found; ReadInput then calls them for each binding.
 */
#include "battle/fighter/input/inputcontroller.h"

#include "platform/gameobject.h"

DESCRIBE(M::InputController)

namespace M {

void InputController::Initialize(const std::vector<Binding>& bindings)
{
    AbstractInputController::Initialize(bindings);
    SelectInputType(Controls);
}

void InputController::SelectInputType(int32_t type)
{
    if (type == Controls)
        ReadControls();
}

/// Without controls on this object or above it, everything reads as released.
void InputController::ReadControls()
{
    Ref<Battle::IInput> controls;
    for (Ref<GameObject> at = object; at && !controls; at = at->transform->Parent())
        controls = at->Find<Battle::IInput>();
    // The functions keep the controls found now, so controls that are added or replaced later are
    // read only after SelectInputType(Controls) has run again.
    getAxis_ = getAxisRaw_ = [controls](std::string_view name) { return controls ? controls->GetAxis(name) : 0; };
    getButton_ = [controls](std::string_view name) { return controls && controls->GetButton(name); };
}

InputEvents InputController::ReadInput(const InputReferences& binding)
{
    if (!binding.IsAxis())
        return InputEvents(getButton_ && getButton_(binding.inputButtonName));
    if (!getAxis_)
        return {};
    float axis = getAxis_(binding.inputButtonName), raw = getAxisRaw_(binding.inputButtonName);
    // Both sources are added without a limit: 1 and 1 give 2, while 1 and -1 give 0, which counts
    // as not pressed.
    if (hasJoystick_ && !binding.joystickAxisName.empty()) {
        axis += getAxis_(binding.joystickAxisName);
        raw += getAxisRaw_(binding.joystickAxisName);
    }
    return { axis, raw };
}

}
