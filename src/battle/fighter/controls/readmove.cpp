#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hitpass.h"
#include "battle/fighter/character.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/net/netstageobject.h"
#include "battle/net/utility.h"
#include "core/fixedmirror.h"
#include "core/messagebus.h"
#include "data/fights/fightrolevo.h"
#include "data/skills/records.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"

REMOTE(M::ControlsScript, RumqRPC_KillCurrentMove, Master, int32_t)
REMOTE(M::ControlsScript, RumqRPC_KillCurrentMovePlayBasicMove, Master, int32_t)

using M::Enums::CurrentFrameData, M::Enums::PossibleStates, M::Enums::SubStates;

/// The part of ControlsScript that plays the current move. The frame number of a move is that of its animation clip.
namespace M {

namespace {

/// Returns whether the move is a leap that marks the place of its target. Large bosses mark their whole way instead, and leap on. The move
/// has no field for this, because versions before 2027-01-03, which friends may have, can't read moves with one.
bool LeapsToMark(const MoveInfo& move)
{
    const auto isAtTarget
        = [](const MoveParticleEffect& each) { return each.particleEffect.basedUpon == Battle::Enum::ScenodeBasedUpon::Target; };
    return move.moveMode == "Pounce" && std::ranges::any_of(move.particleEffects, isAtTarget);
}

/// Returns where a leap ends: in front of the place where its target stands now. Whoever leaves the mark that lies there isn't struck then.
std::optional<glm::vec3> EndOfLeap(const Battle::Character& fighter)
{
    for (const Ref<BaseClass::TagMark>& mark : fighter.m_targetController->currentAttackLockTargets) {
        if (!mark || !mark->owner || mark->owner->IsDied())
            continue;
        const glm::vec3 place = mark->owner->transform->WorldPosition(), way = vectors::Flat(place - fighter.transform->WorldPosition());
        return place - way * (fighter.BodyRadius() / std::max(glm::length(way), 0.01f));
    }
    return {};
}

}

void ControlsScript::ReadMove(const Move& given)
{
    const Move move = given; // a copy, as `given` may refer to currentMove, which can change meanwhile
    CharacterInfo& info = Info();
    info.movementScale = info.rotateScale = 1;
    const AnimationData* playing = moves_->anmorphControl().GetCurrentAnimationData();
    if (!move) {
        if (playing && playing->stateHash != lastStateHash) {
            lastStateHash = playing->stateHash;
            FireMove(OnNextStateEnter, nullptr, /*isOnce=*/true);
        }
        return;
    }
    if (!move->isInit)
        return StartMove(*move);

    if (character->isLocalControl())
        AddGauge(-deltaTime * float(move->gaugeReduce));
    if (!playing || playing->clipName != move->moveName) {
        if (move->isInMove)
            KillCurrentMove();
        return;
    }
    const bool isFirstFrame = !std::exchange(move->isInMove, true);
    if (isFirstFrame) {
        info.UseMove(move->moveName);
        FireMove(OnMoveEnter, move);
        FireMove(OnNextMoveEnter, move, /*isOnce=*/true);
        FireMove(OnNextStateEnter, move, /*isOnce=*/true);
    }
    move->currentFrame = playing->currentFrame;
    potentialBlock = false;
    potentialParry = 0;
    move->currentFrameData = move->currentFrame <= move->startUpFrames  ? CurrentFrameData::StartupFrames
        : move->currentFrame < move->startUpFrames + move->activeFrames ? CurrentFrameData::ActiveFrames
                                                                        : CurrentFrameData::RecoveryFrames;

    const bool isLocal = character->isLocalControl();
    OpenControl(*move);
    FireMove(OnMoveUpdate, move);
    FireMove(OnCurrentMoveUpdate, move, /*isOnce=*/true);

    LockTargets(*move, isFirstFrame);
    if (isFirstFrame && LeapsToMark(*move))
        move->leapEnd = EndOfLeap(*character);
    TurnToTarget(*move);
    ChangeSpeed(*move);
    CastRecords(move);
    OpenWindows(*move);
    Battle::BattleUtility::OpenLinks(*move);
    // A hit may have cast another move, such as that of a throw, and the target may have ended this one.
    if (!Battle::BattleUtility::ReadHits({ *character, hitBoxes_.Get(), currentMove }, move) || currentMove != move)
        return;
    CastBuffs(*move);
    if (move->currentFrame >= move->totalFrames && isLocal && currentMove == move)
        character->Everywhere(*this, &ControlsScript::RumqRPC_KillCurrentMove, /*viewId=*/-1);
}

/// Plays the move's animation, and subtracts the gauge points that it costs.
void ControlsScript::StartMove(MoveInfo& move)
{
    CharacterInfo& info = Info();
    if (!move.isLoopInit && !moves_->AnimationExists(move.moveName))
        spdlog::error("Animation for move '{}' not found!", move.moveName);
    if (physics_->IsGrounded())
        physics_->isTakingOff = physics_->isLanding = false;
    if (currentState == PossibleStates::StraightJump || currentState == PossibleStates::ForwardJump
        || currentState == PossibleStates::BackJump)
        ++moves_->totalAirMoves;
    moves_->anmorphControl().applyRootMotion = RealApplyRootMotion(&move);
    moves_->PlayAnimation(move.moveName, move.overrideBlendingIn ? move.blendingIn : info.blendingTime,
        MoveSetScript::GetAnimationNormalizedTime(move.overrideStartupFrame, &move));
    move.currentFrame = move.overrideStartupFrame;
    move.animationSpeedTemp = move.animationSpeed;
    moves_->SetAnimationSpeed(move.moveName, move.animationSpeed);
    if (move.overrideBlendingOut)
        moves_->overrideNextBlendingValue = move.blendingOut;
    if (!move.isLoopInit && !(info.fightRoleVo && info.fightRoleVo->IgnoreGauge))
        AddGauge(-float(info.GetMoveGaugeUsage(move.gaugeUsage)));
    move.isInit = true;
    move.begunAt = world.clock.StepNow();
    if (Battle::InGameManager::IsValid())
        Battle::InGameManager::I()->OnRollMoveEnter(info, currentMove);
    ReadMoveInitState();
}

/// Resets everything that a new move interrupts, such as a stun, a block or a wall bounce.
void ControlsScript::ReadMoveInitState()
{
    if (currentSubState == SubStates::Stunned || currentSubState == SubStates::MovingForward)
        currentSubState = SubStates::Resting; // so that the first step during the move turns the fighter at once
    currentHit = nullptr;
    blockStunned = false;
    currentHitAnimation.clear();
    CheckBlocking(false);
    standUpOverride = Enums::StandUpOptions::None;
    ReleaseAllowPushBack();
    physics_->ResetWeight();
    physics_->isWallBouncing = false;
    physics_->wallBounceTimes = 0;
    physics_->ClearPhysicsData();
    physics_->fallDownEffectDistance = 0;
    isAirRecovering = false;
    if (physics_->IsGrounded())
        currentState = PossibleStates::Stand;
    hitBoxes_->HideHitBoxes(false);
}

// Targets

/// Makes the locked targets those of the attack, in the frames that the move defines. If it defines none, they are taken once, as soon as
/// there are any. With `useLastAttackLockTarget`, the move keeps the targets of the attack before.
void ControlsScript::LockTargets(MoveInfo& move, bool isFirstFrame)
{
    BaseClass::TargetController& targets = *character->m_targetController;
    const bool isLocal = character->isLocalControl();
    const auto take
        = [&] { targets.currentAttackLockTargets = move.useLastAttackLockTarget ? targets.lastAttackLockTargets : targets.lockTargets; };
    if (move.autoSetAttackLockTarget && move.autoSetAttackLockTargetFrame.empty()) {
        if (isLocal)
            take();
        if (!targets.currentAttackLockTargets.empty())
            move.autoSetAttackLockTarget = false;
    } else if (move.autoSetAttackLockTarget) {
        for (AutoSetAttackLockTargetFrame& frame : move.autoSetAttackLockTargetFrame) {
            if ((frame.oneTimes && frame.isCasted) || !frame.IsOpen(move.currentFrame))
                continue;
            if (isLocal && (frame.everyFrameNew || !frame.isSetSuccess)) {
                take();
                frame.isSetSuccess = !frame.autoSetUntilSuccess || !targets.currentAttackLockTargets.empty();
            }
            frame.isCasted |= frame.oneTimes && frame.isSetSuccess;
        }
    } else if (std::exchange(move.useLastAttackLockTarget, false) && isLocal) {
        targets.currentAttackLockTargets = targets.lastAttackLockTargets;
    }
    if (isFirstFrame && !targets.currentAttackLockTargets.empty())
        MessageBus::SendMessage(ConstUtility::MESSAGEATTACROTATE, deltaTime, character);
}

/// In the frames that the move defines, turns the fighter to the first of its locked targets that is alive. In these frames, a copy of a
/// fighter that another machine controls takes over the received direction at once. Otherwise the marks on the ground would lie beside the
/// places that the move will strike.
void ControlsScript::TurnToTarget(MoveInfo& move)
{
    if (!character->isLocalControl()) {
        const bool isOpen
            = std::ranges::any_of(move.autoRotateToTargetFrames, [&move](const auto& frame) { return frame.IsOpen(move.currentFrame); });
        if (const auto copy = isOpen ? object->Find<Battle::NetBattleStageObject>() : nullptr)
            copy->FaceAsReceived();
        return;
    }
    const bool aims = character->attactAutoRotateToTarger();
    for (AutoRotateToTargetFrames& frame : move.autoRotateToTargetFrames) {
        if ((frame.oneTimes && frame.isCasted) || !frame.IsOpen(move.currentFrame))
            continue;
        if (!aims && frame.activeFramesBegin == 0)
            continue; // the player chooses the first direction; later turns, such as to the target's back, are part of the move
        const float speed = frame.speed > 0 ? frame.speed * Info().rotateScale : Info().currentRotateSpeed();
        for (const Ref<BaseClass::TagMark>& mark : character->m_targetController->currentAttackLockTargets) {
            const Ref<BaseClass::StageObject> target = mark ? mark->owner : nullptr;
            if (target && !target->IsDied() && RotateToTarget(target->transform, speed * deltaTime)) {
                frame.isCasted |= frame.oneTimes;
                break;
            }
        }
    }
}

/// Applies the changes of animation speed that the move defines for its frames.
void ControlsScript::ChangeSpeed(const MoveInfo& move)
{
    if (move.fixedSpeed || physics_->freeze())
        return;
    for (const AnimSpeedKeyFrame& key : move.animSpeedKeyFrame) {
        if (move.currentFrame >= key.castingFrame)
            moves_->SetAnimationSpeed(move.moveName, key.speed * move.animationSpeed);
    }
}

// Records that apply between two frames of a move. If several of them hide a part of the body, it stays hidden until the last one ends.

/// In some frames of a move the player can still move or turn the fighter, often with reduced speed.
void ControlsScript::OpenControl(MoveInfo& move)
{
    const auto open = [&](const auto& frames, bool& isOpen, float& scale, auto member) {
        isOpen = false;
        for (const auto& each : frames) {
            if (!each.IsOpen(move.currentFrame))
                continue;
            isOpen = true;
            if (character->isLocalControl())
                scale = each.*member;
        }
    };
    CharacterInfo& info = Info();
    open(move.controlMovementFrames, move.isCanControlMovement, info.movementScale, &ControllerMovementFrames::movementScale);
    open(move.controlRotationFrames, move.isCanControlRotation, info.rotateScale, &ControllerRotateFrames::rotateScale);
}

/// Applies what holds only for some frames: invincible body parts, and the rules for pushing others.
void ControlsScript::OpenWindows(MoveInfo& move)
{
    if (!move.invincibleBodyParts.empty()) {
        hitBoxes_->HideHitBoxes(false);
        character->ignoreCollisionMass2 = false;
        for (const InvincibleBodyParts& window : move.invincibleBodyParts) {
            if (!window.IsOpen(move.currentFrame))
                continue;
            if (window.completelyInvincible)
                hitBoxes_->HideHitBoxes(true);
            else
                hitBoxes_->HideHitBoxes(window.bodyParts, true);
            character->ignoreCollisionMass2 |= window.ignoreBodyColliders;
        }
    }
    if (!move.allowPushBack.empty()) {
        ReleaseAllowPushBack();
        for (const AllowPushBack& window : move.allowPushBack) {
            if (!window.IsOpen(move.currentFrame))
                continue;
            physics_->actorController->AllowPushback = window.allowPushBack;
            physics_->actorController->AllowOtherPushBack = window.allowOtherPushBack;
            physics_->actorController->PushBackWeights = window.pushWeights;
        }
    }
}

void ControlsScript::ReleaseAllowPushBack()
{
    const PhysicsData& data = physics_->physicData();
    physics_->actorController->AllowPushback = data.allowPushBack;
    physics_->actorController->AllowOtherPushBack = data.allowOtherPushBack;
    physics_->actorController->PushBackWeights = data.pushBackWeights;
}

void ControlsScript::ReleaseCam()
{
    const bool hadCamera = Battle::InGameCameraManager::IsValid() && Battle::InGameCameraManager::I()->ResetCameraCinematic(*object);
    if (hadCamera && Common::FixedMirrorManager::IsValid())
        Common::FixedMirrorManager::I()->ResetFixedMirror(*object);
}

// Handlers of calls from other machines of the room

void ControlsScript::RumqRPC_KillCurrentMove(int32_t viewId)
{
    if (!character || !character->IsInitialize())
        return;
    const Ref<RoomView> view = viewId > 0 ? M_Utility::FindRoomnetView(viewId) : nullptr;
    KillCurrentMove(view ? view->object->Find<BaseClass::StageObject>() : nullptr);
}

void ControlsScript::RumqRPC_KillCurrentMovePlayBasicMove(int32_t basicMove)
{
    if (!character || !character->IsInitialize())
        return;
    KillCurrentMove();
    if (const BasicMoveInfo* move = moves_->GetBasicAnimationInfo(Enums::BasicMoveReference(basicMove)))
        moves_->PlayBasicMove(*move);
}

}
