#pragma once

#include "platform/component.h"

namespace stage {

/// A piece of scenery as an object, such as a crate that breaks or a gate that opens. It is drawn where its object is.
class Prop : public Component {
public:
    std::string scenery; // by name; its things stand around the object's position
    float flash = 0; // 1 is white
    float solid = 1; // 0 is invisible

private:
    void OnEnable() override;
    void OnDisable() override;
};

}
