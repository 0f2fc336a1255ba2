#include "ui/framework/main/maincontroller.h"

#include "assets/loading/loadmanager.h"
#include "core/above/notices.h"
#include "core/above/teach.h"
#include "core/above/town.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/limitgiftport.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "game/uiviewname.h"
#include "platform/audio/mixer.h"
#include "ui/framework/loading/loaderui.h"
#include "ui/framework/loading/uisceneloader.h"
#include "ui/framework/views/uiviewloader.h"

// The handlers of the main screen's buttons, and its sounds.

std::function<void()> MainController::toMainMission;
std::string MainController::READY_OPEN_NAME; // the screen that opens as soon as the main screen has been created
Any MainController::READY_OPEN_DATA; // the data for this screen

namespace {

audio::Voice voice = 0;

}

void MainController::OnClickFloorBtn(const std::string& viewName)
{
    if (viewName == UIViewName::HERO_UPGRADE_MAIN_ROLE)
        Teach::StepNext("11"); // only lessons that the tutorial has left out wait for this event
    if (!OpenFunc::IsOpen(viewName))
        above::notices->Say(M::Language::DebugGet(9)); // "Not open yet."
    // the player's figure walks there first; a second press opens the screen at once
    else if (viewName == UIViewName::SELECTCOPY && !above::town->IsOnItsWay())
        above::town->WalkToStages(/*talk=*/ {}, [](const auto&) { OpenUI(UIViewName::SELECTCOPY); });
    else
        OpenUI(viewName);
    LoaderUI::SetLoaderUIShowHide(UIViewLoader::IsLoading()); // covers the town until the screen has been loaded
}

/// Continues the main mission. If the current guide explains a feature that isn't unlocked yet, tells the player so.
void MainController::OnClickMainMission()
{
    const double now = world.clock.RealNow();
    if (missionTime >= 0 && now - missionTime < 1) // ignores a second click within a second
        return;
    missionTime = now;
    WeakTip::onClickBtnNext(object, "MainToMission");
    Teach::StepNext("MissionGoTo");
    if (toMainMission)
        toMainMission();
    else
        OpenUI("Mission");
    if (const int32_t next = WeakTip::jumpOpenFunc(); next != -1 && !OpenFunc::IsOpen(next))
        above::notices->Say(M::Language::DebugGet(9)); // "Not open yet."
}

void MainController::OnClickChargeBtn()
{
    const auto user = DataPort::user->GetUser();
    // Players who haven't bought anything yet see the offer for the first purchase.
    OpenUI(user && user->totalCharge != 0 ? "Charge" : "ActivityFirstImpulse");
}

/// Opens or closes the panel with the buttons of activities.
void MainController::OnClickActivBtn()
{
    activBtnList->Shown(!activBtnList->object->Active());
    DataPort::redMessage->UpdateActivityPanel();
}

/// Shows the button for offers if there are any and the player may see them. Otherwise its place in the grid closes.
void MainController::LimitGiftValueChanged()
{
    obj_limitgift_btn->Shown(DataPort::limitGift->IsOpen() && OpenFunc::IsOpen(BtnFuncCellType::x限时礼包));
}

/// Opens the ranking of players by bought pearls or, if `isCharge` is false, by spent ones.
void MainController::OnClikShowRankCharge(bool isCharge)
{
    OpenUI("ActivityRankRecharge", { .parent = ContainerFrontTop(), .data = isCharge });
}

// The delay ensures that the reply that led here has been handled.
void MainController::GuildEvent(const std::string& viewName, Any data)
{
    const auto main = instance();
    if (!main)
        return;
    main->_viewname = viewName;
    main->_data = std::move(data);
    main->CancelLater("DelayGuildHandel");
    main->Later(0.1, "DelayGuildHandel");
}

void MainController::_CompositeHero_Temporary(Ptr<Base_pet> hero)
{
    OpenUI(UIViewName::CARDCOLLECTIONEFF, { .data = New<CardCollectionEffVo>(std::move(hero)) });
}

// ---- Returning to the town ----

namespace {

void PlayTownSound(Ref<UISceneLoader>) { MainController::PlayBGSound(); }

}

void MainController::loadMainScene(const std::string& viewName, Any data, InCityType type)
{
    READY_OPEN_NAME = viewName;
    READY_OPEN_DATA = std::move(data);
    inCityType = type;
    TeachStepManage::isFightOue |= type == InCityType::FIGHT;
    // The new main screen opens READY_OPEN_NAME by itself, so the loader doesn't get that name.
    UISceneLoader::CreateWithMain(DataPort::user->Town(), PlayTownSound);
}

void MainController::loadMainSceneF(const std::string& viewName, Any data, InCityType type)
{
    if (TeachStepManage::IsTeach()) // the tutorial determines which screen opens
        return loadMainScene("", {}, type);
    if (viewName != UIViewName::GULFTREASUREBACK)
        return loadMainScene(viewName, std::move(data), type);
    // The treasure hunt has a scene of its own.
    READY_OPEN_NAME.clear();
    READY_OPEN_DATA = std::move(data);
    inCityType = type;
    TeachStepManage::isFightOue |= type == InCityType::FIGHT;
    if (!UIViewManager::FindPanel(UIViewName::GULFTREASURE))
        UISceneLoader::CreateWithMain("scene_gulftreasure", PlayTownSound, UIViewName::GULFTREASURE);
}

// ---- Sounds ----

void MainController::PlayBGSound() { MessageBus::SendMessage(ConstUtility::MESSAGEPLAYSCENEBG, std::string(ConstUtility::BGSTYPETOWN)); }

bool MainController::AudioPlay(const std::string& pack, const std::string& clip)
{
    const Ptr<AudioClip> sound = LoadManager::GetBundleAsset<AudioClip>(pack, clip);
    if (!sound)
        return true;
    voice = TheWorld().Get<audio::Mixer>().Play(sound->src, { .bus = "UI", .ducking = 0.4f });
    return false;
}

void MainController::PlaySound(const std::string& pack, const std::string& clip)
{
    if (AudioPlay(pack, clip))
        LoadManager::LoadAssetBundle(pack, [pack, clip] { AudioPlay(pack, clip); }, /*runInBackground=*/true);
}

void MainController::StopSound()
{
    if (HasWorld())
        TheWorld().Get<audio::Mixer>().Stop(std::exchange(voice, 0));
}
