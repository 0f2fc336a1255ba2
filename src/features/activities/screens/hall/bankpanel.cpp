#include "features/activities/screens/hall/bankpanel.h"

#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/base/dataport.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessagev2.h"
#include "data/shop/afford.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/cells/dropdown.h"

#include <fmt/format.h>

DESCRIBE(ActivityCellBank, titleTxt, earningsTxt, BtnGetPrize, getPrizeImg, getSpar)
DESCRIBE(BankAmount, dropDown, ChangeCoin)
DESCRIBE(ActivityPanelBank, firstCont, sevenCont, firstContDay7, rowGet, depositTxt, txtOnceInfo, txtSevenInfo, txtGetOnceSpar, timeTxt,
    timeActivityTxt, btnSaveOnce, btnGetOnce, btnSaveSeven, btnSaveMore, once, seven, more, tbView, deposit, depositMore, depositOnce,
    OnClickGet, OnActivityOver)

using M::Language;

static const bool registered = HallPanel(ActivityType::Bank, "ActivityPanelBank");

namespace {

/// Returns the interest for one day. The small summand compensates that a rate such as 0.29 is a little less in binary.
int64_t Interest(double rate, int64_t deposit) { return int64_t(rate * double(deposit) + 1e-3); }

/// The limits and interest rates of the bank, from the settings in the activity's row.
struct Terms {
    explicit Terms(const json::value& settings)
        : step(values::ParsedInt(settings.at("minSpar")))
        , max(values::ParsedInt(settings.at("maxSpar")))
    {
        for (const std::string& rate : values::Split(values::TextForm(settings.at("getSpar"))))
            rates.push_back(values::ParseDouble(rate));
    }
    // Returns how many times the smallest amount can be added to a deposit.
    int32_t Steps(int32_t deposit) const { return step > 0 ? std::max(0, (max - deposit) / step) : 0; }

    int32_t step, max;
    std::vector<double> rates;
};

/// Returns a rate such as 0.05 as whole percent.
std::string Percent(double rate) { return fmt::format("{}", int32_t(std::lround(rate * 100))); }

}

// ---- One day of a deposit ----

void ActivityCellBank::UpdateUI()
{
    titleTxt->text = Language::DebugGet(9110, { data->id }); // "Day {0}"
    // the amount that the server has fixed, or else the expected interest
    const int64_t earnings = data->award >= 1 ? data->award : Interest(data->earningsPercent, data->deposit);
    earningsTxt->text = std::to_string(earnings);
    const bool isClaimable = data->status == 1, isClaimed = data->status == 2;
    getPrizeImg->Shown(isClaimed);
    BtnGetPrize->Shown(!isClaimed);
    BtnGetPrize->grey = !isClaimable;
    BtnGetPrize->touch = isClaimable ? Touchable::On : Touchable::Off;
    frame = isClaimable ? "cardon" : "card";
}

/// Collects the interest of this day.
void ActivityCellBank::getSpar()
{
    Request("Activity_bank.GetAward", { { "day", data->id - 1 }, { "type", 1 } }) // type 1: a deposit for seven days
        .Locks(BtnGetPrize)
        .Quietly()
        .Finishes()
        .Send(*this, [](ActivityCellBank&, const json::object& reply) { TipPort::ShowAwards(reply); });
}

// ---- The choice of an amount ----

void BankAmount::setOptions(int32_t step, int32_t count)
{
    step_ = step;
    dropDown->options.clear();
    for (int32_t i = 1; i <= count; ++i)
        dropDown->options.emplace_back(std::to_string(i * step));
    dropDown->Value(std::clamp(dropDown->Value(), 0, std::max(0, count - 1)));
    grey = count < 1;
    touch = grey ? Touchable::Off : Touchable::On;
}

int32_t BankAmount::Amount() const { return dropDown->options.empty() ? 0 : (dropDown->Value() + 1) * step_; }

void BankAmount::ChooseFirst() { dropDown->Value(0); }

/// Called by the buttons for more and less: chooses a higher or lower amount.
void BankAmount::ChangeCoin(int32_t steps)
{
    dropDown->Value(std::clamp(dropDown->Value() + steps, 0, std::max(0, int32_t(dropDown->options.size()) - 1)));
}

// ---- The panel ----

void ActivityPanelBank::OnCreate()
{
    baseAcitvity = DataPort::activity->baseActivList.Find(int32_t(ActivityType::Bank));
    firstCont->Shown(false);
    sevenCont->Shown(false);
    DataPort::activity->onBankChanged.Add(*this, &ActivityPanelBank::callback);
    timeTxt->over.Add(*this, &ActivityPanelBank::SetBankStatus);
}

void ActivityPanelBank::OpenActivity(ActivityType)
{
    if (!baseAcitvity || !baseAcitvity->propertyDataOnce().is_object()) {
        TipPort::ViewSys(Language::DebugGet(9019)); // "This activity isn't on right now."
        return object->Destroy();
    }
    timeActivityTxt->pattern = Language::DebugGet(9105, { "<color=#ffa842>{0}</color>" }); // "Time left: {0}"
    timeActivityTxt->Until(DataPort::activity->bankTime);
    Request("Activity_bank.Init").Quietly().Send(*this);
}

/// Shows the player's deposits when they have been received.
void ActivityPanelBank::callback()
{
    const auto& bank = DataPort::activity->userBank;
    if (!bank || !baseAcitvity)
        return;
    DateTime first = Func::GetTime(bank->firstTime);
    first.hour = first.minute = first.second = 0;
    getTime = Func::ConvertDateTime2Long(first) + 86'400; // a deposit for one night can be collected from the next midnight on
    setUserActivityBank();
    setOptions();
    SetBankStatus();
    RedMessage::LookedToday("activityLook_bank"); // the player sees the bank now, so its red dots disappear
    DataPort::redV2->RemoveServerData(RedMessage::RedNodeType::NewAct_Bank);
    DataPort::redV2->UpdateAllNode("root/activity/bank");
}

/// Lists the days of a deposit for seven days, with the interest of each.
void ActivityPanelBank::setUserActivityBank()
{
    const User_activityBank& bank = *DataPort::activity->userBank;
    const Terms terms(baseAcitvity->propertyDataSeven());
    std::vector<Ptr<UserActivityBank>> rows;
    for (size_t i = 0; i < std::min(bank.status.size(), terms.rates.size()); ++i) {
        const int32_t award = i < bank.awards.size() ? values::ParseInt(bank.awards[i]) : 0;
        rows.push_back(New<UserActivityBank>(int32_t(i) + 1, values::ParseInt(bank.status[i]), float(terms.rates[i]), bank.deposit, award));
    }
    tbView->Rows(rows);
    tbView->ReloadData(-2); // -2: keeps the scroll position
}

/// Updates the amounts that the player can choose, and the texts with the interest rates.
void ActivityPanelBank::setOptions()
{
    const User_activityBank& bank = *DataPort::activity->userBank;
    const Terms forNight(baseAcitvity->propertyDataOnce()), forDays(baseAcitvity->propertyDataSeven());
    once->setOptions(forNight.step, forNight.Steps(bank.onceDeposit));
    seven->setOptions(forDays.step, forDays.Steps(bank.deposit));
    more->setOptions(forDays.step, forDays.Steps(bank.deposit));
    btnSaveMore->grey = more->grey;
    double all = 0;
    for (const double rate : forDays.rates)
        all += rate;
    txtOnceInfo->text = Language::DebugGet("activities/banknight", { Percent(forNight.rates.empty() ? 0 : forNight.rates.front()) });
    txtSevenInfo->text = Language::DebugGet("activities/bankdays", { int64_t(std::ssize(forDays.rates)), Percent(all) });
}

/// Shows the current deposit, or the choice of one. The player can have only one at a time, for a night or for seven days.
void ActivityPanelBank::SetBankStatus()
{
    const User_activityBank& bank = *DataPort::activity->userBank;
    const bool isNight = bank.onceDeposit > 0;
    sevenCont->Shown(bank.deposit != 0);
    firstCont->Shown(bank.deposit == 0);
    depositTxt->text = std::to_string(bank.deposit);
    firstContDay7->grey = isNight;
    firstContDay7->touch = isNight ? Touchable::Off : Touchable::On;
    once->Shown(!isNight);
    btnSaveOnce->Shown(!isNight);
    btnGetOnce->Shown(isNight);
    rowGet->Shown(isNight);
    timeTxt->object->Active(isNight);
    if (!isNight)
        return;
    const Terms terms(baseAcitvity->propertyDataOnce());
    txtGetOnceSpar->text = std::to_string(bank.onceDeposit + Interest(terms.rates.front(), bank.onceDeposit));
    timeTxt->pattern = Language::DebugGet(9105); // "Time left: {0}"
    timeTxt->Until(int32_t(getTime));
    timeTxt->object->Active(timeTxt->Left() > 0);
    btnGetOnce->grey = timeTxt->Left() > 0;
}

/// Deposits pearls, for one night if `isOnce`, otherwise for seven days.
void ActivityPanelBank::Desposit(int32_t pearls, bool isOnce, const Ref<Button>& button)
{
    if (pearls < 1 || !Afford("spar", pearls))
        return;
    Request("Activity_bank.Desposit", { { "addSpar", std::to_string(pearls) }, { "type", isOnce ? 0 : 1 } })
        .Locks(button)
        .Quietly()
        .Send(*this, [](ActivityPanelBank& panel) {
            for (const Ref<BankAmount>& amount : { panel.once, panel.seven, panel.more })
                amount->ChooseFirst();
        });
}

/// Makes a new deposit for seven days.
void ActivityPanelBank::deposit()
{
    const Terms terms(baseAcitvity->propertyDataSeven());
    if (DataPort::activity->userBank->deposit >= terms.max)
        return TipPort::ViewSys(Language::DebugGet(9106)); // "The bank doesn't take more than that."
    Desposit(seven->Amount(), /*isOnce=*/false, btnSaveSeven);
}

/// Adds pearls to the deposit for seven days.
void ActivityPanelBank::depositMore()
{
    if (more->Amount() == 0)
        return TipPort::ViewSys(Language::DebugGet(9106)); // "The bank doesn't take more than that."
    Desposit(more->Amount(), /*isOnce=*/false, btnSaveMore);
}

/// Makes a deposit for one night.
void ActivityPanelBank::depositOnce()
{
    if (DataPort::activity->userBank->deposit > 0)
        return TipPort::ViewSys(Language::DebugGet(9107)); // "The bank already keeps a seven-day deposit of yours."
    Desposit(once->Amount(), /*isOnce=*/true, btnSaveOnce);
}

void ActivityPanelBank::OnActivityOver() { timeActivityTxt->object->Find<Label>()->text = Language::DebugGet(9069); } // "This event has…"

/// Collects the deposit for a night, with its interest.
void ActivityPanelBank::OnClickGet()
{
    if (Singleton::Instance()->curServerTime() < getTime)
        return TipPort::ViewSys(Language::DebugGet(9108)); // "The bank pays you tomorrow."
    Request("Activity_bank.GetAward", { { "day", 0 }, { "type", 0 } }) // type 0: a deposit for one night
        .Locks(btnGetOnce)
        .Quietly()
        .Finishes()
        .Send(*this, [](ActivityPanelBank&, const json::object& reply) { TipPort::ShowAwards(reply); });
}
