#pragma once

#include "battle/actors/targetcontroller.h"
#include "battle/fighter/moves/enums.h"

#include <glm/gtc/quaternion.hpp>

namespace M::Battle {

/// Describes where a move creates an effect, a shot or a striking volume.
struct Spawn {
    using Space = Enum::Space;
    using Base = Enum::ScenodeBasedUpon;

    Enums::BodyPart bodyPart {};
    std::string customBodyPart;
    Space offsetSpace = Space::Self, rotationSpace = Space::Root, parent = Space::World;
    glm::vec3 offset { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    Base basedUpon {}, rotationBase {}, positionBase {};
    bool stickGround = false, orientToGround = false;
    bool needsTarget = false; // true: a target is used even if none of the other fields requires one

    bool UsesTarget() const
    {
        return needsTarget || basedUpon == Base::Target || rotationBase == Base::Target || positionBase == Base::Target;
    }
};

struct Spawned {
    glm::vec3 at { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    Ref<Transform> parent; // the object to attach it to; mostly null
    Ref<BaseClass::StageObject> target; // null when the placement uses no target
};

namespace BattleUtility {

/// Returns the targets at which something may appear, in order of preference. `own` is its own setting, `ofHit` that of the hit to which it
/// belongs.
BaseClass::TargetController::Marks SpawnTargets(
    BaseClass::StageObject& owner, BaseClass::GetTargetType own, BaseClass::GetTargetType ofHit = {});
/// Calculates the placement relative to the owner, or to the first target that still exists. `from` is used as the owner's position; for a
/// shot that follows from another one, it is that other shot.
Spawned Place(
    BaseClass::StageObject& owner, const Ref<Transform>& from, const Spawn& spawn, const BaseClass::TargetController::Marks& targets);
/// Moves the position to the ground below, or tilts the rotation to the slope of the ground, as `spawn` says.
void OrientToGround(World& world, const Spawn& spawn, glm::vec3& at, glm::quat& rotation);

}

}
