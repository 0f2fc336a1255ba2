#pragma once

#include "battle/input/abstractinputcontroller.h"

namespace M {

/// The input that a fighter uses. It forwards either the controller of a player or that of a computer-controlled fighter.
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
    /// Sets the player's controller and gives it the present bindings.
    void humanController(Ref<AbstractInputController> controller);
    const Ref<AbstractInputController>& cpuController() const { return cpuController_; }
    void cpuController(Ref<AbstractInputController> controller);

    bool isCPU = false; // true: cpuController is used, unless it is null
    bool isEnable = true; // false: no input is read

protected:
    InputEvents ReadInput(const InputReferences& binding) override;

private:
    /// The controller that is in use, or null.
    AbstractInputController* Child() const;
    void TakeReadings();
    void Adopt(const Ref<AbstractInputController>& controller) const;
    std::vector<Binding> Bindings() const;

    Ref<AbstractInputController> humanController_, cpuController_;
    uint64_t updateFrameCount_ = UINT64_MAX;
};

}
