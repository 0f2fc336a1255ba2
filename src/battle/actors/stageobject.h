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

/// Base class of everything that takes part in a battle: fighters, traps, obstacles, items. Hits, shots, buffs and behaviour trees call its
/// virtual functions. The defaults suit an object that can't be struck and plays no moves; fighters override them.
class StageObject : public Component {
public:
    // Which machine of a room controls the object. Outside of rooms, this machine controls everything.

    /// The id of the room member who owns this hero; 0 or less for objects without an owner.
    int32_t netOwnerID() const { return m_netOwnerID; }
    bool isNetStageObject() const { return m_isNetStageObject; }
    /// True when this machine must send what the object does to all others in the room.
    bool netControl() const;
    /// True when this machine may change the object.
    bool isLocalControl() const;
    Ref<RoomView> View() const;

    /// Calls a handler that has a REMOTE line: on all machines of the room if this machine controls the object there, otherwise only on
    /// this one. The call on this machine has finished when the function returns.
    template <class Result, class T, class... Params, class... Args>
    auto Everywhere(Result (T::*handler)(Params...), const Args&... arguments)
    {
        return Everywhere(static_cast<T&>(*this), handler, arguments...);
    }
    /// Calls a handler of another component of this game object in the same way.
    template <class Result, class T, class Base, class... Params, class... Args>
    auto Everywhere(T& self, Result (Base::*handler)(Params...), const Args&... arguments)
    {
        return room::Everywhere(netControl() ? View().Get() : nullptr, room::To::All, self, handler, arguments...);
    }

    void RumqRPC_SetNetOwnerID(int32_t playerId) { m_netOwnerID = playerId; }
    void RumqRPC_SetNetControl(bool value) { m_isNetStageObject = value; }

    // Only activated objects take part in the battle and can be targets.

    bool isActivated() const { return m_isActivated; }
    /// In a room, sends the new value to all members, also to those who join later.
    void isActivated(bool value);
    void SetLocalIsActivated(bool value) { m_isActivated = value; }
    void RumqRPC_isActivated(bool value) { m_isActivated = value; }

    // The object's side, and the targets that it has locked.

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

    // The object's position. Fighters return that of the given part of the body.

    virtual glm::vec3 centerPosition() const { return transform->WorldPosition(); }
    virtual glm::vec3 GetPosition(Enums::BodyPart) const { return transform->WorldPosition(); }
    virtual Ref<Transform> GetTransform(Enums::BodyPart) const { return transform; }
    virtual float BodyRadius() const { return m_bodyRadius; }
    virtual std::string StageObjectName() const { return object->name; }

    // The object's state, and the move that it is playing.

    /// The object's own clock, in seconds. It never goes back. For a fighter who freezes time it goes on while the others stand still.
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

    // Physics of the object's body.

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

    // Hits, blocks and parries that the object receives.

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
    /// The template of the effect that shows when the object is destroyed, or an empty string.
    virtual std::string DestroyEffect() const { return {}; }

    // The object's moves, and the energy that they cost or earn.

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
    /// Advances the object by this many seconds outside of the physics steps.
    virtual void UpdateImmediate(float) { }

    bool IsStart = false; // OnStart has run
    bool IsUseInput = true; // true: steered by input; false: steered by navigation
    // true: passes through other fighters, because it is dead (1) or because its present move or animation says so (2)
    bool ignoreCollisionMass1 = false, ignoreCollisionMass2 = false;
    /// The battle is lost when this object dies.
    bool IsFinalTarget = false;
    float pullInGravityScale = 1;
    float m_bodyRadius = 1;
    std::set<int32_t> oneLifeOneTimesKey; // move events that may happen only once in a life and have happened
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
