#pragma once

#include <string_view>

namespace M::Battle {

/// The present state of a fighter's controls: the stick's axes "horizontalFB", "horizontalLR" and "rotate", and buttons such as
/// "attack1". Touch controls and behaviour trees set them; the fighter's input reads them here.
class IInput {
public:
    virtual ~IInput() = default;
    /// Returns a value from -1 to 1, or 0 for an unknown axis.
    virtual float GetAxis(std::string_view name) const = 0;
    /// Returns whether the button is down. An unknown one isn't.
    virtual bool GetButton(std::string_view name) const = 0;
};

}
