#include "features/shop/screens/recharge/vip.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/records.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "features/shop/screens/recharge/purchase.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/framework/views/uicontroller.h"

#include <fmt/format.h>

DESCRIBE(VipLvView, txtLv, txtNext, txtProgress, bar, OnClickLevel)
DESCRIBE(VipView, txtTitle, txtPowers, txtPrize, txtGift, txtOrigPrice, txtPrice, listPrize, listGift, btnLeft, btnRight, btnGet, btnBuy,
    taken, gift, red, OnClickPage, OnClickGet, OnClickBuy)
DESCRIBE(VipDailyCellView, txtLv, list, btnGet, taken, OnClickGet)
DESCRIBE(VipDailyView, cells)
DESCRIBE(VipController, vipLvView, vipView, dailyView, tabs, OnClickCharge, OnTab)
DESCRIBE(VipLvUpSucceed, txtLv, txtInfo, OnClickClose)

using M::Language;

namespace {

int32_t TopLevel() { return int32_t(DataPort::vip->ListBase.All().size()) - 1; } // the first row is level 0

Ptr<Base_vip_power> PowerOf(int32_t lv)
{
    return Rows<Base_vip_power>().First([lv](const Base_vip_power& row) { return row.lv == lv; });
}

/// Returns whether the entry for a level is set in a list of claimed prizes or bought gifts.
bool IsTaken(const std::vector<std::string>& levels, int32_t lv) { return lv >= 1 && lv <= std::ssize(levels) && levels[lv - 1] == "1"; }

}

// ---- The current level ----

void VipLvView::UpdateVipLv()
{
    const int64_t charged = DataPort::user->GetUser()->spartotal;
    const int32_t lv = DataPort::vip->VipLv();
    const auto next = DataPort::vip->SelectFirstBase(lv + 1);
    txtLv->text = std::to_string(next ? lv : TopLevel());
    if (!next) {
        bar->value = 1;
        txtProgress->text = Language::DebugGet(61); // "Highest level"
        txtNext->text = Language::DebugGet(10028, { charged }); // "Total bought: {0}"
        return;
    }
    bar->value = float(double(charged) / double(next->needspar));
    txtProgress->text = fmt::format("{}/{}", charged, next->needspar);
    const std::string missing = std::to_string(next->needspar - charged) + Func::MoneyItemToIcon("spar", 22);
    txtNext->text = Language::DebugGet(10027, { missing, int64_t(next->lv) }); // "{0} more to VIP {1}"
}

void VipLvView::OnClickLevel() { MainController::OpenUI("TipUpdateVip", { .parent = UIController::CanvasFront() }); }

// ---- The page with the advantages of each level ----

/// Returns the first VIP level whose prize the player can still claim, or else the next level to reach.
int32_t VipView::FirstOpen() const
{
    const int32_t reached = DataPort::vip->VipLv();
    const auto& levels = DataPort::vip->userVipPower->isGet;
    for (int32_t i = 0; i <= reached && i < std::ssize(levels); ++i) {
        if (levels[i] == "0")
            return i + 1;
    }
    return reached + 1;
}

void VipView::ShowVipUI(int32_t lv) { ShowLevel(lv > 0 || !DataPort::vip->userVipPower ? lv : FirstOpen()); }

void VipView::ShowLevel(int32_t lv)
{
    nowVipLv = std::clamp(lv, 1, std::max(1, TopLevel()));
    btnLeft->grey = nowVipLv <= 1;
    btnRight->grey = nowVipLv >= TopLevel();
    btnLeft->touch = btnLeft->grey ? Touchable::Off : Touchable::On;
    btnRight->touch = btnRight->grey ? Touchable::Off : Touchable::On;
    nowVipPower = PowerOf(nowVipLv);
    txtPrize->text = Language::DebugGet(10031, { nowVipLv }); // "VIP {0} gift"
    txtTitle->text = Language::DebugGet(10032, { nowVipLv }); // "VIP {0} privileges"
    txtPowers->text = nowVipPower ? Language::WithBreaks(nowVipPower->info) : "";
    red->SetNodeName(fmt::format("root/vip/v{}", nowVipLv));
    ShowPrize();
    SetBuyUI();
}

void VipView::ShowPrize()
{
    const auto& record = DataPort::vip->userVipPower;
    const bool isTaken = record && IsTaken(record->isGet, nowVipLv);
    taken->Shown(isTaken);
    btnGet->Shown(!isTaken);
    btnGet->grey = !record || DataPort::vip->VipLv() < nowVipLv;
    btnGet->touch = btnGet->grey ? Touchable::Off : Touchable::On;
    listPrize->setData(nowVipPower ? nowVipPower->award : "");
}

/// Shows the gift pack that is sold for the selected VIP level, if there is one.
void VipView::SetBuyUI()
{
    const auto& row = nowVipPower;
    const bool isSold = row && !row->gift.empty() && !row->origprice.empty() && !row->price.empty();
    gift->Shown(isSold);
    if (!isSold)
        return;
    txtGift->text = Language::DebugGet("shop/vippack", { int64_t(row->lv) });
    txtOrigPrice->text = Language::DebugGet(10034, { Func::MoneyItemToIcon(row->origprice, 30, "", /*isChangeNum=*/false) }); // "Was {0}"
    txtPrice->text = Language::DebugGet(10035, { Func::MoneyItemToIcon(row->price, 30, "", /*isChangeNum=*/false) }); // "Now {0}"
    listGift->setData(row->gift);
    const auto& record = DataPort::vip->userVipPower;
    const bool isBought = record && IsTaken(record->buy_gift, row->lv);
    btnBuy->text = Language::DebugGet(isBought ? 320 : 3); // "Bought", "Buy"
    btnBuy->grey = isBought;
    btnBuy->touch = isBought ? Touchable::Off : Touchable::On;
}

void VipView::OnClickGet()
{
    Request("Vip.GetVipPrize", { { "pIndex", nowVipLv } }).Send(*this, [](VipView& view, const json::object& reply) {
        TipPort::ShowAwards(reply);
        view.ShowVipUI(0); // 0: the next level with a prize to claim
    });
}

// Whether the player gets the gift depends on the level that the server has stored, not on VipLv().
void VipView::OnClickBuy()
{
    if (!guard_.Takes())
        return;
    if (!nowVipPower || DataPort::user->GetUser()->vip < nowVipPower->lv)
        // "Your VIP level is too low for this gift. Get more pearls?", "Get pearls"
        return TipPort::ViewAnswerGo(Language::DebugGet(10036), Language::DebugGet(10037), [] { MainController::OpenUI("Charge"); });
    Request("Vip.giftBuy", { { "vipgift", nowVipPower->lv } }).Send(*this, [](VipView& view, const json::object& reply) {
        TipPort::ShowAwards(reply);
        view.SetBuyUI();
    });
}

// ---- The page with the daily prizes ----

void VipDailyView::ShowDailyView()
{
    // Shows the current level and the next one. At the highest level, the one below it is shown instead.
    const int32_t lv = DataPort::vip->VipLv(), first = std::max(0, lv < TopLevel() ? lv : TopLevel() - 1);
    for (int32_t i = 0; i < std::ssize(cells); ++i) {
        const auto row = PowerOf(first + i);
        cells[i]->Shown(bool(row));
        if (row)
            cells[i]->ShowCell(*row);
    }
}

void VipDailyCellView::ShowCell(const Base_vip_power& row)
{
    const bool isOwn = row.lv == std::min(DataPort::vip->VipLv(), TopLevel());
    const auto& record = DataPort::vip->userVipPower;
    const bool isTaken = record && record->dailyGet;
    txtLv->text = fmt::format("VIP {}", row.lv);
    list->setData(row.award2);
    btnGet->Shown(isOwn && !isTaken);
    taken->Shown(isOwn && isTaken);
}

void VipDailyCellView::OnClickGet()
{
    if (DataPort::vip->userVipPower && DataPort::vip->userVipPower->dailyGet)
        return;
    Request("Vip.GetTodayPrizse").Send(*this);
}

// ---- The screen ----

void VipController::OnBeforeShow()
{
    const auto wish = GetPinelineData().Record<VipSelectType>();
    tabs->OnSwitchTab(0);
    vipView->ShowVipUI(wish ? wish->selectVip : 0);
    vipLvView->UpdateVipLv();
}

/// Updates both pages: the player can buy pearls in the shop above this screen, and the daily prize comes back on a new day.
void VipController::OnRecordsChanged()
{
    vipLvView->UpdateVipLv();
    vipView->Redraw();
    dailyView->ShowDailyView();
}

void VipController::OnTab(int32_t index)
{
    vipView->Shown(index == 0);
    dailyView->Shown(index == 1);
    dailyView->ShowDailyView();
}

void VipController::OnClickCharge() { MainController::OpenUI("Charge"); }

// ---- The window for a new level ----

void VipLvUpSucceed::OnStart() { world.Get<audio::Mixer>().Play("VipUp"); }

void VipLvUpSucceed::UpdateUI()
{
    const int32_t lv = DataPort::vip->VipLv();
    const auto row = PowerOf(lv);
    txtLv->text = fmt::format("VIP {}", lv);
    txtInfo->text = row ? Language::WithBreaks(row->info) : "";
}
