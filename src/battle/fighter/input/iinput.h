#pragma once

#include <string_view>

namespace M::Battle {

/// What a fighter's controls are held at: the stick's axes "horizontalFB", "horizontalLR" and "rotate", and buttons such as
/// "attack1". Touch controls and behaviour trees set them; the fighter's input reads them here.
class IInput {
public:
    virtual ~IInput() = default;
    /// 0 for an unknown axis.
    virtual float GetAxis(std::string_view name) const = 0;
    /// False for an unknown button.
    virtual bool GetButton(std::string_view name) const = 0;
};

}
