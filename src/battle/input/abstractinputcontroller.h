#pragma once

#include "battle/input/inputreferences.h"

#include "platform/component.h"

#include <deque>

namespace M {

/// Reads a fighter's axes and buttons. Each frame takes a sample; each physics step uses the latest one, so the fight depends only on what
/// its steps have read. If a button changes several times between two steps, the changes are queued, one for each step. Derived classes
/// define where the samples come from.
class AbstractInputController : public Component {
public:
    using Binding = Ptr<InputReferences>;

    /// The samples of one axis or button.
    struct Reading {
        Binding binding;
        InputEvents frame; // the latest sample
        std::deque<InputEvents> waiting; // changes of a button that no step has used yet
        InputEvents inputs, previousInputs, lastPreviousInputs; // used by this step and the two before it
        bool hasChanged = false; // true: the next step must update `inputs`
    };

    /// Replaces all bindings, with nothing pressed.
    virtual void Initialize(const std::vector<Binding>& bindings);
    /// Adds a binding, unless there is one for the same button already.
    virtual void AddNewInput(const Binding& binding);
    /// Releases all buttons and axes. The bindings stay.
    virtual void ClearInput();
    virtual void ResetInput() { ClearInput(); }
    /// Takes the samples. Called after each frame.
    virtual void DoUpdate();
    /// Takes the input for this physics step: the latest sample of each axis, and the next queued change of each button.
    virtual void DoFixedUpdate();
    /// Updates the `temp...` fields of all bindings for this step.
    virtual void DoInputInfoUpdate(float deltaTime);
    /// Returns the buttons whose press no physics step has processed yet.
    virtual std::vector<Enums::ButtonPress> Unread();
    /// Applies the oldest input in the queue from the network.
    virtual void ReadNetInput() { }
    /// The number of inputs in that queue.
    virtual size_t readDataCount() const { return 0; }
    virtual void SelectInputType([[maybe_unused]] int32_t type) { }

    bool isReady() const { return isReady_; }
    const std::vector<Reading>& readings() const { return readings_; }
    /// Returns null for an unknown binding.
    Reading* Find(const InputReferences* binding);
    const Reading* Find(const InputReferences* binding) const { return const_cast<AbstractInputController*>(this)->Find(binding); }
    Binding GetInputReference(Enums::ButtonPress button) const;
    Binding GetInputReference(std::string_view name) const;

    float GetAxis(const InputReferences* binding) const { return Current(binding).axis; }
    float GetAxisRaw(const InputReferences* binding) const { return Current(binding).axisRaw; }
    bool GetButton(const InputReferences* binding) const { return Current(binding).button; }
    bool GetButtonDown(const InputReferences* binding) const;
    bool GetButtonUp(const InputReferences* binding) const;
    // True if any binding of this button meets the condition.
    bool GetButton(Enums::ButtonPress button) const;
    bool GetButtonDown(Enums::ButtonPress button) const;
    bool GetButtonUp(Enums::ButtonPress button) const;

    /// If true, a binding's previous readings are updated only in steps after a change. If false, they are updated in every step once the
    /// binding has changed, so that `previousInputs` is always the reading of the last step.
    bool autoClearFixedUpdateInputReferencesList = true;

protected:
    virtual InputEvents ReadInput(const InputReferences& binding) = 0;
    void OnDestroy() override { ClearInput(); }

    std::vector<Reading> readings_;

private:
    InputEvents Current(const InputReferences* binding) const;
    template <class Test> bool AnyButton(Enums::ButtonPress button, Test&& test) const;
    void UpdateButton(InputReferences& binding, const Reading& reading, float deltaTime) const;
    static void UpdateAxis(InputReferences& binding, float deltaTime);

    bool isReady_ = false;
};

}
