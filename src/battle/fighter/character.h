#pragma once

#include "battle/actors/battlestageobject.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/input/iinput.h"

#include "platform/switches.h"

class AnmorphControl;

namespace stage {
class Body;
}

namespace M::Battle {

class FighterMind;

/// A fighter of a battle, who can walk, strike and die. It finds or creates the components for this, and updates them in a fixed order in
/// each physics step. A template names the kind of fighter: `<Object name="wolf"><M.Battle.Enemy fighter="wolf"/></Object>`. Code that
/// creates a fighter must, in this order, set `m_stageObjectTag` and call `SetCharacterInfo`, `Initialize` and `InitCharacterProperty`.
class Character : public BattleStageObject, public IInput {
public:
    // Set-up

    /// Sets the definition of the fighter. The fighter works on a copy of it.
    void SetCharacterInfo(const CharacterInfo& info);
    /// Creates the fighter's components at the first call. For a fighter that is reused from the pool, further calls only reset them.
    virtual void Initialize();
    bool IsInitialize() const { return isInitialize; }
    /// Sets the fighter's combat data from the tables, binds its skills to its moves, and adds the permanent buffs of these skills.
    void InitCharacterProperty(const Ptr<FightRoleVo>& data);
    /// Resets the fighter for its next life.
    void ResetData();
    /// Clears everything that belongs to the fighter's present definition. Called when the fighter is destroyed or has returned to its
    /// pool.
    void ClearCharacterData();
    void RumqRPC_Initialize() { Initialize(); }

    // The fighter's controls. Buttons on the screen, keys and behaviour trees set them, and the fighter's input reads them.

    float GetAxis(std::string_view name) const override;
    bool GetButton(std::string_view name) const override;
    /// Presses or releases a key, such as "attack1". A key that no control uses has no effect.
    void SetKeyState(std::string_view key, bool isDown);
    void SetAllKeyState(bool isDown);
    void ResetAxis();
    void ResetInput();
    /// Presses these keys for the behaviour tree, after releasing those that it pressed before. With `isDelay`, they are released again
    /// after a moment. Returns false if the fighter is dead.
    bool InvokeAttack(const std::string& key) override { return InvokeAttackMultiple({ key }); }
    bool InvokeAttackMultiple(const std::vector<std::string>& keys, bool isDown = true, bool isDelay = true);

    glm::vec3 horizontalDirection { 0 }; // direction of the stick: x to the right, z forward
    float verticalDirection = 0, rotateDirection = 0;
    glm::vec3 cameraForward { 0, 0, 1 }; // viewing direction of the camera; the stick's direction is relative to it
    /// Whether the fighter turns to its target automatically when it attacks. In a room, the player's setting is stored as a property of
    /// the player, as another machine may simulate the fight.
    bool attactAutoRotateToTarger() const;
    void attactAutoRotateToTarger(bool turns);

    // The fighter's behaviour tree

    /// Returns the component that runs the fighter's behaviour tree, or null if it has none.
    FighterMind* AiContrl() const;
    void InitAI(const std::string& tree) override;
    void ChangeAI(const std::string& tree) override;
    void ResetAI() override;
    void StopAI() override;
    void DespawnAI() override;
    /// With true, the fighter acts by itself and ignores its controls.
    virtual void OpenAutoAI(bool value) { IsUseInput = !value; }
    void RumqRPC_ResetAI() { ResetAI(); }
    void RumqRPC_ChangeAI(std::string tree) { ChangeAI(tree); }
    /// Starts the behaviour tree that has the same name as the object with this view id. Only heroes and summoned fighters do so.
    virtual void RumqRPC_InitAI(int32_t /*viewId*/) { }

    // Moves that the story plays, such as entrance and victory. They begin in the current step.

    /// Plays the fighter's entrance. Without one, the fighter can act at once.
    void SetMoveToIntro();
    void SetMoveToSubstitution() { Perform(&ControlsScript::SetMoveToSubstitution); }
    void SetMoveToVictory() { Perform(&ControlsScript::SetMoveToVictory); }
    void SetMoveToFailure() { Perform(&ControlsScript::SetMoveToFailure); }
    void UpdateImmediate(float seconds) override;

    // Life, energy and rage

    /// The fighter's life as a share of its maximum, from 0 to 1.
    float GetHpPercent() const;
    /// The same with shields, as the numbers beside life bars have them.
    float ShownLife() const;
    bool HasRageFull() const { return RagePoint() >= 1 && std::abs(CurrentRagePoint() - float(RagePoint())) < 0.001f; }
    /// Copies life, energy and rage from the hero whom this one replaces.
    void CopyProperty(const Character& other);

    const Ref<M::ControlsScript>& ControlsScript() const { return m_ctroScript; }
    const Ref<M::MoveSetScript>& MoveSetScript() const { return m_ctroScript->MoveSet(); }
    const Ref<M::PhysicsScript>& PhysicsScript() const { return m_ctroScript->Physics(); }

    // Overrides that forward to the fighter's components

    glm::vec3 centerPosition() const override { return centerTransform ? centerTransform->WorldPosition() : transform->WorldPosition(); }
    glm::vec3 GetPosition(Enums::BodyPart part) const override;
    Ref<Transform> GetTransform(Enums::BodyPart part) const override;
    float BodyRadius() const override;
    std::string StageObjectName() const override { return characterInfo ? characterInfo->characterName : ""; }
    bool IsDied() const override { return m_ctroScript && m_ctroScript->isDead; }
    void IsDied(bool value) override;
    bool IsInvincable() const override { return m_ctroScript && m_ctroScript->isInvincable(); }
    Enums::PossibleStates currentState() const override { return m_ctroScript ? m_ctroScript->currentState : Enums::PossibleStates::Stand; }
    Enums::SubStates currentSubState() const override { return m_ctroScript ? m_ctroScript->currentSubState : Enums::SubStates::Resting; }
    void currentSubState(Enums::SubStates value) override;
    Enums::BasicMoveReference CurrentBasicMove() const override { return m_ctroScript->currentBasicMove; }
    Ptr<MoveInfo> currentMove() const override { return m_ctroScript ? m_ctroScript->currentMove : nullptr; }
    std::string currentMoveName() const override { return m_ctroScript ? m_ctroScript->currentMoveName : ""; }
    float NormalizedDistance() const override { return m_ctroScript->normalizedDistance; }
    float NormalizedJumpArc() const override { return m_ctroScript->normalizedJumpArc; }
    bool IsGrounded() const override { return PhysicsScript()->IsGrounded(); }
    double OwnTime() const override { return ownTime_; }
    bool freeze() const override { return m_ctroScript && PhysicsScript() && PhysicsScript()->freeze(); }
    bool isBlocking() const override { return m_ctroScript && m_ctroScript->isBlocking; }
    bool blockStunned() const override { return m_ctroScript && m_ctroScript->blockStunned; }
    float potentialParry() const override { return m_ctroScript ? m_ctroScript->potentialParry : 0; }
    float StunTime1() const override { return m_ctroScript->stunTime1; }
    void StunTime1(float seconds) override { m_ctroScript->stunTime1 = seconds; }
    float StunTime2() const override { return m_ctroScript->stunTime2; }
    void StunTime2(float seconds) override { m_ctroScript->stunTime2 = seconds; }
    float RealStunTime() const override { return m_ctroScript->realStunTime(); }
    int32_t comboAttack() override { return m_ctroScript->comboAttack(); }
    void comboAttack(int32_t value) override { m_ctroScript->comboAttack(value); }
    float airTime() const override { return PhysicsScript()->airTime; }
    float friction_C() const override { return characterInfo->physics.friction_C; }
    float weight() const override { return characterInfo->physics.weight; }
    float simulatedMass() const override { return characterInfo->physics.simulatedMass; }
    float airResistance_S() const override { return characterInfo->physics.airResistance_S; }
    float airResistance_C() const override { return characterInfo->physics.airResistance_C; }
    void AddForce(const glm::vec3& push) override { PhysicsScript()->AddForce(push); }
    void ResetForces(bool resetXZ, bool resetY) override { PhysicsScript()->ResetForces(resetXZ, resetY); }
    void PhysicsForceGrounded() override { PhysicsScript()->ForceGrounded(); }
    void Rotate(const glm::quat& turn) override { m_ctroScript->Rotate(turn); }
    void Move(const glm::vec3& way) override { m_ctroScript->MoveBy(way); }
    bool CanControlMovement() const override { return m_ctroScript->CanControlMovement(); }
    bool CanControlRotation() const override { return m_ctroScript->CanControlRotation(); }

    // Hits and moves. In a room, they only take effect on the machine that controls the fighter.

    Ref<HitBoxesScript> HitBoxes() const override { return m_ctroScript ? m_ctroScript->HitBoxes() : nullptr; }
    bool ValidateHit(const Hit& hit) override { return m_ctroScript->ValidateHit(hit); }
    void GetHit(Ref<StageObject> from, const HitData& data) override;
    void GetHitBlocking(Ref<StageObject> from, const HitData& data) override;
    void GetHitParry(Ref<StageObject> from, const HitData& data) override;
    bool TestBlockStances(Enums::HitType type) override { return m_ctroScript->TestBlockStances(type); }
    bool TestParryStances(Enums::HitType type) override { return m_ctroScript->TestParryStances(type); }
    void CheckBlocking(bool flag) override;
    void DoKill(Ref<StageObject> killer) override;
    float GetHitFreezingTime(Enums::HitStrengh strength) const override { return m_ctroScript->GetHitFreezingTime(strength); }
    Ptr<PullIn> activePullIn() const override { return m_ctroScript ? m_ctroScript->activePullIn : nullptr; }
    void activePullIn(Ptr<PullIn> pull) override { m_ctroScript->activePullIn = std::move(pull); }
    std::string DestroyEffect() const override { return destroyEffect; }

    Ptr<MoveInfo> GetMove(std::string_view name) const override;
    void CastMove(Ptr<MoveInfo> move, bool overrideCurrentMove = false, bool forceGrounded = false, bool castWarning = false) override;
    void KillCurrentMove() override { m_ctroScript->KillCurrentMove(); }
    bool HasEnoughCD(std::string_view name) const override;
    bool HasEnoughTimes(std::string_view name) const override;
    bool ValidateMoveExecution(std::string_view name) override;
    bool ValidateMoveExecution(const MoveInfo* move, const Ref<StageObject>& target) override;
    bool ValidadeConditionRequiredMoveInfo(const PlayerConditions& conditions, CharacterInfo* info) override;
    void AddGauge(float gain) override;
    void AddRage(float gain) override;
    int32_t GetMoveGaugeUsage(int32_t gauge) const override { return IsOwn() ? characterInfo->GetMoveGaugeUsage(gauge) : 0; }
    int32_t GetMoveGaugeHit(int32_t gauge) const override { return IsOwn() ? characterInfo->GetMoveGaugeHit(gauge) : 0; }
    int32_t GetMoveGaugeHurt(int32_t gauge) const override { return IsOwn() ? characterInfo->GetMoveGaugeHurt(gauge) : 0; }
    int32_t GetMoveGaugeKill(int32_t gauge) const override { return IsOwn() ? characterInfo->GetMoveGaugeKill(gauge) : 0; }

    // The impact of a blow on the figures of both fighters, see stage::Body

    void Jolt(const glm::vec3& way) { Everywhere(&Character::RumqRPC_Jolt, way); }
    void Halt(float seconds) { Everywhere(&Character::RumqRPC_Halt, seconds); }
    void RumqRPC_Jolt(const glm::vec3& way);
    void RumqRPC_Halt(float seconds);

    void DoFlashingEffect(float alpha) override;
    void ClearFlashingEffect() override { DoFlashingEffect(1); }

    /// Whether the name is shown above the fighter's head. For a boss, it appears after the entrance.
    bool IsNameUiActive() const { return isNameUiActive_; }
    void SetNameUiActive(bool isActive) { isNameUiActive_ = isActive; }

    std::string fighter; // name of the fighter's definition in the content texts
    BaseClass::StageObjectTag m_stageObjectTag {};
    std::string destroyEffect;
    bool isBuilding = false; // true: the fighter can't be moved
    Ref<Transform> centerTransform; // the middle of its body
    int32_t SiegePoint = 0; // index of its place around the target, assigned by a SiegeController
    bool isStopAi = false;

protected:
    /// Called when a new life begins. Sets data that only derived classes have.
    virtual void InitOwnData() { }
    void ApplyTag() { SetTag(m_stageObjectTag); }
    void ShowDefaultClip();

    void OnCreate() override;
    void OnStart() override;
    void OnStep() override;
    void OnFrame() override;
    void OnAfterFrame() override;
    void OnDisable() override;
    void OnDestroy() override { ClearCharacterData(); }
    void OnDespawned() override { ClearCharacterData(); }

private:
    /// True if this machine controls the fighter. Only then do hits and moves take effect.
    bool IsOwn() const { return isLocalControl(); }
    void MakeBody();
    void InitializePhysicsData();
    void InitializeData();
    void GivePassiveBuffs(const FightRoleVo& data);
    void InitBloodInfo();
    void Perform(void (M::ControlsScript::*begin)());
    bool OwnsFreeze() const;
    void DoUpdate(float seconds, bool isFixedUpdate);
    /// The component that plays the fighter's animations.
    AnmorphControl& Clips() const;

    Switches keyStateDict;
    std::vector<std::string> mindKeys_; // keys that its behaviour tree has pressed
    Ref<M::ControlsScript> m_ctroScript;
    Ref<OstrelController> ostrelController;
    Ref<stage::Body> body_;
    bool isInitialize = false, m_attactAutoRotateToTarger = true, isNameUiActive_ = false;
    double lastFixedTime = -1;
    double ownTime_ = 0;
};

}
