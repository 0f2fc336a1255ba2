#include "chooserolev3.h"

#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "data/tables/texts.h"
#include "gameentry.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/stage/set.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "rolenames.h"
#include "sdk/vessikarsdk.h"
#include "sdk/zephykutil.h"

DESCRIBE(ChooseRoleV3, view, target, img_icon, objRoleInfo, rings, txtNames, txtInfos, txt_input, btnRand, btn_confirm,
    OnClickRole, OnClickBtnRandomName, OnClickBtnConfirm)

using motion::Animator;

constexpr double turnSeconds = 1.1;

void ChooseRoleV3::OnCreate()
{
    for (const int32_t id : MAIN_ROLE)
        if (const auto row = DBH().GetBaseData<Base_pet>(id))
            lsBasePet.push_back(row);
    names = DBH().SelectDB<Base_name>("base_name");
    filters = DBH().SelectDB<Base_name_filter>("base_name_filter");
}

void ChooseRoleV3::OnStart()
{
    eye = world.Find<stage::Eye>();
    for (const char* name : { "Keeper", "Singer" })
        personModels.push_back(world.Find(name)->Find<Animator>());
    const auto ui = world.Find<Ui>();
    ui->worldDown.Add(*this, &ChooseRoleV3::OnBeginDrag);
    ui->worldUp.Add(*this, &ChooseRoleV3::OnEndDrag);
    for (size_t i = 0; i < lsBasePet.size(); ++i) {
        img_icon.at(i)->src = "icon/head/" + lsBasePet[i]->urlPic;
        txtNames.at(i)->text = lsBasePet[i]->name;
        txtInfos.at(i)->text = lsBasePet[i]->info;
    }
    world.Get<audio::Mixer>().PlayList("PlaylistController", { "ChooseRole" });
    Turn(0, 0);
    OnClickBtnRandomName();
}

void ChooseRoleV3::OnDestroy() { world.Get<audio::Mixer>().StopBus("_st"); }

// ---- Choosing ----

void ChooseRoleV3::OnBeginDrag(const Touch&) { }

/// Only how far it went sideways counts.
void ChooseRoleV3::OnEndDrag(const Touch& touch)
{
    const float way = touch.start.x - touch.at.x;
    if (std::abs(way) >= dragXValueOnDrag)
        OnClickRole(way > 0 ? 1 : 0);
}

void ChooseRoleV3::OnClickRole(int32_t role)
{
    if (!isCameraAnimation && !entering && role != position && role < static_cast<int32_t>(lsBasePet.size()))
        Turn(role, turnSeconds);
}

void ChooseRoleV3::Turn(int32_t role, double seconds)
{
    isCameraAnimation = true;
    const glm::vec3 side(role == 0 ? 1 : -1, 1, 1), from = eye->transform->position, fromTarget = eye->target;
    world.tweens.Value(*object, 0, 1, static_cast<float>(seconds), [=, self = Ref<ChooseRoleV3>(*this)](float share) {
        self->eye->transform->position = glm::mix(from, self->view * side, share);
        self->eye->target = glm::mix(fromTarget, self->target * side, share);
    }).With(Ease::QuadInOut).Then(*this, &ChooseRoleV3::Arrived);
    Play(role, std::exchange(wasShown[role], true) ? "Idle2" : "Start_UI2", Animator::IfPlaying::GoOn);
    Play(1 - role, role == 0 && seconds == 0 ? "Idle_down" : "Idle", Animator::IfPlaying::GoOn);
    position = role;
}

void ChooseRoleV3::Arrived()
{
    isCameraAnimation = false;
    for (int32_t i = 0; i < static_cast<int32_t>(objRoleInfo.size()); ++i) {
        rings.at(i)->Shown(i == position);
        objRoleInfo[i]->Shown(i == position);
    }
    const Ref<Widget> panel = objRoleInfo.at(position);
    panel->alpha = 0;
    panel->shift.x = 40;
    world.tweens.To(*panel, &Widget::alpha, 1.f, 0.3);
    world.tweens.To(*panel, &Widget::shift, glm::vec2(0), 0.3);
}

void ChooseRoleV3::Play(int32_t role, std::string_view state, Animator::IfPlaying same)
{
    personModels.at(role)->Fade(state, 0.3f, 0, same);
}

// ---- The name ----

std::string ChooseRoleV3::GetRankName() const
{
    return rolenames::Draw(names, &Base_name::name1, world.random)
        + rolenames::Draw(names, position == 0 ? &Base_name::name2 : &Base_name::name3, world.random);
}

/// An empty word would forbid everything.
bool ChooseRoleV3::IsTextHasSensitiveKeyWord(std::string_view text) const
{
    return std::ranges::any_of(filters, [&](const auto& row) { return !row->fname.empty() && text.find(row->fname) != text.npos; });
}

void ChooseRoleV3::OnClickBtnRandomName()
{
    std::string name = GetRankName();
    for (int tries = 0; tries < 100 && IsTextHasSensitiveKeyWord(name); ++tries)
        name = GetRankName();
    txt_input->text = name;
}

// ---- Into the game ----

void ChooseRoleV3::OnClickBtnConfirm()
{
    world.Get<audio::Mixer>().Play("Click2");
    if (isCameraAnimation || entering || !rolenames::IsAllowed(txt_input->text))
        return;
    entering = true;
    btn_confirm->touch = btnRand->touch = Touchable::Off;
    btn_confirm->grey = true;
    Start(Enter());
}

/// The role is glad first.
Routine ChooseRoleV3::Enter()
{
    const Ref<Animator> model = personModels.at(position);
    Play(position, "Win", Animator::IfPlaying::Restart);
    co_await model->Over();
    co_await Seconds(0.1);
    SendToServerToGame();
}

void ChooseRoleV3::SendToServerToGame()
{
    json::object parameters = GameEntry::DeviceFacts();
    parameters["name"] = txt_input->text;
    parameters["roleId"] = MAIN_ROLE.at(position);
    parameters["clientVersion"] = ZephykUtil::GetVersionCode();
    Request("Main.test", std::move(parameters)).Send(*this, &ChooseRoleV3::Made, &ChooseRoleV3::Unlock);
}

/// Refused, or nobody answered: the player may choose another name.
void ChooseRoleV3::Unlock()
{
    entering = false;
    Play(position, "Idle", Animator::IfPlaying::GoOn);
    btn_confirm->touch = btnRand->touch = Touchable::On;
    btn_confirm->grey = false;
}

void ChooseRoleV3::Made()
{
    if (std::exchange(isMade, true))
        return;
    VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_CreateRole);
    GameEntry::EnterTown(GameEntry::Came::New);
}
