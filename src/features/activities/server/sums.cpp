#include "features/activities/server/plans.h"

#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "servers/game.h"
#include "servers/unclaimed.h"

// The plans that count something, such as pearls bought or days played, and give prizes for reaching certain numbers.

namespace {

using server::Player;

enum class Counts { Recharged, Spent, Logins, LoginsInARow };

struct Line {
    int32_t threshold;
    const char* prize;
    server::Words title;
};

struct SumPlan {
    PlanType type;
    Counts counts;
    bool isDaily; // the count starts again each day
    bool isByDay; // a day counts as 1, whatever the player has done on it
    server::Words name, info, unit;
    std::vector<Line> lines;
};

/// Returns the plans that reward purchases, expenses or logins step by step.
const std::vector<SumPlan>& Plans()
{
    // In each entry, the two flags are `isDaily` and `isByDay`.
    static const std::vector<SumPlan> plans {
        { PlanType::P1_CostMoney, Counts::Recharged, false, false, { "Patrons of the Lantern", "灯火赞助人" },
            { "Every pearl that you buy this week counts, and each step has its reward.",
                "本周购买的每颗明珠都会累计，每达一档即可领取谢礼。" },
            { "Pearls bought", "累计充值" },
            { { 60, "gold:20000,i_1218:1", { "A first spark", "星星之火" } },
                { 300, "i_1219:2,gold:50000", { "A steady flame", "长明之焰" } },
                { 680, "i_1219:5,i_1045:30", { "A light on the quay", "码头明灯" } },
                { 1280, "i_1219:10,i_1045:80", { "The great beacon", "巨型灯塔" } } } },
        { PlanType::P2_CostSpar, Counts::Spent, false, false, { "Spending rewards", "累计消费" },
            { "Spend pearls wherever you like. The harbour guild pays some of it back.", "无论在哪里消费明珠，港口公会都会返还一部分。" },
            { "Pearls spent", "累计消费" },
            { { 50, "gold:10000,i_1001:3", { "Small change", "零钱" } }, { 200, "i_1218:2,gold:30000", { "A good customer", "好主顾" } },
                { 600, "i_1219:3,i_1012:10", { "Known by name", "熟客" } },
                { 1500, "i_1219:8,i_1045:50", { "A table by the window", "窗边雅座" } } } },
        { PlanType::P3_LoginIn, Counts::Logins, false, true, { "Seven Lamps", "七盏灯" },
            { "Come by on seven days, and light a lamp each time.", "累计登录七天，每天点亮一盏灯。" }, { "Days", "累计天数" },
            { { 1, "gold:5000,i_1000:5", { "The first lamp", "第一盏灯" } }, { 2, "spar:20", { "The second lamp", "第二盏灯" } },
                { 3, "i_1218:1", { "The third lamp", "第三盏灯" } }, { 5, "i_1045:20", { "The fifth lamp", "第五盏灯" } },
                { 7, "i_1219:2,spar:50", { "The last lamp", "最后一盏灯" } } } },
        { PlanType::P7_DayCost, Counts::Recharged, true, false, { "Catch of the Day", "今日渔获" },
            { "Buy pearls today, and get something extra. It starts again tomorrow.", "今日充值可得额外奖励，次日重新累计。" },
            { "Pearls bought today", "今日充值" },
            { { 60, "i_1001:5,gold:10000", { "A small net", "小渔网" } }, { 300, "i_1218:2,i_1012:5", { "A full net", "满载而归" } } } },
        { PlanType::P9_Logining, Counts::LoginsInARow, false, true, { "Evenings at the Quay", "码头之夜" },
            { "Come by every day. If you miss one, you begin again.", "连续登录领取奖励，中断后重新累计。" },
            { "Days in a row", "连续天数" },
            { { 2, "gold:10000,i_1000:5", { "Two evenings", "两夜" } }, { 4, "i_1218:2,spar:20", { "Four evenings", "四夜" } },
                { 6, "i_1219:3,i_1045:20", { "Six evenings", "六夜" } } } },
        { PlanType::P10_Costing, Counts::Spent, true, false, { "Market Day", "集市日" },
            { "Spend pearls today, and the stalls add something. It starts again tomorrow.", "今日消费明珠可得摊主赠礼，次日重新累计。" },
            { "Pearls spent today", "今日消费" },
            { { 20, "gold:5000,i_1000:3", { "A stroll", "随便逛逛" } }, { 100, "i_1001:5,i_1218:1", { "Two full bags", "满满两袋" } },
                { 300, "i_1219:1,i_1045:10", { "A porter, please", "请个脚夫" } } } },
        { PlanType::P14_AddUpCost, Counts::Recharged, false, true, { "Loyal Patrons", "忠实赞助人" },
            { "Every day on which you buy pearls counts.", "当天只要充值，就计入一天。" }, { "Days with a purchase", "充值天数" },
            { { 1, "i_1218:1,gold:10000", { "One day", "一天" } }, { 3, "i_1219:2,gold:30000", { "Three days", "三天" } },
                { 5, "i_1219:5,i_1045:30", { "Five days", "五天" } } } },
        { PlanType::P15_AddUpCostDay, Counts::Spent, false, true, { "A Regular", "常客" },
            { "Every day on which you spend pearls counts.", "当天只要消费明珠，就计入一天。" }, { "Days with spending", "消费天数" },
            { { 1, "gold:5000,i_1001:2", { "One day", "一天" } }, { 3, "i_1218:1,gold:20000", { "Three days", "三天" } },
                { 5, "i_1218:3,i_1045:15", { "Five days", "五天" } } } },
    };
    return plans;
}

const SumPlan& PlanOf(PlanType type) { return *std::ranges::find(Plans(), type, &SumPlan::type); }

/// Returns the state of each prize: "0" not reached, "1" can be claimed, "2" claimed.
std::vector<std::string> States(const SumPlan& plan, const json::object& record)
{
    std::vector<std::string> states = values::SplitAll(record.at("gets").as_string());
    states.resize(plan.lines.size(), "0");
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i] == "0" && record.at("sum").to_number<int64_t>() >= plan.lines[i].threshold)
            states[i] = "1";
    return states;
}

/// Updates the steps in the player's record, and the plan's red dot.
void Update(json::object& row, json::object& record)
{
    const SumPlan& plan = PlanOf(PlanType(row.at("type").to_number<int32_t>()));
    const std::vector<std::string> states = States(plan, record);
    std::vector<std::string> lines;
    for (const auto& [threshold, prize, title] : plan.lines)
        lines.push_back(fmt::format("{}#{}#{}", threshold, prize, server::Say(title)));
    record["property"] = values::Join(lines, "\n");
    record["gets"] = values::Join(states);
    record["sumNote"] = fmt::format("{}:{}", server::Say(plan.unit), record.at("sum").to_number<int64_t>());
    row["status"] = std::ranges::find(states, "1") != states.end() ? 1 : 0;
}

/// Prepares the player's record of a new plan. If the player has come today already, that counts as the first login.
void Begin(Player& player, const SumPlan& plan, json::object& row, json::object& record)
{
    row["btn"] = plan.counts == Counts::Recharged ? 1 : 0;
    record["gets"] = values::Zeros(plan.lines.size());
    const bool countsVisits = plan.counts == Counts::Logins || plan.counts == Counts::LoginsInARow;
    record["sum"] = countsVisits && player.CameToday() ? 1 : 0;
}

/// Sends prizes that were earned but not claimed by letter, because the plan is over or its count starts again.
void SendWaiting(Player& player, const SumPlan& plan, const json::object& record)
{
    const std::vector<std::string> states = States(plan, record);
    std::vector<std::string> prizes;
    for (size_t i = 0; i < plan.lines.size(); ++i)
        if (states[i] == "1") // can be collected
            prizes.emplace_back(plan.lines[i].prize);
    server::SendUnclaimed(player, plan.name, values::Join(prizes));
}

/// Registers a kind of plan for each entry of Plans().
struct Registered {
    Registered()
    {
        for (const SumPlan& plan : Plans())
            kinds.push_back({ plan.type,
                { .name = plan.name,
                    .info = plan.info,
                    .begin = [&plan](Player& player, json::object& row, json::object& record) { Begin(player, plan, row, record); },
                    .update = [](Player&, json::object& row, json::object& record) { Update(row, record); },
                    .end = [&plan](Player& player, json::object&, json::object& record) { SendWaiting(player, plan, record); } } });
    }
    std::vector<server::PlanKind> kinds;
} const registered;

/// The plan with gift packs. They are sold in the shop (see features/shop/server/purchases.cpp).
const server::PlanKind limitedGifts { PlanType::P17_LimitGift, { .name = { "Special offers", "限时礼包" } } };

/// Returns true at the first call for this type on each day.
bool IsFirstToday(Player& player, PlanType type)
{
    json::object& days = player.Notes("planDays");
    const std::string key = std::to_string(int32_t(type));
    const int64_t today = player.DayZero();
    const bool isFirst = !days.contains(key) || days.at(key) != today;
    days[key] = today;
    return isFirst;
}

/// Adds a purchase, an expense or a login to all running plans that count it. Some plans count days, and so only the first one of a day.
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

/// When a day begins, resets the plans that count each day for itself. Prizes that weren't claimed are sent first.
const server::Daily days("plans.sums", [](Player& player) {
    for (const SumPlan& plan : Plans()) {
        json::object* record = plan.isDaily ? server::RunningRecord(player, plan.type) : nullptr;
        if (record) {
            SendWaiting(player, plan, *record);
            (*record)["sum"] = 0;
            (*record)["gets"] = values::Zeros(plan.lines.size());
        }
    }
});

/// Counts the first visit of a day as a login. If the player wasn't here yesterday, the days in a row start again at 1.
const server::Watch visits("visit", [](Player& player, const server::Deed&) {
    json::value& last = player.Notes("planDays")["login"];
    if (last == player.DayZero()) // versions before 2026-12-28 may have counted this visit already
        return;
    if (json::object* record = last == player.DayZero() - 86'400 ? nullptr : server::RunningRecord(player, PlanType::P9_Logining))
        (*record)["sum"] = 0;
    last = player.DayZero();
    Count(player, Counts::Logins, 1);
    Count(player, Counts::LoginsInARow, 1);
});

const server::Answers answers {
    { "Plan.getPrize", "pid number, lid number",
        [](Player& player, const json::object& params) -> json::object {
            const int64_t pid = params.at("pid").to_number<int64_t>();
            const auto type = PlanType(server::PlanRow(player, pid).at("type").to_number<int32_t>());
            const auto plan = std::ranges::find(Plans(), type, &SumPlan::type);
            if (plan == Plans().end())
                throw server::Refusal({ "This event gives no such rewards.", "该活动没有此奖励" });
            json::object& record = server::PlanRecord(player, pid);
            std::vector<std::string> states = States(*plan, record);
            const auto line = static_cast<size_t>(params.at("lid").to_number<int64_t>() - 1);
            if (line >= states.size() || states[line] != "1")
                throw server::Refusal({ "There is nothing to collect here.", "没有可领取的奖励" });
            states[line] = "2";
            record["gets"] = values::Join(states);
            const std::string awards = player.Give(plan->lines[line].prize);
            return { { "addWards", awards }, { "show_awards", awards } };
        } },
};

}
