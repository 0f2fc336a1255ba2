#include "features/activities/model/treasure.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/records.h"
#include "data/activities/rows.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/texts/language.h"
#include "features/activities/model/activitytreasure.h"
#include "features/activities/model/activitytreasurelog.h"
#include "features/activities/model/plantreasure.h"
#include "features/activities/model/plantreasurelog.h"
#include "game/singleton.h"
#include "platform/ui/richtext.h"
#include "platform/values/numbers.h"

Treasure::Treasure(Ptr<Base_plan> plan)
    : plan_(std::move(plan))
{
}

int32_t Treasure::Pid() const { return plan_ ? plan_->id : HallPlan; }

/// Calls `use` for each throw in the table, which is another one for the activity hall than for plans.
template <class Use>
void Treasure::ForEachThrow(Use use) const
{
    const auto useAll = [&](const auto& rows) {
        for (const auto& row : rows)
            use(TreasureThrow { row->num, row->cost, row->obtain });
    };
    if (plan_)
        useAll(Rows<Base_plan_treasure>().All());
    else
        useAll(Rows<Base_activityTreasure>().All());
}

std::optional<int32_t> Treasure::Thrown() const
{
    const auto of = [](const auto& record) { return record ? std::optional(record->num) : std::nullopt; };
    return plan_ ? of(DataPort::activityYY->planTreasure->GetUserOne(plan_->id)) : of(DataPort::activityTreasure->GetUserOne());
}

int32_t Treasure::Most() const
{
    int32_t most = 0;
    ForEachThrow([&](const TreasureThrow& each) { most = std::max(most, each.num); });
    return most;
}

std::optional<TreasureThrow> Treasure::Next() const
{
    std::optional<TreasureThrow> next;
    ForEachThrow([&, num = Thrown().value_or(0) + 1](const TreasureThrow& each) {
        if (each.num == num)
            next = each;
    });
    return next;
}

int32_t Treasure::TimeLeft() const
{
    if (plan_)
        return values::ParseInt(plan_->time_e) - Singleton::Instance()->curServerTime();
    const auto record = DataPort::activityTreasure->GetUserOne();
    return record ? record->ETNow : -1;
}

std::string Treasure::LatestText() const
{
    // "{0} has just won {1} pearls."
    const auto text = [](const auto& entry) { return M::Language::DebugGet(9144, { Escaped(entry->name), entry->content }); };
    if (plan_) {
        const auto entry = DataPort::activityYY->planTreasureLog->GetLatest(plan_->id);
        return entry ? text(entry) : "";
    }
    const auto& log = DataPort::activityTreasureLog->GetDataAll();
    return log.empty() ? "" : text(log[0]);
}

json::object Treasure::ThrowParameters() const { return plan_ ? json::object { { "pid", plan_->id } } : json::object(); }
