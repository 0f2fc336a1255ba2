#include "ui/framework/main/maincontroller.h"

#include "assets/loading/loadmanager.h"
#include "assets/packs/assetbundlemanager.h"
#include "assets/packs/assetbundletrack.h"
#include "core/above/plots.h"
#include "core/above/weaktip.h"
#include "core/gamevo.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/gems-items/port.h"
#include "data/missions/rows.h"
#include "data/mounts/port.h"
#include "data/player/port.h"
#include "data/tutorials/teachstepmanage.h"
#include "game/arrival.h"
#include "net/replykeys.h"
#include "net/socketserver.h"
#include "platform/guid.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/whenclosed.h"

#include <fmt/format.h>

// What happens when the player arrives in town.

namespace {

const bool registered = OnReplyKey("showRBt", [](const json::value& isShown, auto&) {
    MainController::IsShowRankCharge = values::Bool(isShown);
}) && OnReplyKey("showCBt", [](const json::value& isShown, auto&) { MainController::IsShowRankUseSpar = values::Bool(isShown); });

/// Loads the pack with the voices of the town's people. It is released with the main screen.
const bool voices = MainController::OnArrival("NpcVoices", [] {
    const std::string town = DataPort::user->Town(), pack = "town/audio/npcscene" + town.substr(town.find('_') + 1), group = NewGuid();
    if (!AssetBundleManager::HashAssetBundle(pack, /*remapVariantName=*/true))
        return; // this town has no voices
    AppLoad::LoadAsset(pack, group, [group, main = MainController::instance()->object] {
        AssetBundleTrack::GetOrAddBundleTrack(main, group, /*autoUnloadIfNull=*/true);
    });
});

const bool offers = MainController::OnArrival("FirstPurchase", [] {
    if (above::plots->IsAwaited() || !IsOfferDue())
        return;
    DataPort::isFirstLoginImpulse = false;
    MainController::instance()->AddPopViewNameHandle("ActivityFirstImpulse", /*isAdd=*/true);
});

/// Returns whether a piece of the town's story is about to begin, and blocks everything else until it is over.
bool WaitsForPlot()
{
    const std::string name = fmt::format("plot/{0}/Plot_{0}", DataPort::user->Town());
    const auto row = DataPort::user->GetBasePlot(name);
    const bool isOff = TheWorld().Get<Popups>().areOff;
    return !isOff && row && !DataPort::user->IsExistPlotId(std::to_string(row->id)) && above::plots->Await(name);
}

/// Opens a screen once the player has closed all others, and continues the queue when it closes.
Routine OpenWhenFree(std::string view)
{
    co_await Until([] { return IsTownOnTop(TheWorld()); });
    const auto goOn = [] {
        if (const auto main = MainController::instance())
            main->PopViewNameHandle();
    };
    MainController::Reopen(view, {}) ? WhenClosed(view, goOn) : goOn(); // if the screen is refused, the next one follows
}

}

bool MainController::OnArrival(std::string_view step, std::function<void()> work) { return ::OnArrival(step, std::move(work)); }

void MainController::OnStart()
{
    objBtnRankCharge->Shown(IsShowRankCharge);
    objBtnRankUse->Shown(IsShowRankUseSpar);
    if (GameVO::status == GameVO::GameStatus::InGame)
        Start(Arrive());
    else // without a login, as in tests, there is no server to ask
        world.Get<Popups>().hasArrived = true;
}

/// Runs the steps of the first arrival after a login, but not during a story or the tutorial, as they may open windows.
void MainController::FirstLogin()
{
    if (!WaitsForPlot() && !TeachStepManage::IsTeach())
        RunArrival(ArrivalPart::FirstLogin);
}

/// Runs when the player arrives in town.
Routine MainController::Arrive()
{
    if (!SocketServer::connected())
        co_await Until(&SocketServer::connected); // the client is reconnecting
    RunArrival(ArrivalPart::Services);
    co_await NextFrame();
    if (!DataPort::isFirstLogin) // false until the first arrival after the login is over
        FirstLogin();
    if (!READY_OPEN_NAME.empty())
        Reopen(std::exchange(READY_OPEN_NAME, ""), { .data = std::exchange(READY_OPEN_DATA, {}) });
    RunArrival(ArrivalPart::Always);
    world.Get<Popups>().hasArrived = true;
    Later(0.3, "delayWeaktip"); // by then, the buttons at which a guide may point are in their places
    Later(0.5, "PopViewNameHandle"); // the player sees the town before a screen covers it
}

void MainController::delayWeaktip()
{
    if (!world.Get<Popups>().areOff)
        WeakTip::onClickBtnNext(object, "Main");
}

bool MainController::AddPopViewNameHandle(const std::string& viewName, bool isAdd)
{
    const bool isWaiting = std::ranges::find(PopViewName, viewName) != PopViewName.end();
    if (!isAdd)
        return isWaiting;
    if (!isWaiting)
        PopViewName.push_back(viewName);
    return !isWaiting;
}

void MainController::PopViewNameHandle()
{
    if (world.Get<Popups>().areOff)
        PopViewName.clear();
    std::erase_if(PopViewName, [](const std::string& name) { return !templates.Has(name); }); // screens without a template can't be opened
    if (!PopViewName.empty()) {
        Start(OpenWhenFree(PopViewName.front()));
        PopViewName.erase(PopViewName.begin());
    }
    DataPort::isFirstLogin = true; // from now on, new things are offered to the player
    DataPort::equip->_FightEndCheck();
    DataPort::equip->_FightEndChipCheck();
    DataPort::ride->_FightEndChipCheck();
    DataPort::item->_FightEndCheck();
}
