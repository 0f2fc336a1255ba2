#include "features/activities/model/exchangedata.h"

#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

void ExchangeActivityData::LoadBaseData(const Ptr<Base_plan>& plan)
{
    ClearBaseData();
    bp = plan;
    const std::vector<std::string> lines = values::Split(plan->property, '\n');
    if (lines.empty())
        return;
    loadPic = values::Entry(lines[0], 0, '#');
    info = values::Entry(lines[0], 1, '#');
    for (size_t i = 1; i < lines.size(); ++i) {
        const auto entry = listBaseExchangeAct.emplace_back(New<Base_ExchangeActivity>());
        entry->pid = pid;
        entry->left = values::Entry(lines[i], 0, '#');
        entry->right = values::Entry(lines[i], 1, '#');
        entry->times = values::ParseInt(values::Entry(lines[i], 2, '#'));
        entry->index = static_cast<int32_t>(i - 1);
    }
}

void ExchangeActivityData::LoadUserData(const json::object& row)
{
    if (!userData)
        userData = NewRecord<User_plan_Exchange>(row);
    else
        userData->SetData(row);
}

void ExchangeActivityData::ClearBaseData()
{
    listBaseExchangeAct.clear();
    loadPic.clear();
    info.clear();
}
