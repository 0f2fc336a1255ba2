#include "features/shop/screens/purchases/timelimitdress.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/dress/rules.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/cameraplayerinfo.h"

#include <fmt/format.h>

DESCRIBE(TimelimitDressBtn, timer, Open, OnOver)
DESCRIBE(TimelimitDressTip, picture, txtPrice, txtOrgPrice, txtDiscount, txtTime, timer, icon, txt_sex, txtName, txtGives, btnBuy, OnOver,
    OnClickBuy)

using M::Language;

namespace {

constexpr char view[] = "TimelimitDressTip";

const Ptr<User_dress_discount>& Offer() { return DataPort::dress->userDressDiscount; }

bool IsOn() { return Offer() && Singleton::Instance()->curServerTime() < Offer()->limittime; }

/// Returns the two costumes of an offer. In "d_211_212", the second number (`ex`) is the same costume for the other sex.
std::vector<Award> CostumesOf(const Base_dress_discount& row)
{
    auto costumes = ReadAwards(row.showaward, "base_dress_discount.showaward");
    costumes.resize(std::min<size_t>(2, costumes.size()));
    return costumes;
}

/// Returns whether the player has any costume of the offer. Then the window doesn't open automatically.
bool HasAny(const Base_dress_discount& row)
{
    const auto costumes = CostumesOf(row);
    return AnyOf(DataPort::dress->GetUserDresses(), [&](const User_dress& dress) {
        const auto isThis = [&](const Award& costume) { return costume.id == dress.did || costume.ex == std::to_string(dress.did); };
        return dress.isgain && std::ranges::any_of(costumes, isThis);
    });
}

/// Opens the offer when the player arrives on the main screen, unless he has one of the costumes.
const bool offered = MainController::OnArrival("CostumeOffer", [] {
    const auto row = IsOn() ? DataPort::dress->GetBaseDressDiscount(Offer()->discount) : nullptr;
    if (row && !HasAny(*row))
        MainController::instance()->AddPopViewNameHandle(view, /*isAdd=*/true);
});

}

// ---- The button on the main screen ----

void TimelimitDressBtn::OnStart()
{
    DataPort::dress->onValueChangedDiscount.Add(*this, &TimelimitDressBtn::Refresh);
    Refresh();
}

/// Shows the button while there is an offer. The window opens as well if the offer is new.
void TimelimitDressBtn::Refresh()
{
    Shown(IsOn());
    if (!IsOn())
        return;
    timer->Until(Offer()->limittime);
    const auto main = MainController::instance();
    if (main && std::exchange(DataPort::dress->bUpgradeShow, false) && main->AddPopViewNameHandle(view, /*isAdd=*/true))
        main->PopViewNameHandle(); // opens the window now if no other screen is open
}

void TimelimitDressBtn::Open()
{
    if (IsOn()) {
        MainController::OpenUI(view);
        return;
    }
    Shown(false);
    TipPort::ViewSys(Language::DebugGet(9150)); // "This offer has ended."
}

// ---- The window ----

/// Shows the current offer of costumes with its reduced price and the time that is left.
void TimelimitDressTip::OnBeforeShow()
{
    base_Dress_Discount = Offer() ? DataPort::dress->GetBaseDressDiscount(Offer()->discount) : nullptr;
    if (!base_Dress_Discount)
        throw std::runtime_error("there is no offer of costumes");
    CameraPlayerInfo::isClick = false; // disables taps on the players in town while the window is open
    picture->src = fmt::format("icon/dressdiscount/{}", base_Dress_Discount->showpic);
    txtOrgPrice->text = Func::NumAddUint(base_Dress_Discount->price);
    txtPrice->text = Func::NumAddUint(Price());
    txtDiscount->text = Func::Discount(std::to_string(base_Dress_Discount->discount));
    const auto costumes = CostumesOf(*base_Dress_Discount);
    for (size_t i = 0; i < std::min(icon.size(), costumes.size()); ++i) {
        const auto content = New<CommonCellData>(costumes[i].Write());
        const auto row = content->originData.Record<Base_dress>();
        icon[i]->Data(content);
        txt_sex[i]->text = Language::DebugGet(row && row->sex == 1 ? 9147 : 9148); // "For him", "For her"
        txtName[i]->text = content->name;
        txtGives[i]->text = row ? values::Join(DressRules::LinesOf(*row), "\n") : "";
    }
    bHave = HasAny(*base_Dress_Discount);
    ShowOwned();
    timer->pattern = Language::DebugGet(9151, { "{0}" }); // "Ends in {0}"
    if (IsOver())
        OnOver();
    else
        timer->Until(Offer()->limittime);
}

bool TimelimitDressTip::IsOver() const { return !IsOn(); }

// `discount` contains the reduced price in tenths of the original one.
int32_t TimelimitDressTip::Price() const
{
    return static_cast<int32_t>(static_cast<float>(base_Dress_Discount->discount) * 0.1f * static_cast<float>(base_Dress_Discount->price));
}

void TimelimitDressTip::ShowOwned()
{
    btnBuy->grey = bHave;
    btnBuy->text = Language::DebugGet(bHave ? 116 : 3); // "Owned", "Buy"
}

void TimelimitDressTip::OnOver()
{
    timer->Stop();
    txtTime->text = Language::DebugGet(9069); // "This event has ended."
    btnBuy->grey = true;
}

void TimelimitDressTip::OnClickBuy()
{
    if (bHave)
        return TipPort::ViewSys(Language::DebugGet(9149)); // "You have this already."
    if (DataPort::user->data->spar < Price())
        return TipPort::ViewSys(Language::DebugGet(345)); // "Not enough pearls."
    if (IsOver())
        return TipPort::ViewSys(Language::DebugGet(9150)); // "This offer has ended."
    // Asks the player to confirm. This is necessary because the window opens automatically, when he may be tapping through a story.
    TipPort::ViewAnswerVO({ .content = Language::DebugGet(9092, { Price(), Language::DebugGet("shop/twodresses") }), // "Buy '{1}' for…"
        .isAnswer = true,
        .enterBtnName = Language::DebugGet(3), // "Buy"
        .cancelBtnName = Language::DebugGet(25), // "Not now"
        .onEnter = [self = Ref<TimelimitDressTip>(*this)] {
            if (self)
                self->Buy();
        } });
}

void TimelimitDressTip::Buy()
{
    Request("Dress.buydress", { { "id", base_Dress_Discount->id } }).Send(*this, [](TimelimitDressTip& tip, const json::object& reply) {
        const json::value* awards = reply.if_contains("addWards");
        if (!awards)
            return;
        tip.bHave = true;
        tip.ShowOwned();
        TipPort::ViewAwardList(values::TextForm(*awards));
    });
}

/// OnAfterHide() isn't called when a change of the scene destroys the window.
void TimelimitDressTip::OnDestroy() { CameraPlayerInfo::isClick = true; }

void TimelimitDressTip::OnAfterHide()
{
    CameraPlayerInfo::isClick = true;
    DataPort::dress->bUpgradeShow = false;
}
