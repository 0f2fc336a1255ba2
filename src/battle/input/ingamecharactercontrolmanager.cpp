#include "battle/input/ingamecharactercontrolmanager.h"

#include "battle/fighter/charactercontroller.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "battle/net/utility.h"
#include "battle/hud/attackbutton.h"
#include "battle/hud/ingameuimanager.h"
#include "core/messagebus.h"
#include "core/timemanager.h"
#include "platform/ui/keymap.h"
#include "platform/ui/ui.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "battle/input/stick/qtcjoystick.h"
#include "battle/input/stick/skilllauncher.h"
#include "battle/input/stick/virtualjoystick.h"

DESCRIBE(M::Battle::InGameCharacterControlManager, cameraRotateSpeed, cameraRotateSpeedMax, GoOn)

namespace M::Battle {

/// Follows the player's present hero, releases buttons that were hidden, finds the control sticks, and turns the camera as the player
/// drags.
void InGameCharacterControlManager::OnFrame()
{
    Follow();
    DropLost();
    if (aimsUntil_ > 0 && world.clock.StepNow() >= aimsUntil_) {
        aimsUntil_ = 0;
        if (moveEnd_)
            Rest();
    }
    if (!launcher_ && VirtualJoyStick::IsValid() && VirtualJoyStick::I()->SkillLauncher())
        Listen(*VirtualJoyStick::I()->SkillLauncher());
    if (!stick_ && InGameUIManager::IsValid())
        FindStick();
    if (std::abs(dragged_.x) > 1)
        RotateCamera(std::exchange(dragged_, glm::vec2(0)));
    ReadCameraKey();
}

void InGameCharacterControlManager::OnStart()
{
    if (const Ref<Ui> ui = world.Find<Ui>())
        ui->worldDrag.Add(*this, &InGameCharacterControlManager::OnWorldDrag);
}

void InGameCharacterControlManager::OnWorldDrag(const Touch& touch) { dragged_ += touch.moved; }

/// Finds the control stick on the battle's screen, and adds handlers for its movements.
void InGameCharacterControlManager::FindStick()
{
    const auto sticks = InGameUIManager::I()->object->FindAll<M_QtcJoystick>(Look::Everywhere);
    if (sticks.empty())
        return;
    stick_ = sticks.front();
    stick_->onMoveStart.Add(*this, &InGameCharacterControlManager::OnMoveStart);
    stick_->onMoveSpeed.Add(*this, &InGameCharacterControlManager::OnMove);
    stick_->onMoveEnd.Add(*this, &InGameCharacterControlManager::OnMoveEnd);
}

/// Adds the handlers for drags, taps and swipes on the stick.
void InGameCharacterControlManager::Listen(SkillLauncher& launcher)
{
    launcher_ = launcher;
    launcher.OnControlTouchDown.Add(*this, &InGameCharacterControlManager::OnMoveStart);
    launcher.OnControlMove.Add(*this, &InGameCharacterControlManager::OnControlMove);
    launcher.OnControlTouchMinRoundingOffMagnitude.Add(*this, &InGameCharacterControlManager::OnControlRest);
    launcher.OnControlTouchUp.Add(*this, &InGameCharacterControlManager::OnMoveEnd);
    launcher.OnControlTap.Add(*this, &InGameCharacterControlManager::SkillLauncher_OnControlTap);
    launcher.OnControlSwiftMove.Add(*this, &InGameCharacterControlManager::SkillLauncher_OnControlSwiftMove);
    launcher.InvokeSkillAction.Add(*this, &InGameCharacterControlManager::OnSkillChosen);
}

void InGameCharacterControlManager::OnControlMove(const Touch&, const glm::vec3& way, bool) { OnMove(glm::vec2(way)); }
void InGameCharacterControlManager::OnControlRest() { OnMove({ 0, 0 }); }

void InGameCharacterControlManager::Follow()
{
    const Ref<Player> hero = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    if (hero == controller_)
        return;
    ReleaseInput();
    controller_ = hero;
    if (hero && !moveEnd_)
        hero->OpenAutoAI(false);
}

bool InGameCharacterControlManager::MayControl() const { return controller_ && InGameCameraManager::IsValid(); }

void InGameCharacterControlManager::OnMoveStart()
{
    if (!MayControl())
        return;
    CancelLater("GoOn");
    controller_->OpenAutoAI(false);
    moveEnd_ = false;
}

// The direction is mirrored, because the world's x axis points to the left on the screen.
void InGameCharacterControlManager::OnMove(glm::vec2 way)
{
    if (!MayControl())
        return;
    const float length = glm::length(way);
    if (length > 0) {
        way /= length;
        if (moveEnd_)
            OnMoveStart(); // one stick was released, but another one is still held
    }
    if (controller_->characterInfo->physics.rotateMoveToDir) // such a hero turns to the direction in which it walks
        controller_->horizontalDirection = { -way.x, controller_->horizontalDirection.y, way.y };
    else if (controller_->CanControlMovement())
        controller_->horizontalDirection = { 0, controller_->horizontalDirection.y, length > 0 ? 1 : 0 };
    // 360 degrees are added, because 0 means that there is no direction, and not straight ahead.
    const float angle = glm::degrees(std::acos(glm::clamp(way.y, -1.f, 1.f))) + 360;
    controller_->rotateDirection = length <= 0 ? 0 : way.x > 0 ? -angle : angle;
}

void InGameCharacterControlManager::OnMoveEnd()
{
    moveEnd_ = true;
    if (!controller_)
        return;
    if (aimsUntil_ <= 0)
        Rest();
    CancelLater("GoOn");
    Later(2, "GoOn");
}

void InGameCharacterControlManager::Rest()
{
    if (!controller_)
        return;
    controller_->horizontalDirection = { 0, controller_->horizontalDirection.y, 0 };
    controller_->rotateDirection = 0;
}

/// Called two seconds after the stick was released. Lets the hero fight automatically, if the player has switched that on.
void InGameCharacterControlManager::GoOn()
{
    if (moveEnd_ && controller_)
        controller_->OpenAutoAI(true);
}

// Attacks

/// Returns whether a button can be pressed, as it is visible and no tutorial has disabled it.
static bool MayHold(const AttackButton& button) { return button.isEnabled && button.Shown(); }

void InGameCharacterControlManager::Hold(int32_t by, const Ref<AttackButton>& button)
{
    const auto known = held_.find(by);
    if (known != held_.end() && button && known->second == button)
        return;
    LetGo(by);
    const Ref<AttackButton> held = button && MayHold(*button) && !button->IsDown ? button : nullptr;
    held_[by] = held;
    if (held)
        held->AttackDown();
}

void InGameCharacterControlManager::LetGo(int32_t by)
{
    const auto known = held_.find(by);
    if (known == held_.end())
        return;
    const Ref<AttackButton> button = known->second;
    held_.erase(known);
    if (button)
        button->AttackUp();
}

void InGameCharacterControlManager::DropLost()
{
    for (auto& [by, button] : held_) {
        if (button && !MayHold(*button))
            std::exchange(button, nullptr)->AttackUp();
    }
}

void InGameCharacterControlManager::InvokeAttack(const std::string& attack, const std::string& moveName, bool value)
{
    if (!value) {
        if (controller_)
            controller_->SetKeyState(attack, false);
        return;
    }
    Follow();
    if (!MayControl() || M::Common::TimeManager::GamePause())
        return;
    const Ptr<MoveInfo> move = moveName.empty() ? nullptr : controller_->GetMove(moveName);
    if (move && controller_->MoveSetScript()->IsValidMove(moveName) && !controller_->MoveSetScript()->HasEnoughGauge(move.get()))
        MessageBus::SendMessage(ConstUtility::MESSAGEGAUGETIPTIP);
    if (attack == "AoYi") // the ultimate skill has no key
        return;
    if (attack == "attack1")
        LookAtTarget();
    controller_->SetKeyState(attack, true);
}

void InGameCharacterControlManager::Tap(const std::string& key)
{
    InvokeAttack(key, "", true);
    InvokeAttack(key, "", false);
}

/// Turns the camera to the target at the first attack of a series.
void InGameCharacterControlManager::LookAtTarget()
{
    const Ptr<MoveInfo> move = controller_->currentMove();
    const bool isAttack = move && (move->moveName.starts_with("At") || move->moveName.starts_with("at"));
    if (!isAttack || move->previousMoves.empty())
        InGameCameraManager::I()->orbitRig()->attackLock = true;
}

/// A tap on the stick is an attack.
void InGameCharacterControlManager::SkillLauncher_OnControlTap()
{
    if (MayControl() && InGameManager::IsValid() && !InGameManager::IsDecided())
        Tap("attack1");
}

/// After a swipe on the stick, the hero rolls in that direction.
void InGameCharacterControlManager::SkillLauncher_OnControlSwiftMove(const Touch&, const glm::vec3& direction)
{
    if (!MayControl() || !InGameManager::IsValid() || InGameManager::IsDecided() || glm::length(direction) <= 0)
        return;
    constexpr int32_t press = 3; // number of physics steps that a key press takes
    // The finger's movement has already steered the hero in this direction.
    aimsUntil_ = world.clock.StepNow() + double(Ostrel::config->executionBufferTime + press) / Ostrel::config->fps;
    Tap("roll");
}

void InGameCharacterControlManager::RollRotate(CharacterInfo& info, Ptr<MoveInfo> move)
{
    constexpr int32_t steered = 4; // number of physics steps at the beginning of the roll in which it can still be steered
    if (aimsUntil_ > 0 && move && move->moveName == "Roll" && controller_ && controller_->characterInfo.get() == &info)
        aimsUntil_ = world.clock.StepNow() + double(steered) / Ostrel::config->fps;
}

/// Presses the button under the finger, whatever skill the player has put there.
void InGameCharacterControlManager::OnSkillChosen(const std::string& skill)
{
    const Ref<Ui> ui = world.Find<Ui>();
    const Ref<Widget> found = ui ? ui->Find(skill) : nullptr;
    if (auto* button = dynamic_cast<AttackButton*>(found.Get())) {
        button->AttackDown();
        button->AttackUp();
    }
}

void InGameCharacterControlManager::ReleaseInput()
{
    if (!controller_)
        return;
    controller_->ResetAxis();
    controller_->SetAllKeyState(false);
}

// Camera

void InGameCharacterControlManager::RotateCamera(glm::vec2 moved)
{
    if (!InGameCameraManager::IsValid())
        return;
    // in spite of its name, cameraRotateSpeedMax is the least speed
    const float speed = std::max(cameraRotateSpeedMax, cameraRotateSpeed * std::abs(moved.x));
    InGameCameraManager::I()->orbitRig()->ViewX = std::abs(moved.x) > 1 ? std::copysign(speed, -moved.x) : 0;
}

void InGameCharacterControlManager::LockTargetMode(bool value)
{
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->orbitRig()->lockPlayerTarget = value;
}

/// Turns the camera behind the hero when the key for that is pressed.
void InGameCharacterControlManager::ReadCameraKey()
{
    const bool isDown = keyboard.GetButton("CameraReset");
    if (isDown && !std::exchange(wasResetDown_, isDown))
        ResetCamera();
    wasResetDown_ = isDown;
}

/// Turns the camera behind the hero. Only done while the hero stands still, because the picture would jump during a move.
void InGameCharacterControlManager::ResetCamera()
{
    const Ref<Player> hero = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    if (!hero || !InGameCameraManager::IsValid() || hero->currentState() != Enums::PossibleStates::Stand || hero->currentMove()
        || hero->currentSubState() == Enums::SubStates::Blocking || hero->currentSubState() == Enums::SubStates::Stunned)
        return;
    InGameCameraManager::I()->orbitRig()->cameraResetImmediate = true;
}

}
