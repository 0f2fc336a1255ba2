#include "features/activities/server/plans.h"

#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "servers/game.h"

// The plans that count something, such as pearls bought or days in the game, and give a prize at each threshold.

namespace {

using server::Player;

enum class Counts { Recharged, Spent, Logins, LoginsInARow };

struct Line {
    int32_t threshold;
    const char *prize, *title;
};

struct SumPlan {
    PlanType type;
    Counts counts;
    bool isDaily; // it begins anew each day
    bool isByDay; // a day counts once, however much is bought or spent
    const char *name, *info, *unit;
    std::vector<Line> lines;
};

const std::vector<SumPlan>& Plans()
{
    static const std::vector<SumPlan> plans {
        { PlanType::P1_CostMoney, Counts::Recharged, false, false, "Patrons of the Lantern",
            "Every pearl that you buy this week counts. Each step has its thanks.", "Pearls bought",
            { { 60, "gold:20000,i_1218:1", "A first spark" }, { 300, "i_1219:2,gold:50000", "A steady flame" },
                { 980, "i_1219:5,i_1045:30", "A light on the quay" }, { 3280, "i_1219:10,i_1045:80", "The great beacon" } } },
        { PlanType::P2_CostSpar, Counts::Spent, false, false, "Open Hands",
            "Spend pearls wherever you like. The harbour guild pays some of it back.", "Pearls spent",
            { { 50, "gold:10000,i_1001:3", "Small change" }, { 200, "i_1218:2,gold:30000", "A good customer" },
                { 600, "i_1219:3,i_1012:10", "Known by name" }, { 1500, "i_1219:8,i_1045:50", "A table by the window" } } },
        { PlanType::P3_LoginIn, Counts::Logins, false, true, "Seven Lamps", "Come by on seven days, and light a lamp each time.", "Days",
            { { 1, "gold:5000,i_1000:5", "The first lamp" }, { 2, "spar:20", "The second lamp" }, { 3, "i_1218:1", "The third lamp" },
                { 5, "i_1045:20", "The fifth lamp" }, { 7, "i_1219:2,spar:50", "The last lamp" } } },
        { PlanType::P7_DayCost, Counts::Recharged, true, false, "Catch of the Day",
            "What you buy today has an extra today. Tomorrow it starts anew.", "Pearls bought today",
            { { 60, "i_1001:5,gold:10000", "A small net" }, { 300, "i_1218:2,i_1012:5", "A full net" } } },
        { PlanType::P9_Logining, Counts::LoginsInARow, false, true, "Evenings at the Quay",
            "Come by day after day. Whoever misses one begins again.", "Days in a row",
            { { 2, "gold:10000,i_1000:5", "Two evenings" }, { 4, "i_1218:2,spar:20", "Four evenings" },
                { 6, "i_1219:3,i_1045:20", "Six evenings" } } },
        { PlanType::P10_Costing, Counts::Spent, true, false, "Market Day",
            "Spend pearls today, and the stalls add something. Tomorrow it starts anew.", "Pearls spent today",
            { { 20, "gold:5000,i_1000:3", "A stroll" }, { 100, "i_1001:5,i_1218:1", "Two full bags" },
                { 300, "i_1219:1,i_1045:10", "A porter, please" } } },
        { PlanType::P14_AddUpCost, Counts::Recharged, false, true, "Loyal Patrons", "Any purchase of pearls counts for its day.",
            "Days with a purchase",
            { { 1, "i_1218:1,gold:10000", "One day" }, { 3, "i_1219:2,gold:30000", "Three days" },
                { 5, "i_1219:5,i_1045:30", "Five days" } } },
        { PlanType::P15_AddUpCostDay, Counts::Spent, false, true, "A Regular", "Any pearl that you spend counts for its day.",
            "Days with spending",
            { { 1, "gold:5000,i_1001:2", "One day" }, { 3, "i_1218:1,gold:20000", "Three days" },
                { 5, "i_1218:3,i_1045:15", "Five days" } } },
    };
    return plans;
}

const SumPlan& PlanOf(PlanType type) { return *std::ranges::find(Plans(), type, &SumPlan::type); }

std::string Nothing(const SumPlan& plan)
{
    std::string text;
    for (size_t i = 0; i < plan.lines.size(); ++i)
        text += i == 0 ? "0" : ",0";
    return text;
}

/// The states of the lines: not reached, to be collected, collected.
std::vector<std::string> States(const SumPlan& plan, const json::object& record)
{
    std::vector<std::string> states = values::SplitAll(record.at("gets").as_string());
    states.resize(plan.lines.size(), "0");
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i] == "0" && record.at("sum").to_number<int64_t>() >= plan.lines[i].threshold)
            states[i] = "1";
    return states;
}

void Update(json::object& row, json::object& record)
{
    const SumPlan& plan = PlanOf(PlanType(row.at("type").to_number<int32_t>()));
    const std::vector<std::string> states = States(plan, record);
    record["gets"] = values::Join(states);
    record["sumNote"] = fmt::format("{}:{}", plan.unit, record.at("sum").to_number<int64_t>());
    row["status"] = std::ranges::find(states, "1") != states.end() ? 1 : 0;
}

void Begin(const SumPlan& plan, json::object& row, json::object& record)
{
    std::string lines;
    for (const auto& [threshold, prize, title] : plan.lines)
        lines += fmt::format("{}{}#{}#{}", lines.empty() ? "" : "\n", threshold, prize, title);
    row["name"] = plan.name;
    row["btn"] = plan.counts == Counts::Recharged ? 1 : 0;
    record["info"] = plan.info;
    record["property"] = lines;
    record["gets"] = Nothing(plan);
    record["sum"] = plan.counts == Counts::Logins || plan.counts == Counts::LoginsInARow ? 1 : 0;
}

struct Registered {
    Registered()
    {
        for (const SumPlan& plan : Plans())
            kinds.push_back({ plan.type,
                { .begin =
                        [&plan](Player& player, json::object& row, json::object& record) {
                            player.Notes("planDays")["login"] = player.DayZero();
                            Begin(plan, row, record);
                        },
                    .update = [](Player&, json::object& row, json::object& record) { Update(row, record); } } });
    }
    std::vector<server::PlanKind> kinds;
} const registered;

/// Its packs are for sale in the shop (see purchaseserver.cpp).
const server::PlanKind limitedGifts { PlanType::P17_LimitGift,
    { .begin = [](Player&, json::object& plan, json::object&) { plan["name"] = "Star offers"; } } };

/// Whether this is the first time today.
bool IsFirstToday(Player& player, PlanType type)
{
    json::object& days = player.Notes("planDays");
    const std::string key = std::to_string(int32_t(type));
    const int64_t today = player.DayZero();
    const bool isFirst = !days.contains(key) || days.at(key) != today;
    days[key] = today;
    return isFirst;
}

void Count(Player& player, Counts what, int64_t number)
{
    for (const SumPlan& plan : Plans()) {
        if (plan.counts != what)
            continue;
        json::object* record = server::RunningRecord(player, plan.type);
        if (record && (!plan.isByDay || IsFirstToday(player, plan.type)))
            (*record)["sum"] = record->at("sum").to_number<int64_t>() + (plan.isByDay ? 1 : number);
    }
}

const server::Watch recharges("recharge", [](Player& player, const server::Deed& deed) { Count(player, Counts::Recharged, deed.count); });
const server::Watch spending("spend spar", [](Player& player, const server::Deed& deed) { Count(player, Counts::Spent, deed.count); });

const server::Daily days("plans", [](Player& player) {
    for (const SumPlan& plan : Plans()) {
        json::object* record = plan.isDaily ? server::RunningRecord(player, plan.type) : nullptr;
        if (record) {
            (*record)["sum"] = 0;
            (*record)["gets"] = Nothing(plan);
        }
    }
    json::value& last = player.Notes("planDays")["login"];
    if (json::object* record = last == player.DayZero() - 86'400 ? nullptr : server::RunningRecord(player, PlanType::P9_Logining))
        (*record)["sum"] = 0;
    last = player.DayZero();
    Count(player, Counts::Logins, 1);
    Count(player, Counts::LoginsInARow, 1);
});

const server::Answers answers {
    { "Plan.getPrize",
        [](Player& player, const json::object& params) -> json::object {
            const int64_t pid = params.at("pid").to_number<int64_t>();
            const auto type = PlanType(server::PlanRow(player, pid).at("type").to_number<int32_t>());
            const auto plan = std::ranges::find(Plans(), type, &SumPlan::type);
            if (plan == Plans().end())
                throw server::Refusal("This event gives no such prizes.");
            json::object& record = server::PlanRecord(player, pid);
            std::vector<std::string> states = States(*plan, record);
            const auto line = static_cast<size_t>(params.at("lid").to_number<int64_t>() - 1);
            if (line >= states.size() || states[line] != "1")
                throw server::Refusal("There is nothing to collect here.");
            states[line] = "2";
            record["gets"] = values::Join(states);
            const std::string awards = player.Give(plan->lines[line].prize);
            return { { "addWards", awards }, { "show_awards", awards } };
        } },
};

}
