#pragma once

#include "platform/component.h"

namespace stage {

/// A piece of scenery as an object, such as a crate that breaks or a gate that opens. It is drawn at the position of its object.
class Prop : public Component {
public:
    std::string scenery; // name of the scenery text; its things are placed relative to the object
    float flash = 0; // how white it flashes, from 0 to 1
    float solid = 1; // opacity; 0 is invisible

private:
    void OnEnable() override;
    void OnDisable() override;
};

}
