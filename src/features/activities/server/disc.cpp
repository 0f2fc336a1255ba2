#include "features/activities/server/plans.h"
#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/player/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "servers/levels.h"

#include <numeric>

/// The turn disc, a betting game. The slots on which the player has bet stay marked until the player wins or the round ends.
namespace {

using server::Player;

constexpr int64_t roundSeconds = 4 * 3600;
constexpr int32_t slots = 8;
// in pearls: for the first bet of a round, the second one, and so on
constexpr std::array<int32_t, slots> prices { 10, 20, 30, 45, 60, 80, 100, 130 };

struct Prize {
    const char* award;
    int32_t quality; // the higher, the less often the pointer stops there
};
constexpr Prize pool[] { { "gold:8000", 1 }, { "i_1000:10", 1 }, { "i_1012:10", 1 }, { "i_1301:2", 2 }, { "i_1001:5", 2 },
    { "i_1045:10", 2 }, { "gold:30000", 2 }, { "i_1002:3", 3 }, { "i_1302:2", 3 }, { "i_1218:2", 3 }, { "i_706002:1", 4 },
    { "i_1303:5", 4 }, { "pf_1006:10", 4 }, { "i_1220:5", 4 }, { "i_1219:2", 5 }, { "pf_1012:10", 5 }, { "spar:100", 5 } };

/// Returns the player's record, which begins with one free turn.
json::object& Record(Player& player)
{
    if (player.Rows("user_plan_betting").empty())
        player.Add("user_plan_betting", { { "pid", 0 }, { "award", "" }, { "rounds", 0 }, { "area", "" }, { "free", 1 }, { "num", 0 } });
    return player.Rows("user_plan_betting").front().as_object();
}

/// Draws the prizes of a round: four of quality 1 or 2, and four better ones, of which one has quality 5.
void NewPrizes(Player& player)
{
    constexpr std::array<std::pair<int32_t, int32_t>, slots> wanted { { { 5, 5 }, { 1, 2 }, { 3, 3 }, { 1, 2 }, { 4, 4 }, { 1, 2 },
        { 3, 4 }, { 1, 2 } } };
    std::vector<std::string> awards;
    std::vector<const Prize*> left;
    for (const Prize& prize : pool)
        left.push_back(&prize);
    for (const auto& [least, most] : wanted) {
        std::vector<size_t> fitting;
        for (size_t i = 0; i < left.size(); ++i)
            if (left[i]->quality >= least && left[i]->quality <= most)
                fitting.push_back(i);
        const size_t chosen = fitting[player.Chance().Below(fitting.size())];
        awards.push_back(fmt::format("{}|1|{}", left[chosen]->award, left[chosen]->quality));
        left.erase(left.begin() + std::ptrdiff_t(chosen));
    }
    Record(player)["award"] = values::Join(awards);
}

/// Begins a round with new prizes and without bets.
void NewRound(Player& player)
{
    NewPrizes(player);
    json::object& record = Record(player);
    record["area"] = "";
    record["rounds"] = record.at("rounds").to_number<int64_t>() + 1;
}

/// Returns when the next round begins. If that time is over by `late` seconds, a new round is started first. Bets allow some seconds, since
/// clients request the new prizes a little late.
int64_t Fresh(Player& player, int64_t late = 0)
{
    json::value& next = player.Notes("disc")["next"];
    if (!next.is_int64() || next.get_int64() + late <= player.Now()) {
        next = player.Now() + roundSeconds;
        NewRound(player);
    }
    return next.get_int64();
}

/// Refuses the request if the turn disc isn't running.
void CheckPlan(Player& player, const json::object& params)
{
    server::RunningPlan(player, { { "pid", params.at("id") } }, PlanType::P13_SpinGame);
}

/// Draws the slot at which the disc stops. Its chance depends on the quality of its prize, the last part of "gold:5000|1|2".
int32_t Stop(Player& player, const std::vector<std::string>& awards)
{
    constexpr std::array<int32_t, 7> weights { 10, 14, 12, 9, 6, 4, 4 };
    std::vector<int32_t> chances;
    for (const std::string& award : awards)
        chances.push_back(weights.at(size_t(values::SplitAll(award, '|').at(2)[0] - '0')));
    auto left = int32_t(player.Chance().Below(size_t(std::accumulate(chances.begin(), chances.end(), 0))));
    int32_t slot = 0;
    while (left >= chances[size_t(slot)])
        left -= chances[size_t(slot++)];
    return slot;
}

/// Adds a slot to the player's bets and turns the disc. The player wins if it stops at one of these slots.
json::object Lottery(Player& player, const json::object& params)
{
    constexpr int64_t late = 15; // seconds
    CheckPlan(player, params);
    Fresh(player, late);
    json::object& record = Record(player);
    std::vector<std::string> area = values::Split(record.at("area").as_string());
    if (const json::value* index = params.if_contains("index")) {
        const std::string slot = values::TextForm(*index);
        if (slot.size() != 1 || slot[0] < '0' || slot[0] >= '0' + slots || std::ranges::find(area, slot) != area.end())
            throw server::Refusal({ "This slot can't be chosen.", "该格子无法选择" });
        area.push_back(slot);
    }
    const int64_t free = record.at("free").to_number<int64_t>();
    if (area.empty())
        throw server::Refusal({ "Choose a slot first.", "请先选择一个格子" });
    if (free > 0)
        record["free"] = free - 1;
    else
        player.Take(fmt::format("spar:{}", prices.at(area.size() - 1)));
    const std::vector<std::string> awards = values::Split(Record(player).at("award").as_string());
    const int32_t stop = Stop(player, awards);
    if (std::ranges::find(area, std::to_string(stop)) != area.end()) {
        const std::string prize = awards.at(size_t(stop)).substr(0, awards.at(size_t(stop)).find('|'));
        NewRound(player);
        return { { "index", stop }, { "addWards", player.Give(prize) } };
    }
    Record(player)["area"] = values::Join(area);
    json::object reply { { "index", stop } };
    if (area.size() == slots / 2)
        reply["info"]
            = server::Say({ "Half of the disc is yours. The next turn may well be the one.", "半个轮盘已属于你，下一次很可能中奖。" });
    return reply;
}

const server::PlanKind kind { PlanType::P13_SpinGame,
    { .name = { "Disc of Lights", "流光轮盘" }, .update = [](Player& player, json::object& plan, json::object&) {
         plan["status"] = Record(player).at("free").to_number<int64_t>() > 0 ? 1 : 0;
     } } };

const server::Answers answers {
    { "Plan.initBetting", "id number",
        [](Player& player, const json::object& params) -> json::object {
            CheckPlan(player, params);
            json::array steps;
            for (size_t i = 0; i < prices.size(); ++i)
                steps.push_back({ { "num", i + 1 }, { "cost", prices[i] } });
            std::vector<std::string> prizes;
            for (const Prize& prize : pool)
                prizes.push_back(fmt::format("{}|1|{}", prize.award, prize.quality));
            const int64_t next = Fresh(player);
            return { { "bettingFreshTime", std::to_string(next) }, { "base_plan_betting", std::move(steps) },
                { "prize", values::Join(prizes) }, { "user_plan_betting", Record(player) } };
        } },
    { "Plan.resetBetting", "id number",
        [](Player& player, const json::object& params) -> json::object {
            CheckPlan(player, params);
            return { { "bettingFreshTime", std::to_string(Fresh(player)) } };
        } },
    { "Plan.refreshBetting", "id number",
        [](Player& player, const json::object& params) -> json::object {
            CheckPlan(player, params);
            const int64_t done = Record(player).at("num").to_number<int64_t>();
            server::PayNext(player, Base_cost_get::DiscRefreshes, done);
            Record(player)["num"] = done + 1;
            NewPrizes(player);
            return {};
        } },
    { "Plan.lottery", "id number, index? 0-7", Lottery },
};

const server::Daily daily("disc", [](Player& player) {
    Record(player)["free"] = 1;
    Record(player)["num"] = 0;
});

}
