#pragma once

#include <string_view>

namespace M::Battle {

/// Interface to the present state of a fighter's controls: the axes "horizontalFB", "horizontalLR" and "rotate" of the stick, and buttons
/// such as "attack1". Touch controls and behaviour trees set them; the fighter's input reads them through this interface.
class IInput {
public:
    virtual ~IInput() = default;
    /// Returns a value from -1 to 1, or 0 for an unknown axis.
    virtual float GetAxis(std::string_view name) const = 0;
    /// Returns whether the button is pressed; false for an unknown button.
    virtual bool GetButton(std::string_view name) const = 0;
};

}
