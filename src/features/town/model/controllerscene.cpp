#include "features/town/model/controllerscene.h"

#include "core/constutility.h"
#include "core/game/func.h"
#include "core/game/gamesetting.h"
#include "core/gamevo.h"
#include "core/messagebus.h"
#include "core/theworld.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "features/town/model/controllernode.h"
#include "features/town/model/localrolecreater.h"
#include "features/town/model/walkserverapi.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "presentation/sound/soundmanager.h"

DESCRIBE(ControllerScene, curScene, audioClip)

using Quorl2::Walk::LocalRoleCreater;
using Quorl2::Walk::Net::WalkServerAPI;

namespace {

constexpr int32_t chestRoom = 101; // of the scene where chests are hunted

Ref<ControllerScene> running;
const bool registered = OnFreshStart([] {
    running = nullptr;
    ControllerScene::curSceneType = "scene_1";
});

}

Ref<ControllerScene> ControllerScene::instance() { return running; }

int32_t ControllerScene::Number()
{
    const char digit = curSceneType.empty() ? '1' : curSceneType.back();
    return digit >= '1' && digit <= '9' ? digit - '0' : 1;
}

void ControllerScene::OnCreate()
{
    running = *this;
    Func::SceneBG().Add(*this, &ControllerScene::OnBackground);
    MessageBus::AddListener(ConstUtility::MESSAGEPLAYSCENEBG, *this, &ControllerScene::PlayBG);
    curSceneType = curScene;
    Quorl2::Walk::ControllerNode::CloseAll();
    WalkServerAPI::LeaveRoom(true);
    WalkServerAPI::roomId = IsTown() ? Number() : chestRoom;
    if (IsTown()) // the gulf has none of the towns' stages
        LocalRoleCreater::npcCopy = std::to_string(Number()) + "00";
    const Ptr<User> user = DataPort::user ? DataPort::user->data : nullptr;
    // The next town is compared with the last one that the server was asked for, not with its last answer.
    if (IsTown() && user && GameVO::status == GameVO::GameStatus::InGame && std::exchange(user->town, Number()) != Number())
        SocketController::api("Main.GotoTown", { { "town", std::to_string(Number()) } });
}

void ControllerScene::OnDestroy()
{
    M::Settings::GameSetting::SceneFog(true); // a page that hid this scene has switched it off, and the next scene has its own
    if (running.Get() != this)
        return;
    if (WalkServerAPI::roomId != chestRoom)
        SaveRolePos(); // the player may be ending the program
    WalkServerAPI::LeaveRoom(true);
}

/// Somebody asks for the town's music, such as a screen that had its own.
void ControllerScene::PlayBG(const Message& message)
{
    const auto* kind = message.data.Value<std::string>();
    if (kind && *kind == ConstUtility::BGSTYPETOWN)
        PlaySceneSound();
}

void ControllerScene::PlaySceneSound() const { M::Common::SoundManager::I()->PlayKeyList(audioClip); }

void ControllerScene::setShowHideScene(bool isShow, bool isSetRolePos)
{
    if (isShow == object->Active())
        return;
    using M::Settings::GameSetting;
    if (GameSetting::IsFog())
        GameSetting::SceneFog(isShow);
    if (!isShow) {
        lastIsSetRolePos_ = lastIsSetRolePos_ || isSetRolePos;
        LocalRoleCreater::stopUserRole();
        if (isSetRolePos)
            SaveRolePos();
    }
    object->Active(isShow);
    isShow ? WalkServerAPI::ShowRemotes() : WalkServerAPI::HideRemotes();
    if (!isShow)
        return;
    if (std::exchange(lastIsSetRolePos_, false) && LocalRoleCreater::singleton())
        LocalRoleCreater::singleton()->setRolePos();
    LocalRoleCreater::initNode();
}

void ControllerScene::SaveRolePos() const
{
    if (const Ref<Transform> role = LocalRoleCreater::role)
        WalkServerAPI::SaveMoveData(LocalRoleCreater::PlaceText({ role->WorldPosition(), role->rotation }, curScene));
}
