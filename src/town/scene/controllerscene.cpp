#include "town/scene/controllerscene.h"

#include "core/application.h"
#include "core/constutility.h"
#include "core/gamevo.h"
#include "core/messagebus.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/options/gamesetting.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/func.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "presentation/sound/soundmanager.h"
#include "town/scene/controllernode.h"
#include "town/scene/localrolecreater.h"
#include "town/walk/walkserverapi.h"

DESCRIBE(ControllerScene, curScene, audioClip)

using Quorl2::Walk::LocalRoleCreater;
using Quorl2::Walk::Net::WalkServerAPI;

namespace {

constexpr int32_t chestRoom = 101; // the room number of the scene where players hunt for chests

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

/// Makes this scene the present one: leaves the room of the last town, and tells the server in which town the player is now.
void ControllerScene::OnCreate()
{
    running = *this;
    world.Get<Application>().closing.Add(*this, &ControllerScene::OnLeaving);
    Func::SceneBG().Add(*this, &ControllerScene::OnBackground);
    MessageBus::AddListener(ConstUtility::MESSAGEPLAYSCENEBG, *this, &ControllerScene::PlayBG);
    curSceneType = curScene;
    Quorl2::Walk::ControllerNode::CloseAll();
    WalkServerAPI::LeaveRoom(/*del=*/true);
    WalkServerAPI::roomId = IsTown() ? Number() : chestRoom;
    if (IsTown()) // The scene of the chest hunt has no exit to the stages.
        LocalRoleCreater::npcCopy = std::to_string(Number()) + "00";
    const Ptr<User> user = DataPort::user ? DataPort::user->data : nullptr;
    // `user->town` is the town that was last sent to the server, even if its answer hasn't arrived.
    if (IsTown() && user && GameVO::status == GameVO::GameStatus::InGame && std::exchange(user->town, Number()) != Number())
        SocketController::api("Main.GotoTown", { { "town", std::to_string(Number()) } });
}

void ControllerScene::OnDestroy()
{
    M::Settings::GameSetting::SceneFog(true); // A screen that hid this scene has switched the fog off. The next scene has its own fog.
    if (running.Get() != this)
        return;
    OnLeaving();
    WalkServerAPI::LeaveRoom(/*del=*/true);
}

/// Called when the scene is destroyed, and when the player closes the game in it. Saves where the character stands, unless the scene is
/// that of the chest hunt.
void ControllerScene::OnLeaving()
{
    if (WalkServerAPI::roomId != chestRoom)
        SaveRolePos();
}

/// Plays the town's music when a message asks for it, for example after a screen with its own music.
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
