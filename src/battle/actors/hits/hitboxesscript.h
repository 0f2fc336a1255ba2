#pragma once

#include "battle/actors/hits/hit.h"
#include "battle/actors/tagmanager.h"

#include "platform/bodies/space.h"

namespace M {

class HitBoxesScript;

/// The volume of one part of a body, on the layer "Hurt". Attacks strike the part when they touch its volume.
class HurtTrigger : public Component {
public:
    /// The hit box of this part, or null if the body has been destroyed.
    HitBox* Box() const;

    Ref<BaseClass::StageObject> owner;
    Ref<HitBoxesScript> body;
    size_t index = 0; // index in `body->hitBoxes`
};

/// The parts of a body that can be struck, and their positions. Moves refer to parts; each hit box says which bone its part follows.
class HitBoxesScript : public Component {
public:
    /// Creates the volumes of all `hitBoxes`. Further calls do nothing.
    void CreateHitBox(BaseClass::StageObject& owner);

    /// The bone of a part of the body, or null.
    Ref<Transform> GetTransform(Enums::BodyPart part) const;
    /// The position of a part in the world, or Vector3Null if the body hasn't got that part.
    glm::vec3 GetPosition(Enums::BodyPart part) const;
    /// Attaches a part to another bone.
    void SetTransform(Enums::BodyPart part, Ref<Transform> bone);
    /// A bone by its name, or null.
    Ref<Transform> FindTransform(std::string_view name) const;
    /// The object below the fighter whose FindScenodeMark has this name; otherwise the bone of this name, or null.
    Ref<Transform> FindMarked(std::string_view name) const;

    /// The part that was struck last, or null. It is reset shortly after the blow.
    const HitBox* GetStrokeHitBox() const;
    void Struck(const HitBox* box);
    void ResetHit() { Struck(nullptr); }

    /// Hidden parts can't be struck.
    void HideHitBoxes(bool hide);
    void HideHitBoxes(const std::vector<Enums::BodyPart>& parts, bool hide);
    bool GetDefaultVisibility(Enums::BodyPart part) const;
    /// Shows or hides the bones of this part of the body. A part without a bone of its own stays as it is.
    void ShowBodyPart(Enums::BodyPart part, bool isVisible);

    /// Returns a striking volume of this body at its present position, or nullopt if the volume has no shape.
    std::optional<bodies::Solid> Place(const HurtBox& box) const;

    std::vector<HitBox> hitBoxes;

private:
    const HitBox* Find(Enums::BodyPart part) const;

    bool isCreated_ = false;
};

namespace Battle {

/// Collects the objects that striking volumes touch at this moment, and which parts of their bodies.
class Touches : public BaseClass::IOnTriggerTest {
public:
    explicit Touches(World& world)
        : space_(world.Get<bodies::Space>())
    {
    }

    /// Adds the parts that a volume touches now, or has touched while it moved by `way` to its place. `from` is the point that the hit
    /// comes from.
    void Add(const bodies::Solid& volume, const glm::vec3& from, const glm::vec3& way = glm::vec3(0));
    /// Adds the parts that the striking volumes of an attacker touch now.
    void Add(const HitBoxesScript& attacker, const std::vector<HurtBox>& boxes);

    const std::vector<Ref<BaseClass::StageObject>>& hitTargets(BaseClass::OnTriggerType) const override { return targets_; }
    /// Returns where the target is struck: the positions of the striking volume and of the part, and the middle between them. Empty if a
    /// hit of this type can strike none of the touched parts. Otherwise the target stores the part as the last one struck.
    std::vector<glm::vec3> TestCollision(const BaseClass::StageObject& target, Enums::HitConfirmType type) const;

private:
    struct Contact {
        Ref<HurtTrigger> part;
        glm::vec3 from;
    };

    bodies::Space& space_;
    std::vector<Contact> contacts_;
    std::vector<Ref<BaseClass::StageObject>> targets_;
};

/// Returns the points of HitData for a hit without a contact: both positions and their middle.
std::vector<glm::vec3> HitPoints(const glm::vec3& from, const glm::vec3& to);

}

}
