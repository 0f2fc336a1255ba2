#include "battle/fighter/character.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/input/ostrelcontroller.h"
#include "platform/vectors.h"

#include "core/delayedactions.h"

using M::Enums::ButtonPress, M::Enums::InputType, M::Enums::PossibleStates, M::Enums::SubStates;

/// The part of ControlsScript that converts buttons and axes to steps, jumps and moves.
namespace M {

/// What the input of this step has contained so far.
struct ControlsScript::Steering {
    glm::vec3 way { 0 }; // direction of the stick: x to the right, z forward
    Move found; // the first move that a button starts
    bool isPushed = false, hasSeenFB = false, hasSeenLR = false, hasMoved = false;
};

/// Returns the seconds for which a press is remembered.
float ControlsScript::BufferTime() const { return float(Ostrel::config->executionBufferTime) / float(Ostrel::config->fps); }

/// Finds the move that a button starts, and stores it until it may begin. `inputState` is 0 for a press, 1 while the button is held and 2
/// for a release; `charge` is how many seconds it has been held.
ControlsScript::Move ControlsScript::Look(ButtonPress button, float charge, int32_t inputState)
{
    const Move found = moves_->GetMove({ button }, charge, currentMove, MoveChoice::Input(inputState));
    Store(found, BufferTime());
    return found;
}

/// Stores a move until it may start. A normal attack doesn't replace a stored skill or roll.
void ControlsScript::Store(const Move& found, float seconds)
{
    if (!found || (storedMove && storedMove != found && found->isAttack() && !storedMove->isAttack()))
        return;
    storedMoveTime = storedMove == found ? std::max(storedMoveTime, seconds) : seconds;
    storedMoveAge_ = 0;
    isStoredByPress_ = true;
    SetStoredMove(found);
}

/// Tries the remembered presses again, so that a press that came too early starts its move as soon as possible.
void ControlsScript::LookAgain()
{
    for (Pressed& press : pressed_) {
        Store(moves_->GetMoveAgain(press.button, currentMove), press.left);
        press.left -= physics_->freeze() ? 0 : deltaTime;
    }
    std::erase_if(pressed_, [this](const Pressed& press) { return press.left <= deltaTime; });
}

/// Remembers a press for the buffer time. It is a little longer, so that the press still counts in the last step.
void ControlsScript::Remember(ButtonPress button) { pressed_.push_back({ button, BufferTime() + 1.5f * deltaTime }); }

/// Forgets the remembered presses, and the stored move if a press has selected it.
void ControlsScript::ForgetPresses()
{
    pressed_.clear();
    if (std::exchange(isStoredByPress_, false))
        KillStoredRunMove();
}

void ControlsScript::TakePresses(ControlsScript& from)
{
    pressed_ = std::exchange(from.pressed_, {});
    for (const ButtonPress button : from.input_->Unread())
        Remember(button);
    from.ForgetPresses();
}

ControlsScript::Move ControlsScript::testMoveExecution(ButtonPress button, float charge, int32_t inputState)
{
    return Look(button, charge, inputState);
}

/// Converts the player's input to movement and moves.
void ControlsScript::translateInputs()
{
    const GlobalInfo& rules = *Ostrel::config;
    // In a room, input may arrive faster than there are steps. This loop then processes several inputs in one step, until at most a third
    // of a second is left in the queue.
    for (size_t left = SIZE_MAX;;) {
        if (!introPlayed || isDead || (rules.lockInputs && !rules.allowMovementBeforeFight) || rules.lockMovements)
            return ForgetPresses();
        Steering steering;
        for (const AbstractInputController::Reading& reading : input_->readings()) {
            InputReferences& input = *reading.binding;
            const bool isFreed = (input.engineRelatedButton == ButtonPress::Down && input.tempAxisRaw >= 0)
                || (input.engineRelatedButton == ButtonPress::Up && input.tempAxisRaw <= 0);
            if (currentState == PossibleStates::Crouch && currentSubState != SubStates::Stunned && physics_->IsGrounded() && isFreed)
                currentState = PossibleStates::Stand;
            if (input.IsAxis())
                ReadAxis(input, steering);
            else if (!rules.lockInputs)
                ReadButton(input, steering);
        }
        rules.lockInputs ? ForgetPresses() : LookAgain();
        const size_t waiting = input_->readDataCount();
        if (!character->netControl() || waiting <= size_t(rules.fps / 3) || waiting >= left)
            return;
        left = waiting;
        input_->ReadNetInput();
        constexpr float noTime = 1e-6f; // almost no time passes, otherwise many inputs at once would charge a held attack
        input_->DoInputInfoUpdate(noTime);
    }
}

/// Reads one axis of the input, which can start a move or steer the fighter.
void ControlsScript::ReadAxis(InputReferences& axis, Steering& steering)
{
    const PhysicsData& data = physics_->physicData();
    const auto first = [&] {
        if (!steering.found && axis.tempHeldDown == 0)
            steering.found = Look(axis.engineRelatedButton, 0, 0); // 0: a press
    };
    if (axis.tempLastHeldDown > 0 && axis.tempAxisRaw == 0) { // the axis was released
        if (axis.engineRelatedButton == ButtonPress::Back && Ostrel::config->blockOptions.blockType == Enums::BlockType::HoldBack)
            potentialBlock = false;
        if (!steering.found)
            steering.found = Look(axis.engineRelatedButton, axis.tempLastHeldDown, 2); // 2: a release
    }
    steering.hasSeenFB |= axis.inputType == InputType::HorizontalAxisFB;
    steering.hasSeenLR |= axis.inputType == InputType::HorizontalAxisLR;

    if (axis.tempAxisRaw != 0) {
        switch (axis.inputType) {
        case InputType::HorizontalAxisFB:
            steering.way.z = axis.tempAxisRaw;
            steering.isPushed = true;
            first();
            break;
        case InputType::HorizontalAxisLR:
            steering.way.x = axis.tempAxisRaw;
            steering.isPushed = true;
            first();
            break;
        case InputType::VerticalAxis:
            if (!steering.found)
                ReadUpDown(axis, steering);
            break;
        case InputType::RotateAxis:
            // Fighters who turn in the direction of their movement ignore this axis while they can move.
            if (!steering.found && CanControlRotation() && !(data.rotateMoveToDir && CanControlMovement()))
                physics_->Rotate(axis.tempAxisRaw, Info().currentRotateSpeed(), deltaTime);
            break;
        case InputType::Button: break;
        }
    }

    // The fighter moves once per step, after all axes that it uses have been read.
    const bool isKnown = (steering.hasSeenFB || !data.useHorizontalAxisFB) && (steering.hasSeenLR || !data.useHorizontalAxisLR);
    if (steering.found || !steering.isPushed || steering.hasMoved || !isKnown)
        return;
    steering.hasMoved = true;
    if (CanControlMovement())
        physics_->Move(steering.way, /*resetVelocity=*/false, character->IsUseInput);
}

/// Lets the fighter crouch or jump, unless the axis starts a move.
void ControlsScript::ReadUpDown(const InputReferences& axis, Steering& steering)
{
    const BasicMoves& basic = *moves_->basicMoves;
    const PhysicsData& data = physics_->physicData();
    const bool isUp = axis.tempAxisRaw > 0, isFirstStep = axis.tempHeldDown == 0;
    if (isUp && (physics_->isTakingOff || physics_->isLanding))
        return;
    if (isUp && isFirstStep && !physics_->IsGrounded() && data.canJump && data.multiJumps > 1)
        physics_->Jump();
    if (isFirstStep)
        steering.found = Look(axis.engineRelatedButton, 0, 0); // 0: a press
    if (steering.found)
        return;
    if (isUp && data.canJump && basic.jumpEnabled)
        TakeOff();
    else if (!isUp && basic.crouchEnabled)
        Crouch();
}

/// Whether a freeze, a hit or the preparation of a jump keeps the fighter from moving.
bool ControlsScript::IsHeldUp() const
{
    return physics_->freeze() || physics_->isTakingOff || currentSubState == SubStates::Stunned || blockStunned;
}

/// Lets the fighter crouch, if it stands free on the ground.
void ControlsScript::Crouch()
{
    const BasicMoves& basic = *moves_->basicMoves;
    if (IsHeldUp() || !physics_->IsGrounded() || !MoveInfo::IsInCancelableFrame(currentMove.get()))
        return;
    currentState = PossibleStates::Crouch;
    const BasicMoveInfo& pose = isBlocking ? basic.blockingCrouchingPose : basic.crouching;
    if (!moves_->IsBasicMovePlaying(basic.crouching) && !moves_->IsBasicMovePlaying(pose))
        PlayBasicMove(pose);
}

/// Prepares a jump, which begins after `jumpDelay` frames.
void ControlsScript::TakeOff()
{
    const BasicMoveInfo& takeOff = moves_->basicMoves->takeOff;
    if (IsHeldUp() || physics_->IsJumping() || storedMove || !MoveInfo::IsInCancelableFrame(currentMove.get())
        || currentState != PossibleStates::Stand || isBlocking)
        return;
    const float delay = float(physics_->physicData().jumpDelay) / float(Ostrel::config->fps);
    physics_->isTakingOff = true;
    potentialParry = 0;
    potentialBlock = false;
    Common::DelayActionManager::I()->DelayAction(Action<>(*physics_, &PhysicsScript::Jump), delay);
    if (!takeOff.Exists())
        return;
    BasicPlay how;
    if (takeOff.autoSpeed && delay > 0) {
        how.autoSpeed = BasicPlay::Speed::Set;
        how.speed = moves_->GetAnimationLengh(takeOff.name) / delay;
    }
    PlayBasicMove(takeOff, how);
}

/// A button can raise the guard, parry or start a move. The last argument of `Look` is 0 for a press, 1 while it is held and 2 for a
/// release.
void ControlsScript::ReadButton(InputReferences& input, Steering& steering)
{
    const BasicMoves& basic = *moves_->basicMoves;
    const ButtonPress button = input.engineRelatedButton;
    const bool isSteady
        = currentSubState != SubStates::Stunned && !physics_->isTakingOff && !blockStunned && character->buff->canNormalAttack;
    if (input.tempDoButtonDown)
        Remember(button);
    if (input.tempButton && !steering.found) {
        if (isSteady && basic.blockEnabled && MoveSetScript::CompareBlockButtons(button)) {
            potentialBlock = true;
            CheckBlocking(true);
        }
        if (isSteady && basic.parryEnabled && input.tempHeldDown == 0 && potentialParry == 0 && !isBlocking
            && MoveInfo::IsInCancelableFrame(currentMove.get()) && MoveSetScript::CompareParryButtons(button))
            potentialParry = Ostrel::config->blockOptions.parryTiming;
        if (input.tempDoButtonDown)
            steering.found = Look(button, input.tempHeldDown, 0);
        else if (input.tempDoButton)
            steering.found = Look(button, input.tempHeldDown, 1);
    } else if (!input.tempButton && input.tempDoButtonUp && !steering.found) {
        steering.found = Look(button, input.tempHeldDown, 2);
        if (!steering.found && MoveSetScript::CompareBlockButtons(button) && !physics_->isTakingOff) {
            potentialBlock = false;
            CheckBlocking(false);
        }
    }
}

bool ControlsScript::IsAxisRested() const
{
    if (IsLying() || Ostrel::config->lockMovements || !character->buff->canMovement)
        return true; // a fighter that can't move counts as standing still
    return std::ranges::none_of(input_->readings(), [this](const AbstractInputController::Reading& reading) {
        return reading.binding->IsAxis() && std::abs(input_->GetAxisRaw(reading.binding.get())) > 1e-5f;
    });
}

/// Whether the player can now move the fighter or, without `isMovement`, turn it.
bool ControlsScript::CanControl(bool isMovement) const
{
    const MoveInfo* move = currentMove.get();
    const BasicMoves& basic = *moves_->basicMoves;
    if (!character->buff->canMovement || isDead)
        return false;
    if (MoveInfo::IsInCancelableFrame(move) ? currentState != PossibleStates::Stand
                                            : !(isMovement ? MoveInfo::IsCanControlMovement(move) : MoveInfo::IsCanControlRotation(move)))
        return false;
    return !IsHeldUp() && !isBlocking && !physics_->isLanding && (isMovement ? basic.moveEnabled : basic.rotateEnable);
}

void ControlsScript::MoveBy(const glm::vec3& way)
{
    if (CanControlMovement())
        physics_->Move(way, /*resetVelocity=*/false, /*isUseInput=*/false);
}

void ControlsScript::Rotate(const glm::quat& rotation)
{
    if (CanControlRotation())
        physics_->Rotate(rotation);
}

bool ControlsScript::RotateToTarget(const Ref<Transform>& target, float most)
{
    if (!target)
        return false;
    const float wanted = vectors::Yaw(target->WorldPosition() - transform->WorldPosition());
    physics_->actorController->SetRotation(vectors::Turned(vectors::Towards(vectors::Yaw(transform->rotation), wanted, most)));
    return true;
}

}
