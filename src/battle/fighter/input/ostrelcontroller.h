#pragma once

#include "battle/fighter/input/abstractinputcontroller.h"

namespace M {

/// A fighter's input, whoever it comes from: a player, or a fighter that thinks for itself. Both are input controllers of
/// their own; the fighter reads only this one.
class OstrelController : public AbstractInputController {
public:
    void Initialize(const std::vector<Binding>& bindings) override;
    void AddNewInput(const Binding& binding) override;
    void ClearInput() override;
    void DoUpdate() override;
    void DoFixedUpdate() override;
    std::vector<Enums::ButtonPress> Unread() override;
    void ReadNetInput() override;
    size_t readDataCount() const override;

    const Ref<AbstractInputController>& humanController() const { return humanController_; }
    /// Sets the controller, which gets the present bindings.
    void humanController(Ref<AbstractInputController> controller);
    const Ref<AbstractInputController>& cpuController() const { return cpuController_; }
    void cpuController(Ref<AbstractInputController> controller);

    bool isCPU = false; // the second one counts, if there is one
    bool isEnable = true; // otherwise nothing is read

protected:
    InputEvents ReadInput(const InputReferences& binding) override;

private:
    /// The one that counts, or null.
    AbstractInputController* Child() const;
    void TakeReadings();
    void Adopt(const Ref<AbstractInputController>& controller) const;
    std::vector<Binding> Bindings() const;

    Ref<AbstractInputController> humanController_, cpuController_;
    uint64_t updateFrameCount_ = UINT64_MAX;
};

}
