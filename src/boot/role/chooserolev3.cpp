#include "boot/role/chooserolev3.h"

#include "platform/audio/mixer.h"
#include "platform/stage/set.h"
#include "platform/ui/ui.h"
#include "platform/world.h"

DESCRIBE(ChooseRoleV3, view, target, txt_input, btnRand, OnClickRole, OnClickBtnRandomName, OnClickBtnConfirm)

constexpr double turnSeconds = 1.1;

void ChooseRoleV3::OnStart()
{
    RoleChoice::OnStart();
    eye = world.Find<stage::Eye>();
    world.Find<Ui>()->worldUp.Add(*this, &ChooseRoleV3::OnEndDrag);
    Turn(0, 0);
    OnClickBtnRandomName();
}

// ---- Choosing a role ----

/// Selects a role. A drag selects the one on that side; only its horizontal part counts. A tap selects the figure under the finger.
void ChooseRoleV3::OnEndDrag(const Touch& touch)
{
    const float way = touch.start.x - touch.at.x;
    if (std::abs(way) >= dragXValueOnDrag)
        return OnClickRole(way > 0 ? 1 : 0);
    const Ref<stage::Set> set = world.Find<stage::Set>();
    if (!set)
        return;
    // size of the area around a figure that can be touched: half of its width in points, its height in metres
    constexpr float halfWidth = 100, height = 2;
    for (int32_t role = 0; role < int32_t(personModels.size()); ++role) {
        const glm::vec3 place = personModels[size_t(role)]->transform->WorldPosition();
        const glm::vec3 feet = set->Seen().OnScreen(place), head = set->Seen().OnScreen(place + glm::vec3(0, height, 0));
        if (std::abs(feet.x - touch.at.x) < halfWidth && touch.at.y > head.y && touch.at.y < feet.y)
            return OnClickRole(role);
    }
}

/// Turns the camera to a role. If another role is selected during the turn, the camera turns to it afterwards.
void ChooseRoleV3::OnClickRole(int32_t role)
{
    if (entering || role >= static_cast<int32_t>(lsBasePet.size()))
        return;
    if (isCameraAnimation)
        wanted = role;
    else if (role != position)
        Turn(role, turnSeconds);
}

void ChooseRoleV3::Turn(int32_t role, double seconds)
{
    isCameraAnimation = true;
    const glm::vec3 side(role == 0 ? 1 : -1, 1, 1), from = eye->transform->position, fromTarget = eye->target;
    world.tweens
        .Value(*object, 0, 1, static_cast<float>(seconds),
            [=, self = Ref<ChooseRoleV3>(*this)](float share) {
                self->eye->transform->position = glm::mix(from, self->view * side, share);
                self->eye->target = glm::mix(fromTarget, self->target * side, share);
            })
        .With(Ease::QuadInOut)
        .Then(*this, &ChooseRoleV3::Arrived);
    position = wanted = role;
    if (role == 0)
        return Greet(seconds == 0 ? "Idle_down" : "Idle");
    const auto whenClose = [](Ref<ChooseRoleV3> self) -> Routine {
        co_await Seconds(0.65); // until then, the camera is still too far away from the second role
        self->Greet("Idle");
    };
    Start(whenClose(*this));
}

/// Plays the introduction of the role in front when it is shown for the first time. The other role rests.
void ChooseRoleV3::Greet(std::string_view rest)
{
    Play(position, std::exchange(wasShown[size_t(position)], true) ? "Idle2" : "Start_UI2");
    Play(1 - position, rest);
}

/// Called when the camera has reached a role.
void ChooseRoleV3::Arrived()
{
    isCameraAnimation = false;
    if (wanted != position) // another role was chosen while the camera moved
        return Turn(wanted, turnSeconds);
    if (personModels.at(position)->State() != "Start_UI2") // the introduction changes to that state by itself
        Play(position, "Idle_Select");
    StopAllRoleSounds();
    ShowRole(position);
}

// ---- Creating the role ----

void ChooseRoleV3::OnClickBtnRandomName() { txt_input->text = names->GetRankName(position == 0, world.random); }

void ChooseRoleV3::OnClickBtnConfirm()
{
    world.Get<audio::Mixer>().Play("Click2");
    if (isCameraAnimation || entering || !RoleNames::IsAllowed(txt_input->text))
        return;
    entering = true;
    LockConfirm(true);
    btnRand->touch = Touchable::Off;
    Start(Enter());
}

/// Plays the victory animation of the chosen role, and then creates it.
Routine ChooseRoleV3::Enter()
{
    co_await Win();
    CreateRole(txt_input->text);
}

/// Called when the server has refused the name: the player can choose another one.
void ChooseRoleV3::Refused()
{
    entering = false;
    Play(position, "Idle");
    LockConfirm(false);
    btnRand->touch = Touchable::On;
}
