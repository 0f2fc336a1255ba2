#include "battle/input/ostrelcontroller.h"

#include "platform/world.h"

DESCRIBE(M::OstrelController, isCPU, isEnable)

namespace M {

AbstractInputController* OstrelController::Child() const { return (isCPU && cpuController_ ? cpuController_ : humanController_).Get(); }

std::vector<AbstractInputController::Binding> OstrelController::Bindings() const
{
    std::vector<Binding> all;
    for (const Reading& reading : readings_)
        all.push_back(reading.binding);
    return all;
}

/// Gives the controller the present bindings.
void OstrelController::Adopt(const Ref<AbstractInputController>& controller) const
{
    if (controller && !readings_.empty())
        controller->Initialize(Bindings());
}

void OstrelController::humanController(Ref<AbstractInputController> controller)
{
    humanController_ = controller;
    Adopt(controller);
}

void OstrelController::cpuController(Ref<AbstractInputController> controller)
{
    cpuController_ = controller;
    Adopt(controller);
}

void OstrelController::Initialize(const std::vector<Binding>& bindings)
{
    AbstractInputController::Initialize(bindings);
    Adopt(cpuController_);
    Adopt(humanController_);
}

/// Adds a binding here and to both controllers, unless there is one for the same button already.
void OstrelController::AddNewInput(const Binding& binding)
{
    if (!binding || GetInputReference(binding->engineRelatedButton))
        return;
    AbstractInputController::AddNewInput(binding);
    for (const auto& child : { humanController_, cpuController_ }) {
        if (child)
            child->AddNewInput(binding);
    }
}

void OstrelController::ClearInput()
{
    AbstractInputController::ClearInput();
    for (const auto& child : { humanController_, cpuController_ }) {
        if (child)
            child->ClearInput();
    }
}

/// Returns the latest sample of the controller that is in use.
InputEvents OstrelController::ReadInput(const InputReferences& binding)
{
    const AbstractInputController* child = Child();
    const Reading* reading = child ? child->Find(&binding) : nullptr;
    return reading ? reading->inputs : InputEvents();
}

std::vector<Enums::ButtonPress> OstrelController::Unread()
{
    AbstractInputController* child = Child();
    return child ? child->Unread() : std::vector<Enums::ButtonPress>();
}

/// Reads the next input of the queue from the network.
void OstrelController::ReadNetInput()
{
    if (AbstractInputController* child = Child())
        child->ReadNetInput();
    if (isEnable)
        TakeReadings();
}

size_t OstrelController::readDataCount() const
{
    const AbstractInputController* child = Child();
    return child ? child->readDataCount() : 0;
}

/// Lets the controllers take the input of this frame.
void OstrelController::DoUpdate()
{
    if (!isEnable)
        return;
    updateFrameCount_ = world.clock.Frame();
    if (isCPU && cpuController_)
        cpuController_->DoUpdate();
    if (humanController_)
        humanController_->DoUpdate();
}

/// Passes on the input of the controller that is in use, of the player or the computer, to the next physics step.
void OstrelController::DoFixedUpdate()
{
    if (!Enabled())
        return;
    AbstractInputController* child = Child();
    if (child)
        child->ReadNetInput();
    if (!isEnable)
        return;
    if (updateFrameCount_ == world.clock.Frame())
        DoUpdate();
    if (child) {
        child->autoClearFixedUpdateInputReferencesList = false;
        child->DoFixedUpdate();
    }
    TakeReadings();
}

/// Copies the samples of the controller that is in use.
void OstrelController::TakeReadings()
{
    const AbstractInputController* child = Child();
    for (Reading& reading : readings_) {
        const Reading* theirs = child ? child->Find(reading.binding.get()) : nullptr;
        reading.previousInputs = theirs ? theirs->previousInputs : reading.inputs;
        reading.inputs = theirs ? theirs->inputs : InputEvents();
    }
}

}
