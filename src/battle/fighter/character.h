#pragma once

#include "battle/actors/battlestageobject.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/input/iinput.h"

#include "platform/switches.h"

class AnmorphControl;

namespace stage {
class Body;
}

namespace M::Battle {

class FighterMind;

/// A fighter: makes an object of a battle walk, strike and die. It finds or adds everything that this takes, and moves it on, always in
/// the same order, in each physics step.
///
/// Its template names what it is: `<Object name="wolf"><M.Battle.Enemy fighter="wolf"/></Object>`. Whoever makes one calls, in this order,
/// `m_stageObjectTag = side`, `SetCharacterInfo`, `Initialize` and `InitCharacterProperty`.
class Character : public BattleStageObject, public IInput {
public:
    // Set-up

    /// It works on a copy of what the text says.
    void SetCharacterInfo(const CharacterInfo& info);
    /// The first call makes the fighter; one that comes from its pool is only made new.
    virtual void Initialize();
    bool IsInitialize() const { return isInitialize; }
    /// What the tables say of it, and the buffs that its skills give it all the time.
    void InitCharacterProperty(const Ptr<FightRoleVo>& data);
    /// Prepares the fighter for another life.
    void ResetData();
    void ClearCharacterData();
    void RumqRPC_Initialize() { Initialize(); }

    // Its controls. Buttons on the screen, keys and behaviour trees set them; the fighter's input reads them.

    float GetAxis(std::string_view name) const override;
    bool GetButton(std::string_view name) const override;
    /// A key that it doesn't have is ignored.
    void SetKeyState(std::string_view key, bool isDown);
    void SetAllKeyState(bool isDown);
    void ResetAxis();
    void ResetInput();
    /// Presses only these keys, for a moment. False for the dead.
    bool InvokeAttack(const std::string& key) override { return InvokeAttackMultiple({ key }); }
    bool InvokeAttackMultiple(const std::vector<std::string>& keys, bool isDown = true, bool isDelay = true);

    glm::vec3 horizontalDirection { 0 }; // the stick: x to the right, z ahead
    float verticalDirection = 0, rotateDirection = 0;
    glm::vec3 cameraForward { 0, 0, 1 }; // where the camera looks that the stick is seen from
    /// Whether its player wants it to turn to its target by itself. In a room this is one of the player's keys, since the fight is reckoned
    /// on another machine.
    bool attactAutoRotateToTarger() const;
    void attactAutoRotateToTarger(bool turns);

    // Its behaviour tree

    FighterMind* AiContrl() const;
    void InitAI(const std::string& tree) override;
    void ChangeAI(const std::string& tree) override;
    void ResetAI() override;
    void StopAI() override;
    void DespawnAI() override;
    /// It fights by itself, whatever its controls say.
    virtual void OpenAutoAI(bool value) { IsUseInput = !value; }
    void RumqRPC_ResetAI() { ResetAI(); }
    void RumqRPC_ChangeAI(std::string tree) { ChangeAI(tree); }
    /// Heroes and summoned fighters take the tree that the object of this view is named after.
    virtual void RumqRPC_InitAI(int32_t /*viewId*/) { }

    // Moves of the story. They begin in this very step.

    void SetMoveToIntro();
    void SetMoveToSubstitution() { Perform(&ControlsScript::SetMoveToSubstitution); }
    void SetMoveToVictory() { Perform(&ControlsScript::SetMoveToVictory); }
    void SetMoveToFailure() { Perform(&ControlsScript::SetMoveToFailure); }
    void UpdateImmediate(float seconds) override;

    // Values

    /// From 0 to 1.
    float GetHpPercent() const;
    bool HasRageFull() const { return RagePoint() >= 1 && std::abs(CurrentRagePoint() - float(RagePoint())) < 0.001f; }
    /// Life, energy and rage of the hero whose place it takes.
    void CopyProperty(const Character& other);

    const Ref<M::ControlsScript>& ControlsScript() const { return m_ctroScript; }
    const Ref<M::MoveSetScript>& MoveSetScript() const { return m_ctroScript->MoveSet(); }
    const Ref<M::PhysicsScript>& PhysicsScript() const { return m_ctroScript->Physics(); }

    // What its parts answer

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

    // What others do to it. In a room only its own machine lets it happen.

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

    void DoFlashingEffect(float alpha) override;
    void ClearFlashingEffect() override { DoFlashingEffect(1); }

    /// Whether its name stands over its head. That of a boss does from the end of its entrance on.
    bool IsNameUiActive() const { return isNameUiActive_; }
    void SetNameUiActive(bool isActive) { isNameUiActive_ = isActive; }

    std::string fighter; // its kind, in the texts
    BaseClass::StageObjectTag m_stageObjectTag {};
    std::string destroyEffect;
    bool isBuilding = false; // nothing moves it
    Ref<Transform> centerTransform; // the middle of its body
    int32_t SiegePoint = 0; // its place around somebody whom it besieges
    bool isStopAi = false;

protected:
    /// What a new life of this kind of fighter begins with.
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
    /// In a room, only the fighter's owner lets things happen to it.
    bool IsOwn() const { return isLocalControl(); }
    void MakeBody();
    void InitializePhysicsData();
    void InitializeData();
    void GivePassiveBuffs(const FightRoleVo& data);
    void InitBloodInfo();
    void Perform(void (M::ControlsScript::*begin)());
    bool OwnsFreeze() const;
    void DoUpdate(float seconds, bool isFixedUpdate);
    AnmorphControl& Clips() const;

    Switches keyStateDict;
    std::vector<std::string> mindKeys_; // that its tree has pressed
    Ref<M::ControlsScript> m_ctroScript;
    Ref<OstrelController> ostrelController;
    Ref<stage::Body> body_;
    bool isInitialize = false, m_attactAutoRotateToTarger = true, isNameUiActive_ = false;
    double lastFixedTime = -1;
    double ownTime_ = 0;
};

}
