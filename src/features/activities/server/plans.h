#pragma once

#include "features/activities/model/activitytypes.h"
#include "platform/data.h"
#include "servers/game.h"

#include <functional>

namespace server {

/// A kind of plan that the local server runs: one at a time for each player, and when it has ended, the next one.
///
///     static const server::PlanKind wheel { PlanType::P8_LuckySpin,
///         { .name = { "Lucky Wheel", "幸运转盘" }, .begin = [](Player& player, json::object& plan, json::object& record) {
///             record["property"] = "...";
///         } } };
struct PlanKind {
    struct Parts {
        int32_t days = 7; // how long it runs
        Words name, info; // info: the explanation in the player's record
        /// Fills the new row of "base_plan", and the player's record of it ("user_plan"). "id", "pid", "type", "o" (the order in
        /// the menu), "time_s" and "time_e" are there already; all other members are empty, 0 or false. May be empty.
        std::function<void(Player& player, json::object& plan, json::object& record)> begin;
        /// Updates the row of the plan and the player's record before they are sent, such as `plan["status"] = 1` while a prize can be
        /// collected.
        std::function<void(Player& player, json::object& plan, json::object& record)> update;
        /// Called when the plan is over, before the next one begins. It should send prizes that were earned but not claimed.
        std::function<void(Player& player, json::object& plan, json::object& record)> end;
        /// Returns what the reply to "Plan.get" contains besides the player's record.
        std::function<json::object(Player& player, int32_t pid)> get;
    };
    PlanKind(PlanType type, Parts parts);
};

/// Returns the row of a running plan. Throws a Refusal if the plan is over or doesn't exist.
json::object& PlanRow(Player& player, int64_t pid);
/// Returns the running plan with the "pid" of a request. Throws a Refusal if it isn't running or has another type.
json::object& RunningPlan(Player& player, const json::object& params, PlanType type);
/// Returns the player's record of a plan.
json::object& PlanRecord(Player& player, int64_t pid);
/// Returns the record of the running plan of a type, or null while none runs.
json::object* RunningRecord(Player& player, PlanType type);

}
