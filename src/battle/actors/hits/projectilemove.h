#pragma once

#include "battle/actors/hits/attack.h"
#include "battle/actors/hits/hitboxesscript.h"

namespace M {

/// A shot in flight. Steers it, strikes whom it meets, and casts the shots that follow from it. Exists only on the machine that controls
/// the fight.
class ProjectileMoveScript : public Component {
public:
    using Marks = BaseClass::TargetController::Marks;

    /// The target that the shot flies to: an object, which it follows while that lives, or a fixed position.
    struct Aim {
        Ref<BaseClass::StageObject> target;
        glm::vec3 at { 0 };
    };

    /// Prepares the flight. It begins with the next physics step.
    void Launch(BaseClass::StageObject& owner, const Ptr<MoveInfo>& move, const Projectile& definition, const Aim& aim, Marks lockTargets);

private:
    void OnStep() override;
    void OnDisable() override;

    void MakeHit();
    void PlaySounds();
    void Fly(float seconds);
    void Steer(float seconds);
    std::vector<bodies::Solid> Volumes() const;
    bool IsInObstacle() const;
    void Strike(float seconds);
    void Test(const Battle::Attack& attack, const Battle::Touches& touches, const Ref<BaseClass::TagMark>& mark);
    void End(const std::string& effect);

    /// Launches the follow-up shots that wait for this event.
    void Follow(P2PTriggerType event, const Ref<BaseClass::TagMark>& target = {});
    void SpawnFollower(const Projectile& entry, float delay, Marks targets);

    Ptr<Projectile> data_;
    Ptr<MoveInfo> move_;
    Ptr<Hit> hit_;
    Ref<BaseClass::StageObject> owner_;
    Aim aim_;
    Marks lockTargets_;
    glm::vec3 velocity_ { 0 }, before_ { 0 }; // velocity, and the position before this step
    float time_ = 0, strikingTime_ = 0;
    bool isUnderWay_ = false; // the initial speed has been set
    bool isThere_ = false; // the shot has reached its fixed destination
    bool isInObstacle_ = false;
    bool struck_ = false, blocked_ = false, parried_ = false, tested_ = false;
};

namespace Battle::BattleUtility {

/// Casts a shot of the move itself. It earns as much energy as the move's blows.
void Cast(BaseClass::StageObject& owner, const Ref<Transform>& from, Projectile& shot, const Ptr<MoveInfo>& move);
/// Creates a shot. `from` is the fighter's own transform, or that of the shot which this one follows from.
void CreateProjectile(BaseClass::StageObject& owner, const Ref<Transform>& from, const Ptr<const Projectile>& definition,
    const Ptr<MoveInfo>& move, const ProjectileMoveScript::Marks& given = {});

}

}
