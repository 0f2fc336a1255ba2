#pragma once

#include "battle/input/abstractinputcontroller.h"
#include "battle/input/iinput.h"

#include <functional>

namespace M {

/// Reads a player's input, either from the fighter's controls, which the buttons and the stick on the screen set, or from the keyboard.
class InputController : public AbstractInputController {
public:
    /// Device: the keyboard's map. Keys: the same, but bindings without an entry in that map get their default keys. Controls: the
    /// fighter's own controls.
    enum Source : int32_t { Device, Controls, Keys };

    void Initialize(const std::vector<Binding>& bindings) override;
    /// Selects one of the sources. Other numbers are ignored.
    void SelectInputType(int32_t type) override;

protected:
    InputEvents ReadInput(const InputReferences& binding) override;

private:
    void ReadControls();
    void ReadKeyboard();
    void BindKeys() const;

    std::function<float(std::string_view)> getAxis_, getAxisRaw_;
    std::function<bool(std::string_view)> getButton_;
    bool hasJoystick_ = false; // true: the values of keys and joystick are added
};

}
