#pragma once

#include "battle/actors/hits/attack.h"
#include "battle/actors/hits/hitboxesscript.h"

namespace M {

/// A shot in flight: steers it, strikes whom it meets, and sends off what follows from it. It runs where the fight is decided.
class ProjectileMoveScript : public Component {
public:
    using Marks = BaseClass::TargetController::Marks;

    /// What it flies to when it was cast. A living target is followed.
    struct Aim {
        Ref<BaseClass::StageObject> target;
        glm::vec3 at { 0 };
    };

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

    /// Sends off what waits for such an event.
    void Follow(P2PTriggerType event, const Ref<BaseClass::TagMark>& target = {});
    void SpawnFollower(const Projectile& entry, float delay, Marks targets);

    Ptr<Projectile> data_;
    Ptr<MoveInfo> move_;
    Ptr<Hit> hit_;
    Ref<BaseClass::StageObject> owner_;
    Aim aim_;
    Marks lockTargets_;
    glm::vec3 velocity_ { 0 }, before_ { 0 }; // its place before this step
    float time_ = 0, strikingTime_ = 0;
    bool isUnderWay_ = false; // it has its speed
    bool isThere_ = false; // it has reached the place that it flew to
    bool isInObstacle_ = false;
    bool struck_ = false, blocked_ = false, parried_ = false, tested_ = false;
};

namespace Battle::BattleUtility {

/// A shot of the move itself. It earns what the move's blows earn.
void Cast(BaseClass::StageObject& owner, const Ref<Transform>& from, Projectile& shot, const Ptr<MoveInfo>& move);
/// `from` is the fighter's own place, or that of a shot which this one follows from.
void CreateProjectile(BaseClass::StageObject& owner, const Ref<Transform>& from, const Ptr<const Projectile>& definition,
    const Ptr<MoveInfo>& move, const ProjectileMoveScript::Marks& given = {});

}

}
