#include "maincontroller.h"

#include "assets/loadmanager.h"
#include "boot/uisceneloader.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "data/tables/language.h"
#include "features/tutorials/teachstepmanage.h"
#include "openfunc.h"
#include "platform/audio/mixer.h"
#include "ui/common/tipport.h"

// What the main screen's buttons do, and its sounds.

std::function<void()> MainController::toMainMission;

namespace {

audio::Voice voice = 0;

void Speak(const std::string& clip) { voice = TheWorld().Get<audio::Mixer>().Play(clip, { .bus = "UI" }); }

}

void MainController::OnClickFloorBtn(const std::string& viewName)
{
    if (OpenFunc::IsOpen(viewName))
        OpenUI(viewName);
    else
        TipPort::ViewSys(M::Language::DebugGet(9));
}

void MainController::OnClickMainMission()
{
    const double now = world.clock.RealNow();
    if (missionTime >= 0 && now - missionTime < 1)
        return;
    missionTime = now;
    if (toMainMission)
        toMainMission();
    else
        OpenUI("Mission");
}

void MainController::OnClickChargeBtn()
{
    const auto user = DataPort::user->GetUser();
    OpenUI(user && user->totalCharge != 0 ? "Charge" : "ActivityFirstImpulse");
}

void MainController::OnClickActivBtn() { activBtnList->Shown(!activBtnList->object->Active()); }

void MainController::OnClikShowRankCharge(bool isCharge)
{
    OpenUI("ActivityRankRecharge", { .parent = ContainerFrontTop(), .data = isCharge });
}

// ---- Back to town ----

void MainController::loadMainSceneF(const std::string& viewName, Any data, InCityType type)
{
    const bool isGuided = TeachStepManage::IsTeach(); // the tutorial says what opens
    READY_OPEN_NAME = isGuided ? "" : viewName;
    READY_OPEN_DATA = isGuided ? Any() : std::move(data);
    inCityType = type;
    const auto user = DataPort::user->GetUser();
    const std::string town = fmt::format("scene_{}", user ? std::max(1, user->town) : 1);
    // The new main screen opens what waits; the loader needn't do it a second time.
    UISceneLoader::Create({ { town, true, 40 }, { "Scene_Main", true, 40 } }, [](Ref<UISceneLoader>) { PlayBGSound(); });
}

// ---- Sounds ----

void MainController::PlayBGSound() { MessageBus::SendMessage(ConstUtility::MESSAGEPLAYSCENEBG, std::string("BGSType_Town")); }

void MainController::PlayBG(const Message& message)
{
    const auto* kind = message.data.Value<std::string>();
    if (kind && *kind == "BGSType_Town")
        world.Get<audio::Mixer>().PlayList("PlaylistController", { "TownDay", "TownEvening" });
}

void MainController::PlaySound(const std::string& pack, const std::string& clip)
{
    if (LoadManager::GetBundleAsset<AudioClip>(pack, clip))
        return Speak(clip);
    LoadManager::LoadAssetBundle(pack, [pack, clip] {
        if (LoadManager::GetBundleAsset<AudioClip>(pack, clip))
            Speak(clip);
    }, true);
}

void MainController::StopSound()
{
    if (HasWorld())
        TheWorld().Get<audio::Mixer>().Stop(std::exchange(voice, 0));
}
