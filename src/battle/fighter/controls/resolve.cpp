#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hiteffects.h"
#include "battle/actors/hits/hitpass.h"
#include "battle/fighter/character.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "data/fights/fightrolevo.h"
#include "data/skills/records.h"

REMOTE(M::ControlsScript, RumqRPC_ResolveMoveSetMove, Owner, std::string, int32_t)

using M::Enums::ExecutionBufferType, M::Enums::PossibleStates;

/// The part of ControlsScript that starts and ends moves. One move is running, and another one can be stored to follow it.
namespace M {

/// Starts the stored move as soon as the running one may be interrupted, and forgets it when it is too old.
void ControlsScript::resolveMove()
{
    if (physics_->freeze() || isDead)
        return;
    const ExecutionBufferType buffer = Ostrel::config->executionBufferType;
    storedMoveTime -= storedMoveTime > 0 ? deltaTime : 0;
    storedMoveAge_ += deltaTime;
    if (storedMoveTime <= 0 && storedMove) {
        storedMoveTime = 0;
        if (buffer != ExecutionBufferType::NoBuffer)
            SetStoredMove(nullptr);
    }
    if (currentMove && !storedMove) {
        if (const Move next = moves_->GetNextMove(currentMove))
            Follow(next);
    }
    if (storedMove && (MoveInfo::IsInCancelableFrame(currentMove.get()) || currentMove->cancelable()) && MayFollow())
        ResolveMoveSetMove();
}

/// Stores a move that follows the current one without a press.
void ControlsScript::Follow(const Move& next)
{
    SetStoredMove(next);
    storedMoveTime = BufferTime();
    storedMoveAge_ = 0;
    isStoredByPress_ = false;
}

/// Whether the stored move may replace the current one now.
bool ControlsScript::MayFollow()
{
    const ExecutionBufferType buffer = Ostrel::config->executionBufferType;
    const bool isFree = MoveInfo::IsInCancelableFrame(currentMove.get());
    const auto fits = [this] { return moves_->ValidateMoveStances(storedMove->selfConditions, *character); };
    if (isFree || buffer != ExecutionBufferType::OnlyMoveLinks) {
        // Unless every press is buffered, a free fighter only begins moves that were stored within the last two frames.
        const float fresh = 2.f / float(Ostrel::config->fps);
        return (buffer == ExecutionBufferType::AnyMove || (isFree && storedMoveAge_ <= fresh + 0.001f)) && fits();
    }
    bool isLinked = false, ignoresConditions = false;
    for (const FrameLink& link : currentMove->frameLinks) {
        if (!moves_->SearchMove(storedMove->moveName, link.linkableMoves))
            continue;
        isLinked |= link.cancelable || link.counterCancelable;
        ignoresConditions |= link.ignorePlayerConditions;
        if (!isLinked)
            continue;
        storedMove->overrideStartupFrame = storedMove->currentFrame = link.nextMoveStartupFrame - 1;
    }
    return isLinked && (ignoresConditions || fits());
}

/// Replaces the current move by the stored one, on all machines of the room.
void ControlsScript::ResolveMoveSetMove()
{
    character->Everywhere(*this, &ControlsScript::RumqRPC_ResolveMoveSetMove, storedMove->moveName, storedMove->overrideStartupFrame);
}

/// Remote call: replaces the current move by the stored one, or by the named one if another machine controls the fighter.
void ControlsScript::RumqRPC_ResolveMoveSetMove(std::string moveName, int32_t overrideStartupFrame)
{
    if (!character || !character->IsInitialize())
        return;
    if (!storedMove) { // the fighter is controlled by another machine, which sends only the name
        const Move known = moves_->GetMove(moveName);
        storedMove = known ? known->Allocate() : nullptr;
    }
    if (!storedMove)
        return;
    storedMove->overrideStartupFrame = storedMove->currentFrame = overrideStartupFrame;
    KillCurrentMove();
    std::erase_if(pressed_, [this](const Pressed& press) { // remove the remembered presses that have started this move
        return std::ranges::find(storedMove->buttonExecution, press.button) != storedMove->buttonExecution.end();
    });
    SetMove(std::exchange(storedMove, nullptr));
    storedMoveTime = 0;
}

/// Starts a copy of the move: at once, or when the current one allows it.
void ControlsScript::CastMove(const Move& move, bool overrideCurrentMove, bool forceGrounded, bool castWarning)
{
    if (!move || isDead) // a shot may hit after its owner's death
        return;
    if (castWarning && !moves_->HasMove(move->moveName))
        spdlog::error("Move '{}' could not be found under this character's move set.", move->moveName);
    const Move copy = move->Allocate();
    if (overrideCurrentMove) {
        KillCurrentMove();
        SetMove(copy);
        copy->currentFrame = 0;
        if (character->netControl())
            character->View()->Call(room::To::Others, "RumqRPC_ResolveMoveSetMove", copy->moveName, 0);
    } else {
        Follow(copy);
    }
    if (forceGrounded)
        physics_->ForceGrounded();
}

void ControlsScript::SetMove(const Move& move)
{
    if (move && move->canLoopMove && move == currentMove)
        ProcessLoopMove(*move, Info());
    currentMove = move;
    currentMoveName = move ? move->moveName : "";
    if (move) {
        const Ptr<FightRoleVo>& fighter = Info().fightRoleVo;
        const std::string id = move->CurrentDataID1();
        if (const Ptr<SkillData>* skill = fighter && !id.empty() ? fighter->skills.Find(id) : nullptr) {
            move->skillData = *skill;
            if (!move->ignoreSqlMp && (*skill)->us)
                move->gaugeUsage = (*skill)->us->Cost();
        }
        move->fightRoleVo = fighter;
        currentBasicMove = Enums::BasicMoveReference::None;
    }
    ShowBodyParts();
}

/// Shows or hides the parts of the body as the current move says for its first frame.
void ControlsScript::ShowBodyParts()
{
    for (const HitBox& box : hitBoxes_->hitBoxes) {
        if (box.bodyPart == Enums::BodyPart::none)
            continue;
        bool isVisible = box.defaultVisibility;
        for (BodyPartVisibilityChange& change :
            currentMove ? currentMove->bodyPartVisibilityChanges : std::vector<BodyPartVisibilityChange>()) {
            if (change.castingFrame == 0 && change.bodyPart == box.bodyPart)
                isVisible = change.visible;
        }
        hitBoxes_->ShowBodyPart(box.bodyPart, isVisible);
    }
}

/// Removes the buffs that the move has given its fighter.
void ControlsScript::RemoveBuffs(BuffOption& option)
{
    for (const Ptr<Buff::BaseBuff>& buff : std::exchange(option.addBuffs, {})) {
        if (buff->owner())
            buff->buffValue->RemoveBuff(buff);
    }
    option.isRemoveInEnd = option.isRemoveOnExit = true;
}

/// Ends the current move with its effects, sounds and buffs. Without `isWhole`, the fighter's next state isn't prepared.
void ControlsScript::EndMove(Ref<BaseClass::StageObject> from, bool isWhole)
{
    if (!currentMove) {
        if (isWhole && realStunTime() > 0 && IsLying())
            currentState = PossibleStates::Stand;
        return;
    }
    const Move move = currentMove; // a copy, as listeners may start another move
    const bool goesOn = isWhole && storedMove == move; // true: the move repeats itself
    if (!goesOn) {
        FireMove(OnMoveExit, move);
        FireMove(OnCurrentMoveExit, move, /*isOnce=*/true);
    }
    Battle::BattleUtility::DestroyHitTrigger(*move);
    Battle::BattleUtility::DestroyParticleEffects(*move);
    Battle::BattleUtility::DestroySoundEffect(*move);
    for (BuffOption& option : move->buffOptions) {
        if ((option.removeOnExit && !option.isRemoveOnExit) || (option.removeInEnd && !option.isRemoveInEnd))
            RemoveBuffs(option);
    }
    if (goesOn)
        return;

    ReleaseAllowPushBack();
    Info().rotateScale = Info().movementScale = 1;
    move->currentFrame = 0;
    character->ignoreCollisionMass2 = false;
    const Enums::BlockType block = Ostrel::config ? Ostrel::config->blockOptions.blockType : Enums::BlockType::None;
    if (from && (block == Enums::BlockType::HoldBack || block == Enums::BlockType::AutoBlock))
        from->CheckBlocking(false);
    if (isWhole && realStunTime() > 0) {
        standUpOverride = move->standUpOptions;
        if (standUpOverride != Enums::StandUpOptions::None)
            currentState = PossibleStates::Down;
        else if (IsLying())
            currentState = PossibleStates::Stand;
    }
    BaseClass::TargetController& targets = *character->m_targetController;
    targets.lastAttackLockTargets = storedMove ? targets.currentAttackLockTargets : BaseClass::TargetController::Marks();
    targets.currentAttackLockTargets.clear();
    if (currentMove == move)
        SetMove(nullptr);
    ReleaseCam();
}

/// Resets a move that repeats itself, so that its effects and projectiles start again.
void ControlsScript::ProcessLoopMove(MoveInfo& move, const CharacterInfo& info)
{
    move.isLoopInit = true;
    move.isInit = false;
    const auto again = [](auto& records) {
        for (auto& record : records)
            record.casted = false;
    };
    if (info.canUseInGameEvent)
        again(move.inGameEvent);
    if (info.canUseSlowMotionEffect)
        again(move.slowMoEffects);
    if (info.canUseCinematicOptions) {
        again(move.cameraMovements);
        for (CameraMovement& movement : move.cameraMovements) {
            movement.over = false;
            movement.time = 0;
        }
    }
    if (info.canUseAlterSceneBackGround)
        again(move.alterSceneBackGround);
    for (Projectile& projectile : move.projectiles)
        projectile.casted.assign(projectile.casted.size(), false);
    again(move.particleEffects);
    again(move.appliedForces);
    again(move.bodyPartVisibilityChanges);
    again(move.soundEffects);
    again(move.stanceChanges);
    again(move.opponentOverride);
    for (FrameLink& link : move.frameLinks)
        link.cancelable = link.counterCancelable = false;
}

}
