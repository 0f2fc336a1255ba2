#pragma once

#include "battle/fighter/input/inputreferences.h"

#include "platform/component.h"

#include <deque>

namespace M {

/// Reads a fighter's axes and buttons. Each frame samples them; each physics step moves the samples on, so that a fight knows
/// only what there was in its steps. A button that changes more often than there are steps gives each of its changes a step of its own.
/// Who derives from it says where the samples come from.
class AbstractInputController : public Component {
public:
    using Binding = Ptr<InputReferences>;

    /// What is known of one binding.
    struct Reading {
        Binding binding;
        InputEvents frame; // sampled last
        std::deque<InputEvents> waiting; // changes of a button that no step has taken yet
        InputEvents inputs, previousInputs, lastPreviousInputs; // of this step and those before
        bool hasChanged = false; // since the history moved on
    };

    virtual void Initialize(const std::vector<Binding>& bindings);
    /// Ignored when there is one for that button already.
    virtual void AddNewInput(const Binding& binding);
    /// Releases all buttons and axes. The bindings stay.
    virtual void ClearInput();
    virtual void ResetInput() { ClearInput(); }
    /// Called after each frame.
    virtual void DoUpdate();
    /// Called at the end of each physics step.
    virtual void DoFixedUpdate();
    /// Works out what each binding does in this step.
    virtual void DoInputInfoUpdate(float deltaTime);
    /// Returns the buttons that went down since the last step.
    virtual std::vector<Enums::ButtonPress> Unread();
    /// Takes over the oldest of the changes that have come through the network.
    virtual void ReadNetInput() { }
    /// How many of them wait.
    virtual size_t readDataCount() const { return 0; }
    virtual void SelectInputType([[maybe_unused]] int32_t type) { }

    bool isReady() const { return isReady_; }
    const std::vector<Reading>& readings() const { return readings_; }
    /// Null for an unknown one.
    Reading* Find(const InputReferences* binding);
    const Reading* Find(const InputReferences* binding) const { return const_cast<AbstractInputController*>(this)->Find(binding); }
    Binding GetInputReference(Enums::ButtonPress button) const;
    Binding GetInputReference(std::string_view name) const;

    float GetAxis(const InputReferences* binding) const { return Current(binding).axis; }
    float GetAxisRaw(const InputReferences* binding) const { return Current(binding).axisRaw; }
    bool GetButton(const InputReferences* binding) const { return Current(binding).button; }
    bool GetButtonDown(const InputReferences* binding) const;
    bool GetButtonUp(const InputReferences* binding) const;
    // The same for any binding of that button.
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
