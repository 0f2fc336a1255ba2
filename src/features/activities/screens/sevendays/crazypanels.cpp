#include "features/activities/screens/sevendays/crazypanels.h"

#include "data/activities/rows.h"
#include "data/activities/sevenport.h"
#include "data/activities/signrecords.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/activities/screens/sevendays/activitycrazy.h"
#include "game/func.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(ActivityCrazyCell, txtTitle, txtNum, slider, viewAward, btnGoto, btnCharge, btnGet, btnOut, completeImg, OnClickGoto,
    OnClickCharge, OnClickGet)
DESCRIBE(ActivityCrazyPanelT, txtLeft, txtRight, txtTitle, txtInfo, txtOld, txtNew, viewAward, btn_buy, OnClickBuy)
DESCRIBE(SliderBoxsCellCrazy, commonCell, itemBg1)

using M::Language;
using SevenDays = ActivityCrazyController;

// ---- Tasks ----

void ActivityCrazyCell::UpdateUI()
{
    using enum ActivityCrazyPanelData::Button;
    const auto [done, goal] = Data()->Progress(DataPort::user->data->spartotal);
    txtTitle->text = Data()->title;
    txtNum->text = fmt::format("{}{}/{}", Language::DebugGet(4002), done, goal); // "Progress: "
    slider->value = goal > 0 ? std::min(1.f, float(done) / float(goal)) : 1;
    viewAward->setData(Data()->awards);
    const auto now = SevenDays::instances ? Data()->ButtonNow(SevenDays::instances->Time()) : None;
    btnGet->Shown(now == Claim);
    completeImg->Shown(now == Claimed);
    btnCharge->Shown(now == Recharge);
    btnGoto->Shown(now == Go);
    btnOut->Shown(now == Expired);
    frame = now == Claim ? "cardon" : "card";
}

void ActivityCrazyCell::OnClickGet()
{
    if (SevenDays::instances)
        SevenDays::instances->Claim(Data()->id, Data()->index);
}

void ActivityCrazyCell::OnClickCharge()
{
    if (SevenDays::instances)
        SevenDays::instances->GoToCharge();
}

void ActivityCrazyCell::OnClickGoto()
{
    if (!Data()->jumpKey.empty())
        MainController::OpenUI(Data()->jumpKey, { .data = Data()->jumpPage > 0 ? Any(Data()->jumpPage) : Any() });
}

// ---- The offer ----

/// Returns whether the offer was only valid on its own day, and that day is over.
bool ActivityCrazyPanelT::IsPast() const
{
    return page_->istoday && SevenDays::instances && page_->days < SevenDays::instances->Time().openDay;
}

void ActivityCrazyPanelT::SetContent(const Ptr<Base_seven>& page)
{
    page_ = page;
    const SevenOffer offer(page->property);
    const auto bought = DataPort::seven->GetUserSeven(page->id);
    const auto sold = DataPort::seven->GetUserSevenShop(page->id);
    serverShopNum_ = std::max(0, offer.stock - (sold ? sold->cur : 0));
    userShopNum_ = offer.limit - (bought && !bought->sum.empty() ? values::ParseInt(bought->sum[0]) : 0);
    const auto red = [](const std::string& text, int32_t left) { return left < 1 ? "<color=red>" + text + "</color>" : text; };
    txtLeft->text = Language::DebugGet(9086, { red(std::to_string(serverShopNum_), serverShopNum_) }); // "In stock: {0}"
    txtLeft->Shown(offer.stock > 0);
    // "Left for you: {0}"
    txtRight->text
        = offer.limit == 0 ? "" : Language::DebugGet(9087, { red(fmt::format("{}/{}", userShopNum_, offer.limit), userShopNum_) });
    txtTitle->text = offer.title;
    txtInfo->text = page->info;
    txtOld->text = Language::DebugGet(9088, { offer.oldPrice }); // "Was {0}"
    txtNew->text = Language::DebugGet(9089, { offer.newPrice }); // "Now {0}"
    viewAward->setData(offer.award);
    btn_buy->grey = IsPast();
}

/// Asks whether to buy the offer, unless it is over or sold out, or the player has too few pearls.
void ActivityCrazyPanelT::OnClickBuy()
{
    const SevenOffer offer(page_->property);
    if (IsPast())
        return TipPort::ViewSys(Language::DebugGet(1530)); // "Expired"
    if (offer.stock >= 1 && serverShopNum_ == 0)
        return TipPort::ViewSys(Language::DebugGet(9090)); // "Sold out."
    if (userShopNum_ <= 0)
        return TipPort::ViewSys(Language::DebugGet(9091)); // "You can't buy any more of this."
    if (DataPort::user->data->spar < offer.newPrice)
        return TipPort::ViewAnswerGo(Language::DebugGet(8), Language::DebugGet(4), [] { // "You don't have…", "Get more"
            if (SevenDays::instances)
                SevenDays::instances->GoToCharge();
        });
    TipPort::ViewAnswerVO({ .content = Language::DebugGet(9092, { offer.newPrice, offer.title }), // "Buy '{1}' for {0} pearls?"
        .isAnswer = true,
        .enterBtnName = Language::DebugGet(3), // "Buy"
        .cancelBtnName = Language::DebugGet(25), // "Not now"
        .onEnter = [sid = page_->id] {
            if (SevenDays::instances)
                SevenDays::instances->Claim(sid, /*index=*/0);
        } });
}

// ---- Boxes ----

void SliderBoxsCellCrazy::OnCreate()
{
    commonCell->onPointerClick = [self = Ref<SliderBoxsCellCrazy>(*this)](auto) { self->click(); };
}

void SliderBoxsCellCrazy::SetContent(const BoxOfBar& box, int32_t curNum)
{
    SliderBoxsCell::SetContent(box, curNum);
    const bool isClaimed = box.state == BoxOfBar::State::Claimed;
    commonCell->Data(New<CommonCellData>(box.award));
    commonCell->setGrey(isClaimed);
    itemBg1->Shown(!isClaimed && curNum >= box.number);
}

/// Returns whether the click claims the box. If the goal isn't reached yet, shows what the box contains.
bool SliderBoxsCellCrazy::Press()
{
    if (box_.state == BoxOfBar::State::Claimed)
        return false;
    if (!IsClaimable())
        commonCell->OpenTip();
    return IsClaimable();
}
