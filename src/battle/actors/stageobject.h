#pragma once

#include "battle/actors/targetcontroller.h"
#include "battle/fighter/moves/enums.h"

#include "platform/room/view.h"

#include <set>

namespace M {

class HitBoxesScript;
struct CharacterInfo;
struct Hit;
struct HitData;
struct MoveInfo;
struct PlayerConditions;
struct PullIn;

namespace BaseClass {

/// Everything that takes part in a battle: fighters, traps, obstacles, items. It is its own interface towards hits, shots,
/// buffs and behaviour trees: this class answers for a thing that nothing can happen to, and fighters override what they can.
class StageObject : public Component {
public:
    // Who decides about it in a room. Outside of one, everything is this machine's.

    /// The member whose hero it is; 0 or less means none.
    int32_t netOwnerID() const { return m_netOwnerID; }
    bool isNetStageObject() const { return m_isNetStageObject; }
    /// True when this machine must tell all others what the object does.
    bool netControl() const;
    /// True when this machine may change it.
    bool isLocalControl() const;
    Ref<RoomView> View() const;

    /// Runs a handler that has a REMOTE line: on all machines of the room when this one controls the object there, else only
    /// here. It has run here when this returns.
    template <class Result, class T, class... Params, class... Args>
    auto Everywhere(Result (T::*handler)(Params...), const Args&... arguments)
    {
        return Everywhere(static_cast<T&>(*this), handler, arguments...);
    }
    /// The same for another component of the object.
    template <class Result, class T, class Base, class... Params, class... Args>
    auto Everywhere(T& self, Result (Base::*handler)(Params...), const Args&... arguments)
    {
        return room::Everywhere(netControl() ? View().Get() : nullptr, room::To::All, self, handler, arguments...);
    }

    void RumqRPC_SetNetOwnerID(int32_t playerId) { m_netOwnerID = playerId; }
    void RumqRPC_SetNetControl(bool value) { m_isNetStageObject = value; }

    // Taking part. An object that isn't activated is no target.

    bool isActivated() const { return m_isActivated; }
    /// In a room everybody learns of it, also those who join later.
    void isActivated(bool value);
    void SetLocalIsActivated(bool value) { m_isActivated = value; }
    void RumqRPC_isActivated(bool value) { m_isActivated = value; }

    // Its side, and whom it has locked.

    StageObjectTag Tag() const { return m_targetController->Tag(); }
    void SetTag(StageObjectTag tag) { m_targetController->SetTarget(tag); }
    Ref<StageObject> GetCurrentLockTarget() { return m_targetController->GetCurrentLockTarget(); }
    Ref<StageObject> GetLockTarget() { return m_targetController->GetLockTarget(); }
    Ref<StageObject> GetAttackTarget() { return m_targetController->GetAttackLockTarget(); }
    void AddlockTarget(StageObject& target);
    void ClearLockTarget() { m_targetController->lockTargets.clear(); }
    void RumqRPC_AddLockTarget(int32_t viewId);
    void RumqRPC_ClearLockTarget() { ClearLockTarget(); }
    void RumqRPC_ClearLockTargetThenAdd(int32_t viewId);
    void RumqRPC_ClearLockTargetThenAdd(const std::vector<int32_t>& viewIds);

    // Where it is. Fighters answer for each part of their body.

    virtual glm::vec3 centerPosition() const { return transform->WorldPosition(); }
    virtual glm::vec3 GetPosition(Enums::BodyPart) const { return transform->WorldPosition(); }
    virtual Ref<Transform> GetTransform(Enums::BodyPart) const { return transform; }
    virtual float BodyRadius() const { return m_bodyRadius; }
    virtual std::string StageObjectName() const { return object->name; }

    // What it is doing.

    /// The time that it lives in, in seconds. It only runs forward, and goes on for whoever stops time for the others.
    virtual double OwnTime() const;
    virtual bool IsDied() const { return isDied_; }
    virtual void IsDied(bool value) { isDied_ = value; }
    virtual bool IsInvincable() const { return false; }
    virtual Enums::PossibleStates currentState() const { return Enums::PossibleStates::Stand; }
    virtual Enums::SubStates currentSubState() const { return Enums::SubStates::Resting; }
    virtual void currentSubState(Enums::SubStates) { }
    virtual Enums::BasicMoveReference CurrentBasicMove() const { return Enums::BasicMoveReference::None; }
    virtual Ptr<MoveInfo> currentMove() const { return nullptr; }
    virtual std::string currentMoveName() const { return currentMoveName_; }
    virtual void currentMoveName(std::string value) { currentMoveName_ = std::move(value); }
    virtual float NormalizedDistance() const { return 1; }
    virtual float NormalizedJumpArc() const { return 1; }
    virtual bool IsGrounded() const { return true; }
    virtual bool freeze() const { return false; }
    virtual bool isBlocking() const { return false; }
    virtual bool blockStunned() const { return false; }
    virtual float potentialParry() const { return 0; }
    virtual bool armored() const { return armored_; }
    virtual void armored(bool value) { armored_ = value; }
    virtual float StunTime1() const { return stunTime1_; }
    virtual void StunTime1(float seconds) { stunTime1_ = seconds; }
    virtual float StunTime2() const { return stunTime2_; }
    virtual void StunTime2(float seconds) { stunTime2_ = seconds; }
    virtual float RealStunTime() const { return 0; }

    // Its body.

    virtual float airTime() const { return 0; }
    virtual float friction_C() const { return 0.5f; }
    virtual float weight() const { return 70; }
    virtual float simulatedMass() const { return 0.3f; }
    virtual float airResistance_S() const { return 1; }
    virtual float airResistance_C() const { return 0.8f; }
    virtual void AddForce(const glm::vec3&) { }
    virtual void ResetForces(bool, bool) { }
    virtual void PhysicsForceGrounded() { }
    virtual void Rotate(const glm::quat&) { }
    virtual void Move(const glm::vec3&) { }
    virtual bool CanControlMovement() const { return true; }
    virtual bool CanControlRotation() const { return true; }
    bool realIgnoreCollisionMass() const { return ignoreCollisionMass1 || ignoreCollisionMass2; }
    void RumqRPC_AddForce(glm::vec3 push) { AddForce(push); }
    void RumqRPC_ResetForces(bool resetXZ, bool resetY) { ResetForces(resetXZ, resetY); }

    // What others do to it.

    virtual Ref<HitBoxesScript> HitBoxes() const { return hitBoxes_; }
    void HitBoxes(Ref<HitBoxesScript> boxes) { hitBoxes_ = boxes; }
    virtual bool ValidateHit(const Hit&) { return false; }
    virtual void GetHit(Ref<StageObject>, const HitData&) { }
    virtual void GetHitBlocking(Ref<StageObject>, const HitData&) { }
    virtual void GetHitParry(Ref<StageObject>, const HitData&) { }
    virtual bool TestBlockStances(Enums::HitType) { return false; }
    virtual bool TestParryStances(Enums::HitType) { return false; }
    virtual void CheckBlocking(bool) { }
    virtual void DoKill(Ref<StageObject>) { }
    virtual float GetHitFreezingTime(Enums::HitStrengh) const { return 0; }
    virtual Ptr<PullIn> activePullIn() const { return nullptr; }
    virtual void activePullIn(Ptr<PullIn>) { }
    virtual void WhiteShine() { }
    virtual void RedShine() { }
    /// The template of the effect that shows when it is destroyed, or nothing.
    virtual std::string DestroyEffect() const { return {}; }

    // Its moves, and what they cost.

    virtual Ptr<MoveInfo> GetMove(std::string_view) const { return nullptr; }
    virtual void CastMove(Ptr<MoveInfo>, bool /*overrideCurrentMove*/ = false, bool /*forceGrounded*/ = false, bool /*castWarning*/ = false)
    {
    }
    virtual void KillCurrentMove() { }
    virtual bool InvokeAttack(const std::string&) { return false; }
    virtual bool HasEnoughCD(std::string_view) const { return false; }
    virtual bool HasEnoughTimes(std::string_view) const { return true; }
    virtual bool ValidateMoveExecution(std::string_view) { return false; }
    virtual bool ValidateMoveExecution(const MoveInfo*, const Ref<StageObject>&) { return false; }
    virtual bool ValidadeConditionRequiredMoveInfo(const PlayerConditions&, CharacterInfo*) { return false; }
    virtual void AddGauge(float) { }
    virtual void AddRage(float) { }
    virtual int32_t GetMoveGaugeUsage(int32_t) const { return 0; }
    virtual int32_t GetMoveGaugeHit(int32_t) const { return 0; }
    virtual int32_t GetMoveGaugeHurt(int32_t) const { return 0; }
    virtual int32_t GetMoveGaugeKill(int32_t) const { return 0; }
    /// Moves it on by hand, outside of the physics steps.
    virtual void UpdateImmediate(float) { }

    bool IsStart = false; // OnStart has run
    bool IsUseInput = true; // steered by its controls; false while it fights by itself
    bool ignoreCollisionMass1 = false, ignoreCollisionMass2 = false; // two independent requests
    /// When it dies, the battle is lost.
    bool IsFinalTarget = false;
    float pullInGravityScale = 1;
    float m_bodyRadius = 1;
    std::set<int32_t> oneLifeOneTimesKey; // events of moves that happen once in a life, and did
    Ref<TargetController> m_targetController;

protected:
    void OnCreate() override;
    void OnStart() override { IsStart = true; }

private:
    int32_t m_netOwnerID = -1;
    bool m_isNetStageObject = false, m_isActivated = false;
    bool isDied_ = false, armored_ = false;
    float stunTime1_ = 0, stunTime2_ = 0;
    std::string currentMoveName_;
    Ref<HitBoxesScript> hitBoxes_;
    mutable Ref<RoomView> view_;
};

}

}
