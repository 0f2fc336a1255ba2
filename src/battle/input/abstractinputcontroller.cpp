#include "battle/input/abstractinputcontroller.h"

#include "platform/world.h"

#include <fmt/format.h>

#include <cmath>

DESCRIBE(M::InputReferences, inputButtonName, inputType, engineRelatedButton, joystickAxisName, KwinputPositiveKeyName,
    KwinputPositiveDefaultKey, KwinputPositiveAlternativeKey, KwinputNegativeKeyName, KwinputNegativeDefaultKey,
    KwinputNegativeAlternativeKey)

namespace M {

using Enums::ButtonPress, Enums::InputType;

Ptr<InputReferences> InputReferences::Clone() const
{
    const auto clone = New<InputReferences>();
    clone->inputButtonName = inputButtonName;
    clone->inputType = inputType;
    clone->engineRelatedButton = engineRelatedButton;
    clone->joystickAxisName = joystickAxisName;
    clone->KwinputPositiveKeyName = KwinputPositiveKeyName;
    clone->KwinputPositiveDefaultKey = KwinputPositiveDefaultKey;
    clone->KwinputPositiveAlternativeKey = KwinputPositiveAlternativeKey;
    clone->KwinputNegativeKeyName = KwinputNegativeKeyName;
    clone->KwinputNegativeDefaultKey = KwinputNegativeDefaultKey;
    clone->KwinputNegativeAlternativeKey = KwinputNegativeAlternativeKey;
    return clone;
}

std::vector<Ptr<InputReferences>> StandardInputs()
{
    std::vector<Ptr<InputReferences>> all;
    const auto add = [&](std::string name, InputType type, int32_t button = int32_t(ButtonPress::Foward)) {
        const auto made = New<InputReferences>();
        made->inputButtonName = std::move(name);
        made->inputType = type;
        made->engineRelatedButton = ButtonPress(button);
        all.push_back(made);
    };
    add("horizontalFB", InputType::HorizontalAxisFB);
    add("horizontalLR", InputType::HorizontalAxisLR);
    add("rotate", InputType::RotateAxis);
    int32_t button = int32_t(ButtonPress::Button1);
    for (int32_t i = 1; i <= 3; ++i)
        add(fmt::format("attack{}", i), InputType::Button, button++);
    for (int32_t i = 1; i <= 10; ++i)
        add(fmt::format("skill{}", i), InputType::Button, button++);
    add("roll", InputType::Button, button);
    return all;
}

void AbstractInputController::Initialize(const std::vector<Binding>& bindings)
{
    readings_.clear();
    for (const Binding& binding : bindings) {
        if (!binding)
            continue;
        binding->heldDown = 0;
        readings_.push_back({ binding });
    }
    isReady_ = true;
}

void AbstractInputController::AddNewInput(const Binding& binding)
{
    if (!binding || GetInputReference(binding->engineRelatedButton))
        return;
    binding->heldDown = 0;
    readings_.push_back({ binding });
}

void AbstractInputController::ClearInput()
{
    for (Reading& reading : readings_)
        reading = { reading.binding };
}

// Samples and steps

void AbstractInputController::DoUpdate()
{
    if (!Enabled())
        return;
    for (Reading& reading : readings_) {
        const InputEvents now = ReadInput(*reading.binding);
        if (now != reading.frame && !reading.binding->IsAxis())
            reading.waiting.push_back(now);
        reading.hasChanged |= now != reading.frame;
        reading.frame = now;
    }
}

void AbstractInputController::DoFixedUpdate()
{
    if (!Enabled())
        return;
    for (Reading& reading : readings_) {
        if (!reading.hasChanged)
            continue;
        reading.lastPreviousInputs = reading.previousInputs;
        reading.previousInputs = reading.inputs;
        reading.inputs = reading.waiting.empty() ? reading.frame : reading.waiting.front();
        if (!reading.waiting.empty())
            reading.waiting.pop_front();
        reading.hasChanged = !autoClearFixedUpdateInputReferencesList || !reading.waiting.empty();
    }
}

std::vector<ButtonPress> AbstractInputController::Unread()
{
    DoUpdate();
    std::vector<ButtonPress> pressed;
    for (const Reading& reading : readings_) {
        if (!reading.binding->IsAxis() && std::ranges::any_of(reading.waiting, &InputEvents::button))
            pressed.push_back(reading.binding->engineRelatedButton);
    }
    return pressed;
}

void AbstractInputController::DoInputInfoUpdate(float deltaTime)
{
    for (const Reading& reading : readings_) {
        InputReferences& binding = *reading.binding;
        binding.tempAxisRaw = reading.inputs.axisRaw;
        binding.tempLastHeldDown = binding.tempHeldDown = binding.heldDown;
        if (binding.IsAxis())
            UpdateAxis(binding, deltaTime);
        else
            UpdateButton(binding, reading, deltaTime);
    }
}

/// Derives from two successive inputs whether the button was pressed, held or released.
void AbstractInputController::UpdateButton(InputReferences& binding, const Reading& reading, float deltaTime) const
{
    const uint64_t frame = world.clock.Frame();
    const bool isHeld = reading.inputs.button, wasHeld = reading.previousInputs.button;
    const bool goesOn = isHeld && (wasHeld || (deltaTime > 0 && frame == binding.currentFrameCount));
    binding.tempButton = isHeld;
    binding.tempButtonDown = false;
    binding.tempDoButtonUp = !isHeld && wasHeld;
    binding.tempDoButtonDown = isHeld && !goesOn;
    binding.tempDoButton = goesOn;
    if (binding.tempDoButtonDown) {
        binding.currentFrameCount = frame;
        binding.heldDown = binding.tempHeldDown = 0;
    }
    binding.heldDown = isHeld ? binding.heldDown + deltaTime : 0;
}

/// Updates the direction in which an axis is pushed, and for how long.
void AbstractInputController::UpdateAxis(InputReferences& binding, float deltaTime)
{
    const float value = binding.tempAxisRaw;
    if (value == 0) {
        binding.heldDown = binding.tempHeldDown = 0;
        return;
    }
    const auto either = [&](ButtonPress positive, ButtonPress negative) { return value > 0 ? positive : negative; };
    switch (binding.inputType) {
    case InputType::HorizontalAxisFB: binding.engineRelatedButton = either(ButtonPress::Foward, ButtonPress::Back); break;
    case InputType::HorizontalAxisLR: binding.engineRelatedButton = either(ButtonPress::Right, ButtonPress::Left); break;
    case InputType::VerticalAxis: binding.engineRelatedButton = either(ButtonPress::Up, ButtonPress::Down); break;
    default:
        if (std::abs(value) < 1e-6f)
            return;
        binding.engineRelatedButton = ButtonPress::None;
    }
    binding.heldDown += deltaTime;
}

// Queries

AbstractInputController::Reading* AbstractInputController::Find(const InputReferences* binding)
{
    const auto found = std::ranges::find(readings_, binding, [](const Reading& reading) { return reading.binding.get(); });
    return found == readings_.end() ? nullptr : &*found;
}

AbstractInputController::Binding AbstractInputController::GetInputReference(ButtonPress button) const
{
    const auto found = std::ranges::find(readings_, button, [](const Reading& reading) { return reading.binding->engineRelatedButton; });
    return found == readings_.end() ? nullptr : found->binding;
}

AbstractInputController::Binding AbstractInputController::GetInputReference(std::string_view name) const
{
    const auto found
        = std::ranges::find(readings_, name, [](const Reading& reading) -> std::string_view { return reading.binding->inputButtonName; });
    return found == readings_.end() ? nullptr : found->binding;
}

/// Returns the sample of a binding that this physics step uses.
InputEvents AbstractInputController::Current(const InputReferences* binding) const
{
    const Reading* reading = Find(binding);
    return reading ? reading->inputs : InputEvents();
}

bool AbstractInputController::GetButtonDown(const InputReferences* binding) const
{
    const Reading* reading = Find(binding);
    return reading && reading->inputs.button && !reading->previousInputs.button;
}

bool AbstractInputController::GetButtonUp(const InputReferences* binding) const
{
    const Reading* reading = Find(binding);
    return reading && !reading->inputs.button && reading->previousInputs.button;
}

/// Returns whether any binding of this button passes the test.
template <class Test> bool AbstractInputController::AnyButton(ButtonPress button, Test&& test) const
{
    return std::ranges::any_of(readings_, [&](const Reading& reading) {
        const InputReferences* binding = reading.binding.get();
        return !binding->IsAxis() && binding->engineRelatedButton == button && test(binding);
    });
}

bool AbstractInputController::GetButton(ButtonPress button) const
{
    return AnyButton(button, [&](const InputReferences* binding) { return GetButton(binding); });
}

bool AbstractInputController::GetButtonDown(ButtonPress button) const
{
    return AnyButton(button, [&](const InputReferences* binding) { return GetButtonDown(binding); });
}

bool AbstractInputController::GetButtonUp(ButtonPress button) const
{
    return AnyButton(button, [&](const InputReferences* binding) { return GetButtonUp(binding); });
}

}
