#pragma once

#include "battle/actors/targetcontroller.h"
#include "battle/fighter/moves/enums.h"

#include <glm/gtc/quaternion.hpp>

namespace M::Battle {

/// Where something that a move makes comes into the world: an effect, a shot, a volume that strikes.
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
    bool needsTarget = false; // even when nothing else asks for one

    bool UsesTarget() const
    {
        return needsTarget || basedUpon == Base::Target || rotationBase == Base::Target || positionBase == Base::Target;
    }
};

struct Spawned {
    glm::vec3 at { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    Ref<Transform> parent; // what it hangs on; mostly null
    Ref<BaseClass::StageObject> target; // null when it uses none
};

namespace BattleUtility {

/// The targets that a spawn may use, in order.
BaseClass::TargetController::Marks SpawnTargets(
    BaseClass::StageObject& owner, BaseClass::GetTargetType own, BaseClass::GetTargetType ofHit = {});
/// Places it by its owner, or by the first target that is still there. `from` stands for the owner's own place, as a shot does for what
/// follows from it.
Spawned Place(
    BaseClass::StageObject& owner, const Ref<Transform>& from, const Spawn& spawn, const BaseClass::TargetController::Marks& targets);
/// Puts it on the ground below, or makes it lean as the ground does there.
void OrientToGround(World& world, const Spawn& spawn, glm::vec3& at, glm::quat& rotation);

}

}
