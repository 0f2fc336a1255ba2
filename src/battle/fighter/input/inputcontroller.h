#pragma once

#include "battle/fighter/input/abstractinputcontroller.h"
#include "battle/fighter/input/iinput.h"

#include <functional>

namespace M {

/// A player's input: from the fighter's own controls, which the screen's buttons and stick set, or from a keyboard.
class InputController : public AbstractInputController {
public:
    /// Keys: as Device, but what the keyboard doesn't know yet gets keys of its own.
    enum Source : int32_t { Device, Controls, Keys };

    void Initialize(const std::vector<Binding>& bindings) override;
    /// Chooses the source; another number changes nothing.
    void SelectInputType(int32_t type) override;

protected:
    InputEvents ReadInput(const InputReferences& binding) override;

private:
    void ReadControls();
    void ReadKeyboard();
    void BindKeys() const;

    std::function<float(std::string_view)> getAxis_, getAxisRaw_;
    std::function<bool(std::string_view)> getButton_;
    bool hasJoystick_ = false; // an axis is the sum of keys and joystick
};

}
