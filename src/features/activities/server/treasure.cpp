#include "features/activities/server/calendar.h"
#include "features/activities/server/plans.h"
#include "features/activities/server/savings.h"

#include "data/activities/planrows.h"
#include "data/activities/rows.h"
#include "data/base/dbhandle.h"
#include "servers/game.h"
#include "servers/residents.h"

// The pearl basin, in the activity hall and as a plan: the player throws pearls in and gets more back. Each throw costs more than the last.

namespace {

using server::Player;

constexpr int64_t hall = 74; // the plan id that clients send for the basin of the activity hall

/// Returns the player's record for the basin of the activity hall, which is reset in each season.
json::object& Hall(Player& player)
{
    if (player.Rows("user_activity_treasure").empty())
        player.Add("user_activity_treasure", { { "num", 0 }, { "ET", 0 } });
    json::object& record = player.Rows("user_activity_treasure")[0].as_object();
    if (const int64_t end = server::SeasonEnd(player); record["ET"] != end) {
        record["ET"] = end;
        record["num"] = 0;
    }
    return record;
}

/// Returns the player's record for the basin of a plan.
json::object& OfPlan(Player& player, const json::object& plan)
{
    const int64_t pid = plan.at("id").to_number<int64_t>();
    if (!player.HasRow("user_plan_treasure", pid, "pid"))
        player.Add(
            "user_plan_treasure", { { "pid", pid }, { "num", 0 }, { "ET", std::stoll(std::string(plan.at("time_e").as_string())) } });
    return player.Row("user_plan_treasure", pid, "pid");
}

/// Returns the latest throw of any player. If there is none yet, a resident seems to have thrown.
json::object Latest(Player& player, int64_t pid)
{
    json::object& shared = player.Shared("treasure");
    if (!shared.contains(std::to_string(pid)))
        shared[std::to_string(pid)] = { { "id", 1 }, { "uid", 1 }, { "pid", pid },
            { "name", server::NameOf(player, server::firstResident) }, { "time", player.Now() - 600 }, { "content", "72" } };
    return shared[std::to_string(pid)].as_object();
}

/// Takes the price of the player's next throw, gives the prize, and stores it as the latest one that all players see.
template <class Row>
json::object Throw(Player& player, json::object& record, const char* table, int64_t pid, const char* key, const char* logKey)
{
    const int64_t num = record.at("num").to_number<int64_t>() + 1;
    for (const auto& row : DBH().SelectDB<Row>(table, "", "num")) {
        if (row->num != num)
            continue;
        record["num"] = num;
        const json::object changed = record;
        server::PutAside(player, row->cost);
        const std::string awards = player.Give(fmt::format("spar:{}", row->obtain));
        json::object entry = Latest(player, pid);
        entry["uid"] = player.Uid();
        entry["name"] = player.Record("user")["name"];
        entry["time"] = player.Now();
        entry["content"] = std::to_string(row->obtain);
        player.Shared("treasure")[std::to_string(pid)] = entry;
        return { { "addWards", awards }, { key, changed }, { logKey, entry } };
    }
    throw server::Refusal({ "No throws left.", "次数已用完" });
}

const server::Answers answers {
    { "Plan.init", "pid number",
        [](Player& player, const json::object& params) -> json::object {
            if (params.at("pid").to_number<int64_t>() == hall)
                return { { "user_activity_treasure", Hall(player) }, { "user_activity_treasure_log", Latest(player, hall) } };
            const json::object plan = server::RunningPlan(player, params, PlanType::P11_Bank);
            const int64_t pid = plan.at("id").to_number<int64_t>();
            return { { "user_plan_treasure", OfPlan(player, plan) }, { "user_plan_treasure_log", Latest(player, pid) } };
        } },
    { "Activity_treasure.Add", "",
        [](Player& player, const json::object&) -> json::object {
            return Throw<Base_activityTreasure>(
                player, Hall(player), "base_activity_treasure", hall, "user_activity_treasure", "user_activity_treasure_log");
        } },
    { "Plan.Add", "pid number",
        [](Player& player, const json::object& params) -> json::object {
            const json::object plan = server::RunningPlan(player, params, PlanType::P11_Bank);
            return Throw<Base_plan_treasure>(player, OfPlan(player, plan), "base_plan_treasure", plan.at("id").to_number<int64_t>(),
                "user_plan_treasure", "user_plan_treasure_log");
        } },
};

/// The record is created in time, because the activity hall shows the basin only to players who have one.
const server::Share basin("treasure", [](Player& player) { Hall(player); });
const server::Daily newDay("treasure", [](Player& player) { Hall(player); });

/// The player's record is removed when the plan ends, because a later plan may have the same id.
const server::PlanKind kind { PlanType::P11_Bank,
    { .name = { "Pearl Basin", "聚宝盆" }, .end = [](Player& player, json::object& plan, json::object&) {
         player.Remove("user_plan_treasure", plan.at("id").to_number<int64_t>(), "pid");
     } } };

}
