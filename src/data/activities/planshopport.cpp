/*
 * Keeps the articles of all plan shops in one sorted list, and the player's purchases in a
 * separate list for each plan. Articles should be loaded before purchases, because a purchase
 * record looks up its article while it is being filled.
 */
#include "data/activities/planshopport.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/base/dataport.h"
#include "net/replykeys.h"
#include "platform/values/convert.h"

static const bool registered = PlanPort<Port_PlanShop>::Register()
    && OnReplyKey("base_plan_shop", [](const json::value& rows, auto&) { DataPort::activityYY->planShop->LoadShopBase(rows); })
    && OnReplyKey("user_plan_shop", [](const json::value& rows, auto&) { DataPort::activityYY->planShop->LoadActivityShop(rows); });

void Port_PlanShop::LoadShopBase(const json::value& rows)
{
    // Cleared before the check, so a reply that is not an array empties the shop.
    baseActShop.clear();
    if (rows.is_array())
        ForEachRow(rows, [this](const json::object& row) { baseActShop.push_back(NewRecord<Base_planShop>(row)); });
    // Pairs compare the type first: type 1 with id 9 comes before type 2 with id 3.
    std::ranges::stable_sort(baseActShop, {}, [](const auto& row) { return std::pair(row->type, row->id); });
}

void Port_PlanShop::LoadActivityShop(const json::value& rows)
{
    ForEachRow(rows, [this](const json::object& row) { dicUserActShop[values::Int(row.at("pid"))].Load(row); });
}

Ptr<User_planShop> Port_PlanShop::GetUserShop(int32_t pid, int32_t aid) const
{
    const RecordList<User_planShop>* bought = dicUserActShop.Find(pid);
    if (!bought)
        return nullptr;
    const auto found = std::ranges::find_if(*bought, [&](const auto& record) { return record->aid == aid; });
    return found == bought->end() ? nullptr : *found;
}

void Port_PlanShop::Destroy()
{
    baseActShop.clear();
    // The records let go of their articles first, so that a record still held elsewhere doesn't
    // keep an old article.
    for (const auto& [pid, bought] : dicUserActShop) {
        for (const auto& record : bought)
            record->baseData = nullptr;
    }
    dicUserActShop.Clear();
}
