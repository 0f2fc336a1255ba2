#pragma once

#include "battle/actors/hits/hit.h"
#include "battle/actors/tagmanager.h"

#include "platform/bodies/space.h"

namespace M {

class HitBoxesScript;

/// One part of a body as attacks meet it: a volume on the layer "Hurt".
class HurtTrigger : public Component {
public:
    /// Null once its body is gone.
    HitBox* Box() const;

    Ref<BaseClass::StageObject> owner;
    Ref<HitBoxesScript> body;
    size_t index = 0; // among the body's hit boxes
};

/// The parts of a body that can be struck, and where each of them is. Moves name parts; the figure says which bones they are.
class HitBoxesScript : public Component {
public:
    /// Makes the volumes of `hitBoxes`. Once for each body.
    void CreateHitBox(BaseClass::StageObject& owner);

    /// The bone of that part, or null.
    Ref<Transform> GetTransform(Enums::BodyPart part) const;
    /// Vector3Null without such a part.
    glm::vec3 GetPosition(Enums::BodyPart part) const;
    /// Attaches a part to another bone.
    void SetTransform(Enums::BodyPart part, Ref<Transform> bone);
    /// A bone by its name, or null.
    Ref<Transform> FindTransform(std::string_view name) const;
    /// The object below the fighter that a FindScenodeMark marks by that name, or else the bone of that name; or null.
    Ref<Transform> FindMarked(std::string_view name) const;

    /// The part that was struck last, or null. It is forgotten a little later.
    const HitBox* GetStrokeHitBox() const;
    void Struck(const HitBox* box);
    void ResetHit() { Struck(nullptr); }

    /// Hidden parts can't be struck.
    void HideHitBoxes(bool hide);
    void HideHitBoxes(const std::vector<Enums::BodyPart>& parts, bool hide);
    bool GetDefaultVisibility(Enums::BodyPart part) const;
    void ShowBodyPart(Enums::BodyPart part, bool isVisible);

    /// A striking volume of this body, where it is now. Nothing for one without a shape.
    std::optional<bodies::Solid> Place(const HurtBox& box) const;

    std::vector<HitBox> hitBoxes;

private:
    const HitBox* Find(Enums::BodyPart part) const;

    bool isCreated_ = false;
};

namespace Battle {

/// Whom striking volumes touch at this moment, and which parts of them.
class Touches : public BaseClass::IOnTriggerTest {
public:
    explicit Touches(World& world)
        : space_(world.Get<bodies::Space>())
    {
    }

    /// Adds the parts that a volume touches, or has met on its `way` there. The hit counts as coming from `from`.
    void Add(const bodies::Solid& volume, const glm::vec3& from, const glm::vec3& way = glm::vec3(0));
    void Add(const HitBoxesScript& attacker, const std::vector<HurtBox>& boxes);

    const std::vector<Ref<BaseClass::StageObject>>& hitTargets(BaseClass::OnTriggerType) const override { return targets_; }
    /// Where that one is struck: the striking volume, the part, and the middle between them. Empty when nothing of it counts for such a
    /// blow; otherwise the part is remembered as struck.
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
