#pragma once

#include "data/ports/port.h"

#include <map>

class ExchangeActivityData;
struct Base_ExchangeActivity;
struct Base_plan;
struct User_plan_Exchange;
struct User_plan_ExchangeData;

/// Exchanges of things, by plan.
class Port_ExchangeActivity : public Port {
public:
    void LoadBaseData(const Ptr<Base_plan>& plan);
    void LoadUserActData(const json::value& value);

    /// Returns the data of a plan, which is made when it is first asked for.
    Ptr<ExchangeActivityData> GetExchangeActivitData(int32_t pid);
    Ptr<User_plan_Exchange> GetUserPlanExchange(int32_t pid);
    Ptr<User_plan_ExchangeData> GetUserPlanExchangeData(int32_t pid, int32_t index);
    const std::vector<Ptr<Base_ExchangeActivity>>& GetListBaseExchangeData(int32_t pid);
    Ptr<Base_ExchangeActivity> GetBaseExchangeData(int32_t pid, int32_t index);

    bool IsMatEnough(const Base_ExchangeActivity& entry) const;
    bool IsCanExchange(const Base_ExchangeActivity& entry);
    /// As IsCanExchange, but false before the player's data has come.
    bool IsHavetTimes(const Base_ExchangeActivity& entry);
    /// Returns the marks of all offers with this one switched. An offer without a mark counts as marked. Empty before the player's
    /// record has come.
    std::string SetRedStatus(int32_t pid, int32_t index);
    void Destroy() override;

private:
    std::map<int32_t, Ptr<ExchangeActivityData>> dicExchange;
};
