#include "features/activities/screens/chests/gulftreasure.h"

#include "core/prefs.h"
#include "data/activities/chestport.h"
#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/heroes/formationvo.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/player/settings.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/replykeys.h"
#include "net/replyloader.h"
#include "net/request.h"
#include "platform/stage/set.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "town/scene/controllerscene.h"
#include "town/walk/walkserverapi.h"
#include "ui/common/getway/tipgoto.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/mainbarshowhide.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(GulfTreasure, bars, timeText, txtBuyChestTime, vipText, openChestNumText, txtTipNeedSpar, ShowHidePlayerObj, effChest, chestTime,
    TipBuyChest, roleTopProgress, uisliderController, refreshShowtime, HideChestAllEff, OnClickRank, OnClickShowHide, OnClickFormation,
    OnClickBack, OnClickRules, OnClickChat, OnClickBigChest, OnClickBuy, OnClickCloseBuy)

using M::Language;
using Quorl2::Walk::Net::WalkServerAPI;

namespace {

Ref<GulfTreasure> running;

/// Returns a notice such as "Wren found a treasure chest in the bay!"
std::string News(const std::string& name) { return fmt::format("<color=#FFF36EFF>{}</color>{}", Escaped(name), Language::Get(28006)); }

/// The screen belongs to the scene of the hunt. If the player is elsewhere, that scene is loaded instead, and opens the screen itself.
const bool ruled = MainController::OnOpening(UIViewName::GULFTREASURE, [](std::string&, OpenOptions&) {
    const auto scene = ControllerScene::instance();
    if (scene && scene->curScene == "scene_gulftreasure")
        return true;
    MainController::loadMainSceneF(UIViewName::GULFTREASUREBACK);
    return false;
});

/// The server reports that some player has called big chests. Players outside of the hunt get a notice with a button that leads there.
const bool told = OnBroadcast("Chest", [](const json::object& push) {
    const std::string name = values::TextForm(push.at("name"));
    if (running)
        return running->ShowTipGoto(name);
    const auto news = New<TipGotoData>();
    news->info = News(name);
    news->closeTime = 12;
    news->isShowBtn = OpenFunc::IsOpen(UIViewName::GULFTREASURE);
    TipPort::ViewGoto(news);
});

/// The server reports a new hunt, or how long the big chests that somebody has called stay.
const bool renewed = OnBroadcast("Hunt", [](const json::object& push) {
    if (const json::value* end = push.if_contains("buyChestET"))
        DataPort::chest->buyChestET = values::ParsedInt(*end);
    LoadReplyKeys(push);
});

}

Ref<GulfTreasure> GulfTreasure::instance() { return running; }

void GulfTreasure::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
    txtTipNeedSpar->text = std::to_string(DataPort::BaseInit ? DataPort::BaseInit->rainCost : 0);
    for (const auto& row : DataPort::vip->ListBase.All()) // looks for the lowest VIP level that may call big chests
        if (!baseVip && row->goldBoxOpen > 0)
            baseVip = row;
    TipBuyChest->Shown(false);
    HideProgress();
    HideChestAllEff();
    isShowHidePlayer = Prefs().Get("GulfShowHide", std::string_view()) == "1";
    ShowOthers();
    ShowChestsLeft();
    DataPort::chest->onValueChangedUserChest.Add(*this, &GulfTreasure::ShowChestsLeft);
    Func::SceneBG().Add(*this, &GulfTreasure::OnBackground);
    Repeat(1, 1, "refreshShowtime");
    refreshShowtime();
}

void GulfTreasure::OnBeforeShow()
{
    view->frame = {}; // no dark background, because the scene behind this screen stays visible and can be touched
    OnRecordsChanged();
}

void GulfTreasure::OnRecordsChanged()
{
    vipText->text = DataPort::user->data->vip < 1 ? Language::Get(28004) : ""; // "VIPs open chests faster."
    vipText->Shown(!vipText->text.empty());
}

void GulfTreasure::OnDestroy()
{
    if (DataPort::chest)
        DataPort::chest->ClearData();
}

/// Hides this screen's bars while a page is open, because pages are drawn on a layer behind this screen.
void GulfTreasure::OnFrame()
{
    const auto main = MainBarShowHide::instance();
    const bool isCovered = main && main->HasOpenPage();
    if (bars->Shown() == isCovered) {
        bars->Shown(!isCovered);
        if (!isCovered)
            ShowOthers(); // when the page closed, the scene made all players visible again
    }
    view->touch = isCovered ? Touchable::Through : Touchable::On; // while a page is open, the back key must reach the page
}

void GulfTreasure::OnBackKey() { TipBuyChest->Shown() ? OnClickCloseBuy() : OnClickBack(); }

/// Updates the countdown of the hunt, which stays at 0 when it has run out, and that of the big chests that a player has called, which then
/// disappears.
void GulfTreasure::refreshShowtime()
{
    const Port_Chest& port = *DataPort::chest;
    const int32_t now = Singleton::Instance()->curServerTime();
    if (port.chestET >= now) {
        progressTime = port.chestET - now;
        // "The tide comes back in"
        timeText->text = fmt::format("<color=#fff7c4>{}</color>\n{}", Language::Get(28005), Func::dateFormat("xx:xx:xx", progressTime));
        isShowTip = isShowTip && port.chestET != now;
    }
    if (port.buyChestET < now) {
        txtBuyChestTime->text = "";
        return;
    }
    progressTime = port.buyChestET - now;
    txtBuyChestTime->text = progressTime < 1 ? "" : Func::dateFormat("xx:xx:xx", progressTime);
}

void GulfTreasure::ShowChestsLeft()
{
    const auto own = DataPort::chest->userChest;
    openChestNumText->text = Language::Get(28009) + std::to_string(User_chest::mostADay - (own ? own->num : 0)); // "Chests left: "
}

// ---- Effects ----

void GulfTreasure::ShowProgress(const glm::vec3& place, float share)
{
    const Ref<stage::Set> town = world.Find<stage::Set>();
    const Ref<Widget> sheet = roleTopProgress->Parent();
    if (!town || !sheet)
        return;
    const glm::vec3 at = town->Seen().OnScreen(place + glm::vec3(0, 0.25f, 0));
    const layout::Rect box = sheet->OnScreen();
    roleTopProgress->Shown(at.z > 0);
    roleTopProgress->x = at.x - box.x - roleTopProgress->w.points / 2;
    roleTopProgress->y = at.y - box.y - roleTopProgress->h.points;
    uisliderController->value = share;
}

void GulfTreasure::HideProgress() { roleTopProgress->Shown(false); }

void GulfTreasure::ShowTipGoto(const std::string& name)
{
    ShowChestTime();
    ShowEffChest();
    const auto news = New<TipGotoData>();
    news->info = News(name);
    news->isShowBtn = false;
    news->closeTime = std::max(1, DataPort::chest->chestET - Singleton::Instance()->curServerTime());
    TipPort::ViewGoto(news);
}

// The banner is hidden first, so that its animation starts again.
void GulfTreasure::ShowChestTime()
{
    isShowTip = true;
    chestTime->Shown(false);
    chestTime->Shown(true);
    CancelLater("HideChestAllEff");
    Later(4, "HideChestAllEff");
}

void GulfTreasure::ShowEffChest()
{
    effChest->Shown(false);
    effChest->Shown(true);
}

void GulfTreasure::HideChestAllEff()
{
    chestTime->Shown(false);
    effChest->Shown(false);
}

// ---- Other players ----

/// Hides the other players in the scene if the player has chosen that, or shows them.
void GulfTreasure::ShowOthers()
{
    ShowHidePlayerObj->Shown(isShowHidePlayer);
    isShowHidePlayer ? WalkServerAPI::HideRemotes() : WalkServerAPI::ShowRemotes();
}

/// After a page has closed, the scene shows all players, so the player's choice to hide them is applied again.
void GulfTreasure::OnBackground(bool isShown)
{
    if (isShown)
        ShowOthers();
}

void GulfTreasure::OnClickShowHide()
{
    isShowHidePlayer = !isShowHidePlayer;
    Prefs().Set("GulfShowHide", isShowHidePlayer ? "1" : "0");
    ShowOthers();
}

// ---- Buttons ----

void GulfTreasure::OnClickRank() { MainController::OpenUI(UIViewName::GULFTREASURERANK, { .parent = MainController::ContainerMiddle() }); }

void GulfTreasure::OnClickFormation()
{
    const auto lineUp = New<FormationV2VO>();
    lineUp->type = FormationType::NORMAL;
    lineUp->btnType = 1; // the button at the bottom saves the line-up and closes the screen
    MainController::OpenUI("FormationV2", { .data = lineUp });
}

void GulfTreasure::OnClickBack() { MainController::loadMainScene(); }
void GulfTreasure::OnClickRules() { TipPort::ViewExplain(5); }
void GulfTreasure::OnClickChat() { MainController::OpenUI("Chat"); }

/// Asks whether to pay for a big chest, unless there is one already or the player's VIP level is too low.
void GulfTreasure::OnClickBigChest()
{
    if (DataPort::chest->buyChestET > Singleton::Instance()->curServerTime())
        return TipPort::ViewSys(Language::Get(28007)); // "There is a big chest in the bay already."
    if (!baseVip || DataPort::user->data->vip < baseVip->lv)
        return TipPort::ViewSys(Language::Get(28008, { std::to_string(baseVip ? baseVip->lv : 0) })); // "You need VIP level #."
    TipBuyChest->Shown(true);
}

/// Pays for a big chest, which the server then places in the gulf.
void GulfTreasure::OnClickBuy()
{
    Request("Chest.Rain").Send(*this, [](GulfTreasure& screen) { screen.TipBuyChest->Shown(false); });
}

void GulfTreasure::OnClickCloseBuy() { TipBuyChest->Shown(false); }
