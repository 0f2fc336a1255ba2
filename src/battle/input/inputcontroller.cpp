#include "battle/input/inputcontroller.h"

#include "platform/gameobject.h"
#include "platform/ui/keymap.h"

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
        return ReadControls();
    if (type != Device && type != Keys)
        return;
    ReadKeyboard();
    hasJoystick_ |= type == Device;
    if (type == Keys)
        BindKeys();
}

/// Uses the controls of this object or its nearest parent that has some. Without any, all buttons read as released.
void InputController::ReadControls()
{
    Ref<Battle::IInput> controls;
    for (Ref<GameObject> at = object; at && !controls; at = at->transform->Parent())
        controls = at->Find<Battle::IInput>();
    getAxis_ = getAxisRaw_ = [controls](std::string_view name) { return controls ? controls->GetAxis(name) : 0; };
    getButton_ = [controls](std::string_view name) { return controls && controls->GetButton(name); };
}

void InputController::ReadKeyboard()
{
    getAxis_ = [](std::string_view name) { return keyboard.GetAxis(name); };
    getAxisRaw_ = [](std::string_view name) { return keyboard.GetAxisRaw(name); };
    getButton_ = [](std::string_view name) { return keyboard.GetButton(name); };
}

/// Adds missing entries to the keyboard's map. A button's entry has the name of its binding. An axis also needs two buttons, one for each
/// direction.
void InputController::BindKeys() const
{
    const auto either = [](const std::string& own, std::string_view standard) { return own.empty() ? std::string(standard) : own; };
    const auto bind = [&](const std::string& name, const std::string& key, std::string_view standard, const std::string& alternative) {
        if (!keyboard.IsKeyDefined(name))
            keyboard.SetKey({ name, either(key, standard), alternative });
    };
    for (const Reading& reading : readings_) {
        const InputReferences& binding = *reading.binding;
        const std::string& name = binding.inputButtonName;
        if (!binding.IsAxis()) {
            bind(name, binding.KwinputPositiveDefaultKey, "", binding.KwinputPositiveAlternativeKey);
            continue;
        }
        if (keyboard.IsAxisDefined(name))
            continue;
        const bool isAcross = binding.inputType == Enums::InputType::HorizontalAxisFB;
        const std::string negative = either(binding.KwinputNegativeKeyName, name + (isAcross ? "_Left" : "_Down"));
        const std::string positive = either(binding.KwinputPositiveKeyName, name + (isAcross ? "_Right" : "_Up"));
        bind(negative, binding.KwinputNegativeDefaultKey, isAcross ? "LeftArrow" : "DownArrow", binding.KwinputNegativeAlternativeKey);
        bind(positive, binding.KwinputPositiveDefaultKey, isAcross ? "RightArrow" : "UpArrow", binding.KwinputPositiveAlternativeKey);
        keyboard.SetAxis({ name, negative, positive });
    }
}

/// Returns the present state of an axis or a button in the selected source.
InputEvents InputController::ReadInput(const InputReferences& binding)
{
    if (!binding.IsAxis())
        return InputEvents(getButton_ && getButton_(binding.inputButtonName));
    if (!getAxis_)
        return {};
    float axis = getAxis_(binding.inputButtonName), raw = getAxisRaw_(binding.inputButtonName);
    if (hasJoystick_ && !binding.joystickAxisName.empty()) {
        axis += getAxis_(binding.joystickAxisName);
        raw += getAxisRaw_(binding.joystickAxisName);
    }
    return { axis, raw };
}

}
