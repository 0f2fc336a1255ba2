#include "boot/role/rolechoice.h"

#include "boot/cover/gameentry.h"
#include "core/device/zephykutil.h"
#include "data/base/baseidset.h"
#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "presentation/sound/soundmanager.h"
#include "sdk/vessikarsdk.h"

DESCRIBE(RoleChoice, img_icon, objRoleInfo, rings, txtNames, txtInfos, btn_confirm)

void RoleChoice::OnCreate()
{
    for (const int32_t id : BaseIDSet::MAIN_ROLE)
        if (const auto row = DBH().GetBaseData<Base_pet>(id))
            lsBasePet.push_back(row);
    names.emplace();
}

void RoleChoice::OnStart()
{
    for (const char* name : { "Keeper", "Singer" })
        personModels.push_back(world.Find(name)->Find<motion::Animator>());
    for (size_t i = 0; i < lsBasePet.size(); ++i) {
        img_icon.at(i)->src = "icon/head/" + lsBasePet[i]->urlPic;
        txtNames.at(i)->text = lsBasePet[i]->name;
        txtInfos.at(i)->text = lsBasePet[i]->info;
    }
    for (const auto& panel : objRoleInfo)
        panel->Shown(false);
    M::Common::SoundManager::I()->PlayKeyList({ "ChooseRole" });
}

void RoleChoice::StopAllRoleSounds()
{
    for (const char* bus : { "_st0", "_st1" })
        world.Get<audio::Mixer>().StopBus(bus);
}

void RoleChoice::Play(int32_t role, std::string_view state, IfPlaying same) { personModels.at(role)->Fade(state, 0.3f, 0, same); }

void RoleChoice::Ring(int32_t role)
{
    for (int32_t i = 0; i < static_cast<int32_t>(rings.size()); ++i)
        rings[size_t(i)]->Shown(i == role);
}

void RoleChoice::ShowRole(int32_t role)
{
    Ring(role);
    for (int32_t i = 0; i < static_cast<int32_t>(objRoleInfo.size()); ++i)
        objRoleInfo[i]->Shown(i == role);
    const Ref<Widget> panel = objRoleInfo.at(role);
    panel->alpha = 0;
    panel->shift.x = 40;
    world.tweens.To(*panel, &Widget::alpha, 1.f, 0.3);
    world.tweens.To(*panel, &Widget::shift, glm::vec2(0), 0.3);
}

void RoleChoice::HideRole(int32_t role) { world.tweens.To(*objRoleInfo.at(role), &Widget::alpha, 0.f, 0.2); }

void RoleChoice::LockConfirm(bool isLocked)
{
    btn_confirm->touch = isLocked ? Touchable::Off : Touchable::On;
    btn_confirm->grey = isLocked;
}

Routine RoleChoice::Win()
{
    StopAllRoleSounds();
    Play(position, "Win", IfPlaying::Restart);
    co_await personModels.at(position)->Over();
    co_await Seconds(0.1); // the figure keeps its last pose for a moment
}

/// Creates the chosen role. "Main.test" is the login, which also creates roles.
void RoleChoice::CreateRole(const std::string& name)
{
    json::object parameters = GameEntry::DeviceFacts();
    parameters["name"] = name;
    parameters["roleId"] = lsBasePet.at(position)->id;
    parameters["clientVersion"] = ZephykUtil::GetVersionCode();
    Request("Main.test", std::move(parameters)).Send(*this, &RoleChoice::Made, &RoleChoice::Refused);
}

/// Called when the server has created the role.
void RoleChoice::Made()
{
    if (std::exchange(isMade, true))
        return;
    VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_CreateRole);
    GameEntry::EnterTown(GameEntry::Came::New);
}
