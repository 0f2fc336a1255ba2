#include "features/activities/model/exchangeactivity.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/rows.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/gems-items/port.h"
#include "features/activities/model/exchangedata.h"

static const bool registered = PlanPort<Port_ExchangeActivity>::Register()
    && LoadsPlan("user_plan_exchange", &Port_ActivityYY::exchangeActivity, &Port_ExchangeActivity::LoadUserActData);

void Port_ExchangeActivity::LoadBaseData(const Ptr<Base_plan>& plan) { GetExchangeActivitData(plan->id)->LoadBaseData(plan); }

void Port_ExchangeActivity::LoadUserActData(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { GetExchangeActivitData(values::ParsedInt(row.at("pid")))->LoadUserData(row); });
}

Ptr<ExchangeActivityData> Port_ExchangeActivity::GetExchangeActivitData(int32_t pid)
{
    auto& plan = dicExchange[pid];
    return plan ? plan : plan = New<ExchangeActivityData>(pid);
}

Ptr<User_plan_Exchange> Port_ExchangeActivity::GetUserPlanExchange(int32_t pid) { return GetExchangeActivitData(pid)->userData; }

Ptr<User_plan_ExchangeData> Port_ExchangeActivity::GetUserPlanExchangeData(int32_t pid, int32_t index)
{
    const auto user = GetUserPlanExchange(pid);
    return user ? user->GetUserPlanExchangeData(index) : nullptr;
}

const std::vector<Ptr<Base_ExchangeActivity>>& Port_ExchangeActivity::GetListBaseExchangeData(int32_t pid)
{
    return GetExchangeActivitData(pid)->listBaseExchangeAct;
}

Ptr<Base_ExchangeActivity> Port_ExchangeActivity::GetBaseExchangeData(int32_t pid, int32_t index)
{
    return First(GetListBaseExchangeData(pid), [&](const Base_ExchangeActivity& entry) { return entry.index == index; });
}

bool Port_ExchangeActivity::IsMatEnough(const Base_ExchangeActivity& entry) const
{
    return DataPort::item->GetUserIsHasNum(entry.left, /*isTip=*/false);
}

bool Port_ExchangeActivity::IsCanExchange(const Base_ExchangeActivity& entry)
{
    return !GetUserPlanExchangeData(entry.pid, entry.index) || IsHavetTimes(entry);
}

bool Port_ExchangeActivity::IsHavetTimes(const Base_ExchangeActivity& entry)
{
    const auto data = GetUserPlanExchangeData(entry.pid, entry.index);
    return entry.times == -1 || (data && entry.times > data->num);
}

std::string Port_ExchangeActivity::SetRedStatus(int32_t pid, int32_t index)
{
    const auto user = GetUserPlanExchange(pid);
    if (!user)
        return "";
    std::vector<std::string> marks = values::Split(user->status);
    marks.resize(std::max(marks.size(), GetListBaseExchangeData(pid).size()), "1");
    if (index >= 0 && static_cast<size_t>(index) < marks.size())
        marks[index] = marks[index] == "0" ? "1" : "0";
    return values::Join(marks);
}

void Port_ExchangeActivity::Destroy()
{
    for (const auto& [pid, plan] : dicExchange)
        plan->ClearBaseData();
    dicExchange.clear();
}
