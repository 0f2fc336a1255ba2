#pragma once

#include "data/base/port.h"

#include <map>

class ExchangeActivityData;
struct Base_ExchangeActivity;
struct Base_plan;
struct User_plan_Exchange;
struct User_plan_ExchangeData;

/// Activities in which the player exchanges items for others. Each belongs to a plan (an activity for a limited time), which says when it
/// runs. `pid` is the id of the plan.
class Port_ExchangeActivity : public Port {
public:
    void LoadBaseData(const Ptr<Base_plan>& plan);
    void LoadUserActData(const json::value& value);

    /// Returns the data of a plan and creates it at the first call.
    Ptr<ExchangeActivityData> GetExchangeActivitData(int32_t pid);
    Ptr<User_plan_Exchange> GetUserPlanExchange(int32_t pid);
    Ptr<User_plan_ExchangeData> GetUserPlanExchangeData(int32_t pid, int32_t index);
    const std::vector<Ptr<Base_ExchangeActivity>>& GetListBaseExchangeData(int32_t pid);
    Ptr<Base_ExchangeActivity> GetBaseExchangeData(int32_t pid, int32_t index);

    /// Returns whether the player has the items to give away.
    bool IsMatEnough(const Base_ExchangeActivity& entry) const;
    /// Returns whether the player may use the offer again.
    bool IsCanExchange(const Base_ExchangeActivity& entry);
    /// Like IsCanExchange, but returns false until the player's data has arrived, unless the offer can be used any number of times.
    bool IsHavetTimes(const Base_ExchangeActivity& entry);
    /// Returns the red-dot marks of all offers ("0" or "1", separated by commas) after switching the mark of one offer. An offer without a
    /// mark counts as marked. Returns an empty text until the player's record has arrived.
    std::string SetRedStatus(int32_t pid, int32_t index);
    void Destroy() override;

private:
    std::map<int32_t, Ptr<ExchangeActivityData>> dicExchange;
};
