#include "battle/fighter/controls/controlsscript.h"

#include "battle/actors/hits/hitboxesscript.h"
#include "battle/fighter/character.h"
#include "battle/fighter/characterbattledata.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "battle/input/ostrelcontroller.h"
#include "battle/net/utility.h"
#include "platform/vectors.h"

DESCRIBE(M::ControlsScript, applyRootMotion)
REMOTE(M::ControlsScript, RumqRPC_PlayIdle, Owner)
REMOTE(M::ControlsScript, RumqRPC_Highlight, Owner, bool)
REMOTE(M::ControlsScript, RumqRPC_PlayIdle2, Owner, int32_t)
REMOTE(M::ControlsScript, RumqRPC_PlayBasicMove, Owner, int32_t, std::string, int32_t, float, bool, float)

using M::Enums::PossibleStates, M::Enums::SubStates;

namespace M {

namespace {

Random idleVariants; // a separate generator, so that idle clips don't influence the random numbers of the fight

/// Returns that part of a step's way that doesn't carry the fighter past the end of its leap.
glm::vec3 WithinLeap(const MoveInfo* move, const Transform& fighter, const glm::vec3& way)
{
    const glm::vec3 ahead = vectors::Flat(way);
    if (!move || !move->leapEnd || ahead == glm::vec3(0))
        return way;
    const float left = glm::dot(*move->leapEnd - fighter.WorldPosition(), ahead) / glm::dot(ahead, ahead);
    return way - ahead * (1 - glm::clamp(left, 0.f, 1.f));
}

}

double ControlsScript::Now() { return TheWorld().clock.StepNow(); }
CharacterInfo& ControlsScript::Info() const { return *character->characterInfo; }

// Setup and events

void ControlsScript::SetComponent()
{
    const auto part = [this]<class T>(Ref<T>& held) {
        if (!held)
            held = object->Find<T>();
        if (!held)
            held = object->Add<T>();
    };
    if (!character)
        character = object->Find<Battle::Character>();
    part(moves_);
    part(physics_);
    part(input_);
    part(hitBoxes_);
}

void ControlsScript::Initialize()
{
    SetComponent();
    if (hitBoxes_->hitBoxes.empty())
        hitBoxes_->hitBoxes = Info().hitBoxes;
    hitBoxes_->CreateHitBox(*character);
    physics_->Initialize();
    moves_->Initialize();
}

void ControlsScript::ForgetListeners()
{
    for (MoveEvent* event :
        { &OnMoveEnter, &OnMoveUpdate, &OnMoveExit, &OnNextStateEnter, &OnNextMoveEnter, &OnCurrentMoveUpdate, &OnCurrentMoveExit })
        event->Clear();
}

/// Calls the listeners of an event of a move. With `isOnce`, they are removed first, so that a listener can register again for the next
/// time.
void ControlsScript::FireMove(MoveEvent& event, const Move& move, bool isOnce)
{
    const MoveEvent listeners = event;
    if (isOnce)
        event.Clear();
    listeners(Info(), move);
}

/// Ends the moves of a fighter that leaves the field, and clears its remembered presses and, if it is alive, its stun.
void ControlsScript::OnDisable()
{
    if (character && character->characterInfo) {
        KillCurrentRunMove();
        KillStoredRunMove();
        ForgetPresses();
        activePullIn = nullptr;
        if (!isDead && physics_ && !IsBuilding()) {
            ResetStun();
            physics_->ResetForces(/*resetXZ=*/true, /*resetY=*/true);
        }
    }
    ForgetListeners();
}

void ControlsScript::OnDestroy()
{
    ForgetListeners();
    currentHit = nullptr;
    storedMove = currentMove = nullptr;
}

void ControlsScript::ResetData()
{
    pressed_.clear();
    storedMove = currentMove = nullptr;
    currentMoveName.clear();
    currentState = PossibleStates::Stand;
    currentSubState = SubStates::Resting;
    currentHit = nullptr;
    currentHitAnimation.clear();
    stunTime1 = stunTime2 = 0;
    isBlocking = blockStunned = potentialBlock = false;
    activePullIn = nullptr; // otherwise a fighter reused from the pool would still be pulled
    consecutiveCrumple = 0;
    invincableTime = -1;
    isDead = false;
}

void ControlsScript::ResetStun()
{
    stunTime1 = stunTime2 = 0;
    blockStunned = false;
    comboHits = airJuggleHits = 0;
    comboDamage = comboHitDamage = 0;
    CheckBlocking(false);
    isDead = false;
    physics_->isTakingOff = physics_->isLanding = false;
    physics_->ResetWeight();
    currentState = PossibleStates::Stand;
    currentSubState = SubStates::Resting;
}

void ControlsScript::ClearControlsScriptData()
{
    currentHit = nullptr;
    KillStoredRunMove();
    KillCurrentRunMove();
    ForgetListeners();
    introPlayed = false;
    currentState = PossibleStates::Stand;
    currentSubState = SubStates::Resting;
}

// One physics step

void ControlsScript::DoFixedUpdate(float seconds)
{
    if (!Ostrel::config)
        return;
    deltaTime = seconds;
    comboAttack(); // resets the combo if it is over
    if (character->isLocalControl()) {
        resolveMove();
        translateInputs();
        if (RealApplyRootMotion(currentMove.get()) && (IsBuilding() || character->buff->canMovement))
            physics_->actorController->Move(WithinLeap(currentMove.get(), *transform, moves_->anmorphControl().GetDeltaPosition()));
        Rest();
        potentialParry = std::max(0.f, potentialParry - seconds);
    }
    moves_->UpdateCurrentBasicMove();
    ReadMove(currentMove);
    if (character->isLocalControl()) {
        physics_->actorController->ignoreOtherController = character->realIgnoreCollisionMass();
        if (!IsBuilding()) {
            AddGauge(seconds); // one point of energy per second
            AddRage(Info().rageRecover * seconds);
            if (Info().characterBattleData)
                Info().characterBattleData->SetFall(currentState);
            physics_->ApplyForces(currentMove);
        }
        ApplyStun();
    }
    if (!IsBuilding())
        ProcessFreeze();
}

/// Whether the animation moves the fighter.
bool ControlsScript::RealApplyRootMotion(const MoveInfo* move) const
{
    return applyRootMotion || (move ? move->applyRootMotion : applyBasicMoveRootMotion);
}

/// Plays the idle clip while the fighter does nothing, and one of its variants at intervals.
void ControlsScript::Rest()
{
    const BasicMoves& basic = *moves_->basicMoves;
    const bool isStill = !IsHeldUp() && !isDead && introPlayed && physics_->IsGrounded() && !physics_->IsMoving() && !currentMove
        && IsAxisRested() && !physics_->isLanding && currentState != PossibleStates::Crouch && !isBlocking;
    const bool isIdle = moves_->IsBasicMovePlaying(basic.idle);
    if (isStill && !isIdle && !moves_->IsAnimationPlaying(basic.fallStraight.name))
        character->Everywhere(*this, &ControlsScript::RumqRPC_PlayIdle);

    if (!isIdle || currentMove || Ostrel::config->lockInputs || Ostrel::config->lockMovements || physics_->freeze()) {
        afkTimer = 0;
        return;
    }
    afkTimer += deltaTime;
    if (afkTimer < basic.idle.restingClipInterval)
        return;
    afkTimer = 0;
    const int32_t clip = 2 + int32_t(idleVariants.Below(4)); // one of the variants 2 to 5
    if (moves_->AnimationExists(basic.idle.NameOf(clip)))
        character->Everywhere(*this, &ControlsScript::RumqRPC_PlayIdle2, clip);
}

/// Pauses the animation while the fighter is frozen.
void ControlsScript::ProcessFreeze()
{
    const bool isFrozen = physics_->freeze();
    if (isFrozen == lastFreeze)
        return;
    lastFreeze = isFrozen;
    if (isFrozen)
        moves_->anmorphControl().Pause();
    else
        moves_->anmorphControl().RestoreSpeed();
}

void ControlsScript::PlayIdle()
{
    KillCurrentRunMove();
    moves_->PlayBasicMove(moves_->basicMoves->idle);
    currentState = PossibleStates::Stand;
    currentSubState = SubStates::Resting;
    if (Ostrel::config->blockOptions.blockType == Enums::BlockType::AutoBlock && moves_->basicMoves->blockEnabled)
        potentialBlock = true;
}

void ControlsScript::PlayIdle2(int32_t clipNum)
{
    if (moves_ && moves_->basicMoves)
        moves_->PlayBasicMove(moves_->basicMoves->idle, { .clipName = moves_->basicMoves->idle.NameOf(clipNum) });
}

void ControlsScript::RumqRPC_PlayIdle()
{
    if (character && character->IsInitialize())
        PlayIdle();
}

void ControlsScript::RumqRPC_PlayIdle2(int32_t clipNum)
{
    if (character && character->IsInitialize())
        PlayIdle2(clipNum);
}

void ControlsScript::PlayBasicMove(const BasicMoveInfo& move) { PlayBasicMove(move, {}); }

void ControlsScript::PlayBasicMove(const BasicMoveInfo& move, const BasicPlay& how)
{
    character->Everywhere(*this, &ControlsScript::RumqRPC_PlayBasicMove, int32_t(move.reference), how.clipName, int32_t(how.autoSpeed),
        how.speed, how.replay, how.blendingTime.value_or(-1));
}

void ControlsScript::RumqRPC_PlayBasicMove(
    int32_t basicMove, std::string clip, int32_t autoSpeed, float speed, bool replay, float blendingTime)
{
    const BasicMoveInfo* move = moves_ ? moves_->GetBasicAnimationInfo(Enums::BasicMoveReference(basicMove)) : nullptr;
    if (!move)
        return;
    moves_->PlayBasicMove(*move,
        { .clipName = std::move(clip),
            .blendingTime = blendingTime < 0 ? std::nullopt : std::optional(blendingTime),
            .replay = replay,
            .autoSpeed = BasicPlay::Speed(autoSpeed),
            .speed = speed });
}

// Moves that the course of the battle plays: entrance, substitution, victory, defeat

/// Ends the current move and plays this one at once.
void ControlsScript::SetMoveToMove(const Move& move)
{
    if (!move)
        return;
    KillCurrentMove();
    SetMove(move);
    currentMove->currentFrame = 0;
}

void ControlsScript::SetMoveToIntro()
{
    SetMoveToMove(moves_->GetIntro());
    introPlayed = true;
}

void ControlsScript::SetMoveToOutro()
{
    SetMoveToMove(moves_->GetOutro());
    outroPlayed = true;
}

void ControlsScript::SetMoveToSubstitution() { SetMoveToMove(moves_->GetSubstitution()); }
void ControlsScript::SetMoveToVictory() { SetMoveToMove(moves_->GetVictory()); }
void ControlsScript::SetMoveToFailure() { SetMoveToMove(moves_->GetFailure()); }

// Energy, rage, combos

void ControlsScript::AddGauge(float gain)
{
    character->CurrentGaugePoints(std::clamp(character->CurrentGaugePoints() + gain, 0.f, std::max(0.f, character->GaugePoints())));
}

void ControlsScript::AddRage(float gain)
{
    character->CurrentRagePoint(std::clamp(character->CurrentRagePoint() + gain, 0.f, float(std::max(0, character->RagePoint()))));
}

int32_t ControlsScript::comboAttack()
{
    const float most = Ostrel::config ? Ostrel::config->comboOptions.maxComboTime : 1;
    if (m_comboAttack >= 1 && float(Now() - lastComboAttackTime) > most)
        comboAttack(0);
    return m_comboAttack;
}

void ControlsScript::comboAttack(int32_t hits)
{
    if (hits >= 1) {
        m_comboAttack = hits;
        lastComboAttackTime = Now();
    } else if (m_comboAttack >= 1) {
        Ostrel::FireResetCombo(*character, std::exchange(m_comboAttack, 0));
    }
}

/// Whether the fighter is on the winning side of a decided battle. Then nothing may hurt it any more, though shots and summoned enemies may
/// still exist.
static bool HasWon(const Battle::Character& fighter)
{
    return Battle::InGameManager::IsDecided() && (fighter.IsFinalTarget || dynamic_cast<const Battle::Player*>(&fighter));
}

bool ControlsScript::isInvincable() const
{
    return Now() <= invincableTime || (character && (character->buff->isInvincible || HasWon(*character)));
}

void ControlsScript::SetInvincable(float seconds, bool showEffect, int32_t flashTimes)
{
    invincableTime = std::max(invincableTime, Now() + seconds);
    if (showEffect)
        SetInvincableEffect(seconds, flashTimes);
}

void ControlsScript::SetInvincableEffect(float seconds, int32_t flashTimes)
{
    character->Everywhere(&Battle::BattleStageObject::RumqRPC_ShowFlashingEffect, seconds, flashTimes);
}

float ControlsScript::realStunTime() const { return stunTime1 + stunTime2 + (physics_ && physics_->freeze() ? 0.5f : 0); }

}
