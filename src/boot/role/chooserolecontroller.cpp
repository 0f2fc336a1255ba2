#include "boot/role/chooserolecontroller.h"

#include "boot/cover/gameentry.h"
#include "boot/role/rolenames.h"
#include "core/device/zephykutil.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/texts/number2string.h"
#include "data/texts/rows.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/regex/regex.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "presentation/sound/soundmanager.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/heroes/heroradar.h"

DESCRIBE(ChooseRoleController, objButtons, img_choosePos, heroProp, canvasGroupAll, objInfo, txtCareer, txtInfo, inputName,
    OnClickChangeRole, OnClickBtnChoose, OnClickBtnRandomName, changeTxt)

namespace {

struct Career {
    size_t name; // the index of the career's name in Number2String::CAREER
    const char* voice;
};
constexpr std::array<Career, 3> careers { { { 1, "剑士选人" }, { 3, "法师选人" }, { 2, "弓箭手选人" } } };

}

void ChooseRoleController::OnStart()
{
    spinner = world.Find("Spinner");
    for (const int32_t id : BaseIDSet::MAIN_ROLE)
        if (const auto row = DBH().GetBaseData<Base_pet>(id)) {
            models.push_back(spinner->transform->Child(lsBasePet.size())->Find<motion::Animator>());
            lsBasePet.push_back(row);
        }
    carousel = Carousel(static_cast<int>(lsBasePet.size()));
    const auto ui = world.Find<Ui>();
    ui->worldDrag.Add(*this, &ChooseRoleController::OnDrag);
    ui->worldUp.Add(*this, &ChooseRoleController::OnEndDrag);
    M::Common::SoundManager::I()->PlayKeyList({ "ChooseRole" });
    Turn();
    UpdateUI();
    Start(Appear());
}

/// Shows the screen with a fade, and introduces the first role.
Routine ChooseRoleController::Appear()
{
    world.Get<audio::Mixer>().Play("ScrollCity");
    canvasGroupAll->alpha = 0;
    co_await Seconds(1); // first, the player sees only the figures
    co_await world.tweens.To(*canvasGroupAll, &Widget::alpha, 1.f, 0.25);
    PlayRoleSound();
    models.at(position())->Fade("Win2", 0.3f, 0, motion::Animator::IfPlaying::GoOn);
    world.Get<audio::Mixer>().Play("TopFigureShow");
}

// ---- Turning the plate ----

/// Turns the plate and the figures, which aren't its children.
void ChooseRoleController::Turn()
{
    const glm::quat rotation = glm::angleAxis(glm::radians(carousel.Angle()), glm::vec3(0, 1, 0));
    spinner->transform->rotation = rotation;
    for (const auto& model : models)
        model->transform->rotation = rotation;
}

/// Turns the plate with the finger, as if it touched the front of the plate.
void ChooseRoleController::OnDrag(const Touch& touch)
{
    if (entering || isChoose || !carousel.IsResting())
        return;
    if (!isDragging && glm::distance(touch.at, touch.start) < Ui::DragFrom)
        return; // the finger has hardly moved, so this may only be a tap
    if (!std::exchange(isDragging, true)) {
        OnAnimationHideUI();
        world.Get<audio::Mixer>().Play("ScrollCity");
    }
    const float middle = world.Find<Ui>()->Place().w / 2;
    const auto angle = [&](float x) { return glm::degrees(std::atan((x - middle) / middle)); };
    carousel.Turn(angle(touch.at.x) - angle(touch.at.x - touch.moved.x));
    Turn();
}

void ChooseRoleController::OnEndDrag()
{
    if (std::exchange(isDragging, false))
        carousel.Release();
}

void ChooseRoleController::OnClickChangeRole(int32_t step)
{
    const int32_t wanted = position() + step;
    if (entering || isChoose || wanted < 0 || wanted >= carousel.Stops())
        return;
    isDragging = false;
    carousel.GoTo(wanted);
    OnAnimationHideUI();
    world.Get<audio::Mixer>().Play("ScrollCity");
}

void ChooseRoleController::BeginWith(int32_t role)
{
    carousel.Put(role);
    Turn();
    UpdateUI();
}

/// Turns the plate to its next stop, and introduces the role that stands there.
void ChooseRoleController::OnFrame()
{
    if (carousel.IsResting())
        return;
    const bool hasArrived = carousel.Advance(world.clock.Delta());
    Turn();
    if (!hasArrived)
        return;
    UpdateUI();
    PlayRoleSound();
    models.at(position())->Fade("Win2", 0.3f);
    OnAnimationShowUI();
}

// ---- Description of the role ----

void ChooseRoleController::UpdateUI()
{
    const Ptr<Base_pet>& role = lsBasePet.at(position());
    txtInfo->text = role->info;
    txtCareer->text = Number2String::CAREER().at(careers.at(position()).name);
    inputName->hint = Number2String::CAREER_NAME().at(position());
    heroProp->Data(New<HeroRadarVo>(HeroRadarVo { role }));
    objButtons.at(0)->Shown(position() > 0);
    objButtons.at(1)->Shown(position() + 1 < carousel.Stops());
    for (size_t i = 0; i < img_choosePos.size(); ++i)
        img_choosePos[i]->alpha = static_cast<int32_t>(i) == position() ? 1 : 0.3f;
    SetButtonStatus();
}

void ChooseRoleController::PlayRoleSound()
{
    StopAllRoleSounds();
    world.Get<audio::Mixer>().Play(careers.at(position()).voice);
}

void ChooseRoleController::StopAllRoleSounds()
{
    for (const Career& career : careers)
        world.Get<audio::Mixer>().StopSound(career.voice);
}

void ChooseRoleController::OnAnimationShowUI()
{
    world.Get<audio::Mixer>().Play("TopFigureShow");
    world.tweens.To(*objInfo, &Widget::alpha, 1.f, 0.3);
}

void ChooseRoleController::OnAnimationHideUI() { world.tweens.To(*objInfo, &Widget::alpha, 0.f, 0.2); }

// ---- The name ----

/// Chooses a random name from the table, except for its last row.
void ChooseRoleController::OnClickBtnRandomName()
{
    auto rows = DBH().SelectDB<Base_name>("base_name", "", "id");
    if (rows.size() > 1)
        rows.pop_back();
    inputName->text.clear();
    for (const auto column : { &Base_name::name1, &Base_name::name2, &Base_name::name3 })
        inputName->text += RoleNames::Draw(rows, column, world.random);
}

/// Removes all characters from the name except Latin letters, digits and Chinese characters.
void ChooseRoleController::changeTxt()
{
    static const regex::Pattern others("[^a-zA-Z0-9\\x{4E00}-\\x{9FA5}]");
    inputName->text = others.Replace(inputName->text, "");
}

// ---- Choosing ----

void ChooseRoleController::OnClickBtnChoose()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    // a second press within the same second is ignored
    if (std::exchange(currTime, now) == now || entering || isChoose || !carousel.IsResting())
        return;
    isChoose = true;
    SendToServer();
}

/// Creates the chosen role, with the default name if the player has typed none. "Main.test" is the login, which also creates roles.
void ChooseRoleController::SendToServer()
{
    const std::string name = inputName->text.empty() ? std::string(inputName->hint) : inputName->text;
    if (!RoleNames::IsAllowed(name))
        return Unlock();
    json::object parameters = GameEntry::DeviceFacts();
    parameters["name"] = name;
    parameters["clientVersion"] = ZephykUtil::GetVersionCode();
    parameters["roleId"] = lsBasePet.at(position())->id;
    Request("Main.test", std::move(parameters)).Send(*this, &ChooseRoleController::Made, &ChooseRoleController::Unlock);
}

/// Called when the server has created the role.
void ChooseRoleController::Made()
{
    VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_CreateRole);
    DataPort::user->CreateTextUID();
    Celebrate([] { GameEntry::EnterTown(GameEntry::Came::New); });
}

void ChooseRoleController::Celebrate(std::function<void()> then)
{
    entering = true;
    StopAllRoleSounds();
    world.Get<audio::Mixer>().Play(lsBasePet.at(position())->sex == 2 /* a woman */ ? "HeroWinHigh" : "HeroWinLow");
    Start(WaitForWin(std::move(then)));
}

Routine ChooseRoleController::WaitForWin(std::function<void()> then)
{
    const Ref<motion::Animator> model = models.at(position());
    model->Fade("Win", 0.3f);
    co_await model->Over();
    then();
}
