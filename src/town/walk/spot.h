#pragma once

#include "platform/component.h"
#include "platform/transform.h"

#include <glm/vec3.hpp>

namespace Town {

/// The base class of objects in a town to which the player's character walks when the player touches them, such as treasure chests.
/// Subclasses define where the character stops, and what happens there.
class Spot : public Component {
public:
    /// Returns the place where a character that comes from `from` stops.
    virtual glm::vec3 StandPoint(const glm::vec3& /*from*/) const { return transform->WorldPosition(); }
    /// Called when the character has arrived.
    virtual void Arrived() { }
    /// Called when the character walks away or turns to another object.
    virtual void Left() { }
};

}
