#pragma once

#include "data/activities/rows.h"
#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"

struct Base_plan;
struct User_activity;
struct User_activityAction;
struct User_activityBank;
struct User_activityShop;
struct User_plan;

/// The player's data for the activity hall, and the running plans. A plan is an activity for a limited time, which the server has switched
/// on.
class Port_Activity : public Port {
public:
    Port_Activity();

    void Load(const json::value& value);
    void LoadShopBase(const json::value& value);
    void LoadActivityShop(const json::value& value);
    void LoadUserPlan(const json::value& value);
    void LoadUserBank(const json::value& value);
    void LoadUserActivityAction(const json::value& value);
    /// Loads the descriptions of the activities that the server offers.
    void LoadBaseList(const json::value& value);
    /// Loads the running plans. Those that are missing from the new list have ended.
    void LoadBasePlan(const json::value& value);

    const std::vector<Ptr<User_activity>>& GetDataAll() const { return queue.All(); }
    /// Returns the record with the sum of recharges, or with the sum of what was spent.
    Ptr<User_activity> GetDataBuyType(bool isRecharge) const;
    /// Returns the player's record of an activity or, from the functions below, of an activity's shop and of a plan.
    Ptr<User_activity> GetSection(int32_t id) const { return queue.Find(id); }
    Ptr<User_activityShop> GetUserShop(int32_t aid) const;
    Ptr<User_plan> GetUserPlan(int32_t pid) const { return userPlan.Find(pid); }

    // Whether a reward is ready, which shows a red dot on the activity's button.
    /// Returns whether the bank has something to collect: a day of the long deposit has come, or the night of the short one is over.
    bool GetBankPrize() const;
    bool IsPlanCanGetPrize(int32_t pid) const;
    /// Returns whether a prize can be collected for the sum that the player has recharged or, if `isRecharge` is false, spent.
    bool tipRedPointForSum(bool isRecharge);
    /// Returns whether a meal, which gives stamina, can be collected now.
    bool GetActionStatus();

    Signal<> onValueChanged, onValueChangedUserPlan, OnBasePlanGet;
    Signal<> onActionChanged, onBankChanged; // the free stamina of the day changed; the deposits in the bank changed
    Signal<Ptr<Base_plan>> OnRemoveOldPlan, OnAddNewPlan;

    RecordList<User_activity> queue;
    RecordList<User_plan> userPlan;
    std::vector<Ptr<Base_activityShop>> baseActShop;
    RecordList<User_activityShop> userActShop;
    Ptr<User_activityBank> userBank;
    Ptr<User_activityAction> userActivityAction;
    RecordList<Base_activity> baseActivList;
    RecordList<Base_plan> listPlan;
    /// When the bank activity ends, in server seconds; 0 when there is none.
    int32_t bankTime = 0;
    /// Number of days after the account's creation during which activities for new players are offered.
    int32_t newActivDays = -1;
    bool inSignActivity = false;

private:
    std::vector<int32_t> listnewPlan;
    CachedTable<Base_activity> activities_ { "base_activity" };
    CachedTable<Base_activitySum> sums_ { "base_activity_sum" };
};
