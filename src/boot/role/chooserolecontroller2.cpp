#include "boot/role/chooserolecontroller2.h"

#include "boot/role/resetnamecover.h"
#include "data/heroes/rows.h"
#include "data/texts/number2string.h"
#include "platform/audio/mixer.h"
#include "platform/ui/ui.h"
#include "platform/world.h"

DESCRIBE(ChooseRoleController2, OnClickChagePage, OnClickBtnConfirm, SendToServer, SendToServer2)

namespace {

constexpr float spacing = (ChooseRoleController2::POSITION_1 - ChooseRoleController2::POSITION_0) / 4;
constexpr float step_stage = 3; // how many degrees the stage turns for each degree of the finger's movement
constexpr float quickTurn = 120; // limit for a quick turn, in degrees per second

float AngleOf(int32_t role) { return role == 0 ? ChooseRoleController2::POSITION_0 : ChooseRoleController2::POSITION_1; }

}

void ChooseRoleController2::OnStart()
{
    RoleChoice::OnStart();
    trans_stage = world.Find("Stage");
    const auto ui = world.Find<Ui>();
    ui->worldDrag.Add(*this, &ChooseRoleController2::OnDrag);
    ui->worldUp.Add(*this, &ChooseRoleController2::OnEndDrag);
    object->FindAll<ResetNameCover>(Look::Everywhere).front()->init();
    SetAngle(POSITION_0);
    Play(0, "Start_UI2", IfPlaying::Restart);
    Play(1, "Idle_down", IfPlaying::Restart);
    heroStatus[0] = Status::LooksUp;
    ShowRole(0);
}

void ChooseRoleController2::OnFrame()
{
    if (sweepTime >= 0)
        sweepTime += world.clock.Delta();
}

// ---- Turning the stage ----

/// Turns the stage and the figures, which aren't its children.
void ChooseRoleController2::SetAngle(float angle)
{
    angle_ = std::clamp(angle, POSITION_0, POSITION_1);
    trans_stage->transform->rotation = glm::angleAxis(glm::radians(-angle_), glm::vec3(0, 1, 0));
    for (const auto& model : personModels)
        model->transform->rotation = trans_stage->transform->rotation;
}

/// Turns the stage with the finger, as if it touched the front of the stage.
void ChooseRoleController2::OnDrag(const Touch& touch)
{
    if (IsTurning() || entering)
        return;
    if (sweepTime < 0) {
        sweepTime = 0;
        begun_ = angle_;
    }
    const float middle = world.Find<Ui>()->Place().w / 2;
    const auto finger = [&](float x) { return glm::degrees(std::atan((x - middle) / middle)); };
    const float turn = finger(touch.at.x - touch.moved.x) - finger(touch.at.x);
    direction = turn > 0 ? 1 : -1;
    SetAngle(angle_ + step_stage * turn);
    ShowBands();
}

void ChooseRoleController2::ShowBands()
{
    for (int32_t role = 0; role < 2; ++role) {
        const float away = std::abs(angle_ - AngleOf(role));
        const Status status = away < spacing ? Status::LooksUp : away > 3 * spacing ? Status::Rests : heroStatus[role];
        if (std::exchange(heroStatus[role], status) == status)
            continue;
        Play(role, status == Status::LooksUp ? "Idle_UP" : "Idle_down");
        if (status == Status::Rests)
            HideRole(role);
    }
}

/// Turns the stage to a role: after a quick movement to the next one in that direction, otherwise to the nearest one.
void ChooseRoleController2::OnEndDrag()
{
    const double time = std::exchange(sweepTime, -1);
    if (time < 0)
        return;
    const bool isQuick = std::abs(angle_ - begun_) > quickTurn * time;
    const int32_t role = isQuick ? direction > 0 : angle_ > (POSITION_0 + POSITION_1) / 2;
    if (angle_ == AngleOf(role))
        return RollTo(role, 0.1, /*needSound=*/false);
    world.Get<audio::Mixer>().Play("ScrollCity");
    RollTo(role, 1, /*needSound=*/true);
}

void ChooseRoleController2::OnClickChagePage(int32_t role)
{
    if (IsTurning() || entering || role == position)
        return;
    HideRole(position);
    Ring(role);
    world.Get<audio::Mixer>().Play("ScrollCity");
    RollTo(role, 1, /*needSound=*/true);
}

/// Turns the stage to a role.
void ChooseRoleController2::RollTo(int32_t role, double time, bool needSound)
{
    rotTarY = AngleOf(role);
    world.tweens
        .Value(*object, angle_, rotTarY, time,
            [self = Ref<ChooseRoleController2>(*this)](float angle) {
                self->SetAngle(angle);
                self->ShowBands();
            })
        .With(Ease::ExpoOut)
        .Then(*this, [self = Ref<ChooseRoleController2>(*this), role, needSound] { self->Start(self->Arrived(role, needSound)); });
}

/// Introduces a role when the stage has turned to it.
Routine ChooseRoleController2::Arrived(int32_t role, bool needSound)
{
    rotTarY = -1;
    direction = 0;
    position = role;
    ShowRole(role);
    if (needSound) {
        StopAllRoleSounds();
        world.Get<audio::Mixer>().Play(
            fmt::format("{}select", lsBasePet.at(role)->id), { .bus = fmt::format("_st{}", role), .ducking = 0.4f });
    }
    if (personModels.at(role)->State() == "Idle_UP")
        co_await personModels.at(role)->Over();
    if (position == role && !entering)
        Play(role, "Idle_Select");
}

// ---- Creating the role ----

void ChooseRoleController2::OnClickBtnConfirm()
{
    world.Get<audio::Mixer>().Play("Click2");
    if (IsTurning() || entering)
        return;
    entering = true;
    LockConfirm(true);
    Start(Enter());
}

/// Plays the victory animation of the chosen role, and then asks for its name.
Routine ChooseRoleController2::Enter()
{
    world.Get<audio::Mixer>().Play(fmt::format("{}win", lsBasePet.at(position)->id), { .ducking = 0.4f });
    co_await Win();
    SendToServerToGame();
}

/// Opens the dialog for the name. It stays open until the server accepts a name, or the player goes back.
void ChooseRoleController2::SendToServerToGame()
{
    ResetNameCover::Open([self = Ref<ChooseRoleController2>(*this)](const std::string& name) { self->CreateRole(name); },
        [self = Ref<ChooseRoleController2>(*this)] { self->Unlock(); });
}

void ChooseRoleController2::SendToServer()
{
    entering = true;
    LockConfirm(true);
    CreateRole(Number2String::CAREER_NAME().at(position));
}

void ChooseRoleController2::SendToServer2()
{
    SendToServer();
    Start(WaitForServer());
}

/// Unlocks the screen after a while. If the role was created, the scene is already closed, and this routine was stopped.
Routine ChooseRoleController2::WaitForServer()
{
    co_await Seconds(8);
    Unlock();
}

/// Called when the server has refused the name. The player can try another one in the dialog.
void ChooseRoleController2::Refused()
{
    if (!ResetNameCover::instance()->Shown())
        Unlock();
}

/// Lets the player choose again.
void ChooseRoleController2::Unlock()
{
    entering = false;
    Play(position, "Idle");
    LockConfirm(false);
}
