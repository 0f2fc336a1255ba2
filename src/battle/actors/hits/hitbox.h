#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/gameobject.h"

#include <glm/gtc/quaternion.hpp>

namespace M {

/// A part of a body that can be struck. It follows a bone.
struct HitBox {
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string bone; // of the figure; without one it stands at the body's own place
    std::string customPart; // the name of a place of its own
    Enums::HitBoxType type = Enums::HitBoxType::high;
    Enums::HitBoxShape shape = Enums::HitBoxShape::sphere;
    float radius = 0.5f;
    glm::vec3 size { 0.5f };
    glm::vec3 offSet { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    Enums::CollisionType collisionType = Enums::CollisionType::bodyCollider;
    bool defaultVisibility = true; // that part of the body shows

    // Now
    Ref<Transform> position; // the bone
    int32_t state = 0; // 1: struck by the present hit
    bool hide = false; // can't be struck
    bool visibility = false;
};

}
