#include "features/activities/model/plansnatch.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"

static const bool registered = PlanPort<Port_PlanSnatch>::Register() && PlanPort<Port_PlanSnatchLog>::Register()
    && LoadsPlan("user_snatch", &Port_ActivityYY::planSnatch, &Port_PlanSnatch::LoadUserSnatch)
    && LoadsPlan("user_plan_snatch", &Port_ActivityYY::planSnatch, &Port_PlanSnatch::Load)
    && LoadsPlan("user_plan_snatch_log", &Port_ActivityYY::planSnatchLog, &Port_PlanSnatchLog::Load)
    && LoadsPlan("my_plan_snatch_log", &Port_ActivityYY::planSnatchLog, &Port_PlanSnatchLog::LoadMy);

void Port_PlanSnatch::Load(const json::value& value)
{
    ForEachRow(
        value, [this](const json::object& row) { Refresh(draws_[{ values::Int(row.at("pid")), values::Int(row.at("snid")) }], row); });
    onValueChanged();
}

void Port_PlanSnatch::LoadUserSnatch(const json::value& value)
{
    if (!value.is_null())
        Refresh(userSnatch, value);
}

Ptr<User_Plan_Snatch> Port_PlanSnatch::GetDataBuyID(int32_t pid, int32_t snid) const
{
    const auto draw = draws_.find({ pid, snid });
    return draw == draws_.end() ? nullptr : draw->second;
}

void Port_PlanSnatch::Destroy()
{
    draws_.clear();
    userSnatch = nullptr;
}

/// Adds the entries to the logs of their plans and keeps the ten newest of each.
void Port_PlanSnatchLog::LoadInto(Logs& logs, const json::value& value)
{
    ForEachRow(value, [&](const json::object& row) {
        Log& log = logs[values::Int(row.at("pid"))];
        log.Load(row);
        log.Sort([](const auto& a, const auto& b) { return a->id > b->id; });
        while (log.size() > 10)
            log.Remove(log.All().back()->id);
    });
    onValueChanged();
}

void Port_PlanSnatchLog::Destroy()
{
    all_.clear();
    my_.clear();
    onValueChanged.RemoveAll();
}
