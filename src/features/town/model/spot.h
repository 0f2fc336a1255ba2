#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

namespace Town {

/// Something in a town that the player's figure walks to when it is touched, such as a treasure chest. Derived classes say where it stops,
/// and what happens there.
class Spot : public Component {
public:
    /// Returns where somebody who comes from there stops.
    virtual glm::vec3 StandPoint(const glm::vec3& /*from*/) const { return transform->WorldPosition(); }
    /// Called when the figure has arrived.
    virtual void Arrived() { }
    /// Called when it walks away, or turns to something else.
    virtual void Left() { }
};

}
