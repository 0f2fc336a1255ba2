/*
 * Turns the server's replies about the activity hall into records and answers from them whether a
 * reward is waiting. The key of a reply picks the loader, the loader fills a record or a list, and
 * several loaders then fire a signal so that listeners read the new state. The checks at the end
 * compare the player's records with table rows and, where time matters, with the server's clock.
 * They return false as long as a record they need is missing.
 */
#include "data/activities/port.h"

#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/records.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "game/func.h"
#include "game/singleton.h"

// The chain runs during static initialization and stops at the first false result, so the port has
// to register before its keys do. For `inSignActivity` the value is ignored: the arrival of the
// key alone sets the flag.
static const bool registered = DataPort::activity.Register() && Loads("banktime", DataPort::activity, &Port_Activity::bankTime)
    && Loads("user_activity", DataPort::activity, &Port_Activity::Load)
    && Loads("base_activity_shop", DataPort::activity, &Port_Activity::LoadShopBase)
    && Loads("user_activity_shop", DataPort::activity, &Port_Activity::LoadActivityShop)
    && Loads("user_plan", DataPort::activity, &Port_Activity::LoadUserPlan)
    && Loads("user_activity_bank", DataPort::activity, &Port_Activity::LoadUserBank)
    && Loads("user_activity_action", DataPort::activity, &Port_Activity::LoadUserActivityAction)
    && Loads("newActivityDays", DataPort::activity, &Port_Activity::newActivDays)
    && Loads("base_activity", DataPort::activity, &Port_Activity::LoadBaseList)
    && OnReplyKey("inSignActivity", [](const json::value&, auto&) { DataPort::activity->inSignActivity = true; });

// User plans are keyed by `pid`, the id of the plan they belong to, so that `GetUserPlan` can be
// asked with a plan's id.
Port_Activity::Port_Activity()
    : userPlan(&User_plan::pid)
    , listPlan(&Base_plan::id)
{
}

void Port_Activity::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        queue.Load(row);
        // Fires once for each row, so a listener can run while later rows of the same reply are
        // not loaded yet.
        onValueChanged();
    });
}

void Port_Activity::LoadShopBase(const json::value& value)
{
    // The whole list is replaced. `User_activityShop::SetBaseData` searches it, so goods that
    // arrive after the player's shop records stay unlinked until that method runs again.
    baseActShop = NewList<Base_activityShop>(value);
    std::ranges::stable_sort(baseActShop, {}, [](const auto& row) { return std::pair(row->type, row->id); });
}

void Port_Activity::LoadActivityShop(const json::value& value) { userActShop.Load(value); }

void Port_Activity::LoadUserPlan(const json::value& value)
{
    userPlan.Load(value);
    onValueChangedUserPlan();
}

void Port_Activity::LoadUserBank(const json::value& value)
{
    Refresh(userBank, value);
    onBankChanged();
}

void Port_Activity::LoadUserActivityAction(const json::value& value)
{
    Refresh(userActivityAction, value);
    onActionChanged();
}

void Port_Activity::LoadBaseList(const json::value& value) { baseActivList.Load(value); }

void Port_Activity::LoadBasePlan(const json::value& value)
{
    // Takes the old ids and leaves the member empty for the new ones. With {3, 5} before and {5,
    // 8} in the reply, `OnAddNewPlan` fires for 5 and 8, although 5 was known, and
    // `OnRemoveOldPlan` fires for 3.
    const std::vector<int32_t> before = std::exchange(listnewPlan, {});
    ForEachRow(value, [this](const json::object& row) {
        const auto plan = listPlan.Load(row).record;
        listnewPlan.push_back(plan->id);
        OnAddNewPlan(plan);
    });
    for (const int32_t id : before) {
        if (std::ranges::find(listnewPlan, id) != listnewPlan.end())
            continue;
        // Fetched before the removal, because afterwards the list could no longer supply the
        // record that the signal hands over.
        const auto gone = listPlan.Find(id);
        listPlan.Remove(id);
        OnRemoveOldPlan(gone);
    }
    // Comes last, so its listeners see the list with new plans added and ended ones gone.
    OnBasePlanGet();
}

Ptr<User_activity> Port_Activity::GetDataBuyType(bool isRecharge) const
{
    return First(queue, [&](const User_activity& activity) { return activity.aid == (isRecharge ? 1 : 2); });
}

Ptr<User_activityShop> Port_Activity::GetUserShop(int32_t aid) const
{
    return First(userActShop, [&](const User_activityShop& goods) { return goods.aid == aid; });
}

bool Port_Activity::GetBankPrize() const
{
    // An entry "1" for any day is enough. The night deposit counts once `firstTime` lies before
    // `dayZero`; equal values still have to wait.
    return userBank
        && (std::ranges::find(userBank->status, "1") != userBank->status.end()
            || (userBank->onceDeposit > 0 && userBank->firstTime < Singleton::Instance()->dayZero));
}

bool Port_Activity::IsPlanCanGetPrize(int32_t pid) const
{
    const auto plan = listPlan.Find(pid);
    return plan && plan->status == 1; // 1: a prize can be collected
}

bool Port_Activity::tipRedPointForSum(bool isRecharge)
{
    const int32_t aid = isRecharge ? 1 : 2;
    const auto activity = activities_.Find(aid);
    const auto record = GetDataBuyType(isRecharge);
    if (!activity || !record)
        return false;
    const int64_t now = Singleton::Instance()->curServerTime();
    const auto time = [](const std::string& text) { return Base_activity::changeTimer(text); };
    // The ends of the display period are included, those of the running period below are not.
    // `changeTimer` throws on a malformed text, so a bad time column makes this check throw
    // instead of returning false.
    const bool isShown = time(activity->time_show) <= now && now <= time(activity->time_close);
    const bool isRunning = time(activity->time_s) < now && now < time(activity->time_e);
    // With a record of 500, rows for 100 and 500 are reached and one for 1000 is not. Once the ids
    // of the first two are in `gets`, nothing is left to collect.
    return isShown && isRunning && AnyOf(sums_.All(), [&](const Base_activitySum& sum) {
        return sum.aid == aid && sum.sum <= record->sum && !record->isGet(sum.id);
    });
}

bool Port_Activity::GetActionStatus()
{
    constexpr int32_t StaminaGift = 8;
    const auto activity = activities_.Find(StaminaGift);
    const json::object* slots = activity ? activity->propertyDataSeven().if_object() : nullptr;
    if (!userActivityAction || !slots)
        return false;
    // The time windows are stored as seconds of the day, so the current time is brought to the
    // same scale.
    const int64_t now = Singleton::Instance()->curServerTime(), sinceMidnight = now - Func::GetServerUnixTimestamp();
    const std::vector<std::string>& status = userActivityAction->status;
    for (size_t i = 0; i < status.size(); ++i) {
        // Meals that were missed ("1") or eaten ("2") are left out.
        const json::value* slot = status[i] == "0" || status[i] == "3" ? slots->if_contains(std::to_string(i)) : nullptr;
        // Both limits are excluded: a window from 43200 to 50400 is open at 43201 but not at
        // 43200. The index in `status` doubles as the key of the window, and an index without a
        // window is skipped.
        if (slot && values::ParsedInt(slot->at("timeS")) < sinceMidnight && sinceMidnight < values::ParsedInt(slot->at("timeE")))
            return true;
    }
    return false;
}
