#include "features/activities/server/plans.h"

#include "data/dots/redtype.h"
#include "features/activities/server/calendar.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/greeting.h"
#include "servers/reds.h"

#include <map>

// The plans (events that run for some days), and the requests that all kinds of plans have in common.

namespace server {

namespace {

std::map<PlanType, PlanKind::Parts>& Kinds()
{
    static std::map<PlanType, PlanKind::Parts> kinds;
    return kinds;
}

/// Returns the player's running plans, as they are sent to the client.
json::array& Rows(Player& player) { return values::AsList(player.Notes("plans")["rows"]); }

int64_t End(const json::object& plan) { return values::ParseInt(plan.at("time_e").as_string()); }

PlanType TypeOf(const json::object& plan) { return PlanType(plan.at("type").to_number<int32_t>()); }

/// Starts a plan. Its id contains the number of the round, so that records of earlier rounds don't count for it.
json::object Begin(Player& player, PlanType type, const PlanKind::Parts& kind)
{
    json::value& rounds = player.Notes("plans")["rounds"];
    json::value& round = values::AsObject(rounds)[std::to_string(int32_t(type))];
    round = round.is_int64() ? round.get_int64() + 1 : 1;
    const int64_t id = int64_t(type) * 100 + round.get_int64() % 100, end = player.DayZero() + int64_t(kind.days) * 86'400;
    json::object plan { { "id", id }, { "o", int32_t(type) }, { "type", int32_t(type) }, { "name", "" }, { "property", "" },
        { "prize", "" }, { "time_s", std::to_string(player.DayZero()) }, { "time_e", std::to_string(end) }, { "notime", 0 }, { "info", "" },
        { "status", 0 }, { "pic", 1 }, { "btn", 0 }, { "red", false } };
    json::object record { { "pid", id }, { "gets", "" }, { "sum", 0 }, { "ET", end }, { "typeName", "" }, { "sumNote", "" },
        { "property", "" }, { "info", "" } };
    if (kind.begin)
        kind.begin(player, plan, record);
    player.Add("user_plan", std::move(record));
    return plan;
}

/// Ends a plan: its kind sends the prizes that weren't claimed, and the player's record of it is deleted.
void Finish(Player& player, const PlanKind::Parts& kind, json::object plan)
{
    const int64_t id = plan.at("id").to_number<int64_t>();
    if (kind.end)
        kind.end(player, plan, PlanRecord(player, id));
    player.Remove("user_plan", id, "pid");
}

/// Updates a plan and the player's record of it before they are sent.
void Update(Player& player, const PlanKind::Parts& kind, json::object& plan)
{
    json::object& record = PlanRecord(player, plan.at("id").to_number<int64_t>());
    plan["name"] = Say(kind.name);
    record["info"] = Say(kind.info);
    if (kind.update)
        kind.update(player, plan, record);
}

/// Returns the latest plan of a type, which may be over, or an empty object.
json::object Latest(Player& player, PlanType type)
{
    json::array& rows = Rows(player);
    const auto found = std::ranges::find(rows, type, [](const json::value& row) { return TypeOf(row.as_object()); });
    return found == rows.end() ? json::object() : found->as_object();
}

/// Ends plans whose time is over, starts the next round of each, and updates the others.
void Renew(Player& player)
{
    json::array running;
    for (const auto& [type, kind] : Kinds()) {
        json::object plan = Latest(player, type);
        if (!plan.empty() && End(plan) <= player.Now())
            Finish(player, kind, std::exchange(plan, {}));
        if (plan.empty())
            plan = Begin(player, type, kind);
        Update(player, kind, plan);
        running.push_back(std::move(plan));
    }
    Rows(player) = std::move(running);
}

/// Starts and ends plans at midnight, since actions on a plan's first day count even if the client hasn't requested the plans yet.
const Daily newDay("plans", After { "disc", "eggs", "plans.sums", "wheel" }, [](Player& player) {
    if (!player.IsResident())
        Renew(player);
});

/// The red dot for plans: counts those with a prize that can be claimed.
const News prizes(RedMessage::RedNodeType::Plan, [](Player& player) -> int64_t {
    int64_t waiting = 0;
    for (json::value& row : Rows(player)) {
        json::object& plan = row.as_object();
        if (player.Now() >= End(plan))
            continue;
        Update(player, Kinds().at(TypeOf(plan)), plan);
        waiting += plan.at("status") == 1;
    }
    return waiting;
});

/// Adds to a reply how long the activity hall and its bank are open, and that the monthly sign-in is running.
void TellSeason(Player& player, json::object& reply)
{
    reply["newActivityDays"] = LastDayOf(player);
    reply["banktime"] = SeasonEnd(player);
    reply["inSignActivity"] = true;
}

const Greeting season(TellSeason);

const Answers answers {
    { "Plan.getData", "",
        [](Player& player, const json::object&) -> json::object {
            Renew(player);
            json::object reply { { "list", Rows(player) } };
            TellSeason(player, reply);
            return reply;
        } },
    { "Plan.get", "pid number",
        [](Player& player, const json::object& params) -> json::object {
            const int64_t pid = params.at("pid").to_number<int64_t>();
            json::object& plan = PlanRow(player, pid);
            const PlanKind::Parts& kind = Kinds().at(TypeOf(plan));
            Update(player, kind, plan);
            json::object reply = kind.get ? kind.get(player, int32_t(pid)) : json::object();
            reply["user_plan"] = PlanRecord(player, pid);
            return reply;
        } },
};

}

PlanKind::PlanKind(PlanType type, Parts parts)
{
    if (!Kinds().emplace(type, std::move(parts)).second)
        throw std::logic_error("two kinds of plans of type " + std::to_string(int32_t(type)));
}

json::object& PlanRow(Player& player, int64_t pid)
{
    for (json::value& row : Rows(player))
        if (row.as_object().at("id").to_number<int64_t>() == pid && player.Now() < End(row.as_object()))
            return row.as_object();
    throw Refusal({ "This event is over.", "活动已结束" });
}

json::object& RunningPlan(Player& player, const json::object& params, PlanType type)
{
    json::object& plan = PlanRow(player, params.at("pid").to_number<int64_t>());
    if (TypeOf(plan) != type)
        throw Refusal({ "This event has changed.", "该活动已变更，请重新打开" });
    return plan;
}

json::object& PlanRecord(Player& player, int64_t pid) { return player.Row("user_plan", pid, "pid"); }

json::object* RunningRecord(Player& player, PlanType type)
{
    for (json::value& row : Rows(player)) {
        const json::object& plan = row.as_object();
        if (TypeOf(plan) == type && player.Now() < End(plan))
            return &PlanRecord(player, plan.at("id").to_number<int64_t>());
    }
    return nullptr;
}

}
