#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/gameobject.h"

#include <glm/gtc/quaternion.hpp>

namespace M {

/// A part of a body that can be struck. It follows a bone.
struct HitBox {
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string bone; // bone of the figure; if empty, the box is at the body's own position
    std::string customPart; // name of an object that marks the position instead
    Enums::HitBoxType type = Enums::HitBoxType::high;
    Enums::HitBoxShape shape = Enums::HitBoxShape::sphere;
    float radius = 0.5f;
    glm::vec3 size { 0.5f };
    glm::vec3 offSet { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    Enums::CollisionType collisionType = Enums::CollisionType::bodyCollider;
    bool defaultVisibility = true; // whether this part of the body is visible at first

    // State during the battle
    Ref<Transform> position; // the bone
    int32_t state = 0; // 1: this part was struck last
    bool hide = false; // true: the part can't be struck
    bool visibility = false;
};

}
