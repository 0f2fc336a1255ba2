#include "platform/values/members.h"
#include "servers/game.h"
#include "servers/greeting.h"
#include "servers/present.h"

// Two weekly rankings: the players who buy the most pearls, and those who spend the most. Prizes are sent by letter.

namespace {

using server::Player;

constexpr int64_t day = 86'400;

struct Prize {
    int64_t first, last;
    const char* award;
};
constexpr std::array<Prize, 5> prizes { Prize { 1, 1, "i_1219:10,i_1045:80,gold:500000" }, Prize { 2, 2, "i_1219:6,i_1045:50,gold:300000" },
    Prize { 3, 3, "i_1219:4,i_1045:30,gold:200000" }, Prize { 4, 10, "i_1219:2,gold:100000" }, Prize { 11, 20, "i_1218:3,gold:50000" } };

constexpr std::array<const char*, 2> kinds { "recharge", "spend" }; // the index is the "ranktype" of requests

/// Returns the beginning of the current week, which is Monday at midnight in the server's time zone. Twelve hours after this midnight the
/// date is the same in UTC, so the day's number can be calculated from there.
int64_t WeekStart(const Player& player)
{
    constexpr int64_t thursday = 3; // 1970 began on a Thursday
    const int64_t number = (player.DayZero() + day / 2) / day;
    return player.DayZero() - (number + thursday) % 7 * day;
}

/// Returns how many pearls a player has bought and spent this week.
json::object& Totals(Player& player)
{
    json::object& totals = player.Notes("weeklyPearls");
    if (totals.empty())
        totals = { { kinds[0], 0 }, { kinds[1], 0 } };
    return totals;
}

/// Returns the number of pearls that a player has bought or spent this week. Residents, who are played by the server, get numbers that grow
/// with each day. They buy about as many as a player's purse allows, and spend more.
int64_t TotalOf(const Player& player, const char* kind, int64_t days)
{
    const bool isBought = std::string_view(kind) == kinds[0];
    const int64_t habits = isBought ? 7919 : 5501; // so that residents have different places in the two rankings
    if (player.IsResident())
        return player.Uid() * habits % 97 * days * (isBought ? 1 : 3);
    return values::LongIn(player.Notes("weeklyPearls"), kind);
}

/// Returns the players who have bought or spent any pearls, the highest number first.
server::Players Ranked(Player& player, const char* kind, int64_t days)
{
    server::Players players = player.Everybody();
    std::erase_if(players, [&](const Player& each) { return TotalOf(each, kind, days) == 0; });
    server::SortByMost(players, [&](const Player& each) { return TotalOf(each, kind, days); });
    return players;
}

/// Returns one of this week's rankings as clients read it: the first 20 players, the prizes, and the number of the player who asks.
json::object Open(Player& player, const json::object& params)
{
    const char* kind = kinds.at(params.at("ranktype").to_number<size_t>());
    const int64_t start = WeekStart(player), days = (player.Now() - start) / day + 1;
    json::array list, awards;
    for (Player& each : Ranked(player, kind, days))
        if (list.size() < 20)
            list.push_back({ { "name", each.Record("user")["name"] }, { "total", TotalOf(each, kind, days) } });
    for (const auto& [first, last, award] : prizes)
        awards.push_back({ { "minrank", first }, { "maxrank", last }, { "award", award } });
    return { { "st", start }, { "et", start + 7 * day - 1 }, { "ranklist", std::move(list) }, { "base_plan_rank_award", std::move(awards) },
        { "user_plan_rank", { { "name", player.Record("user")["name"] }, { "total", TotalOf(player, kind, days) } } } };
}

/// Sends the prizes for one of last week's rankings by letter.
void SendPrizes(Player& player, const char* kind)
{
    const server::Players ranked = Ranked(player, kind, 7); // 7: the sum of the whole week
    for (const auto& [first, last, award] : prizes)
        for (int64_t rank = first; rank <= std::min(last, std::ssize(ranked)); ++rank)
            if (Player& winner = ranked[size_t(rank - 1)]; !winner.IsResident())
                winner.Mail({ "The week's ranking", "本周排行榜" },
                    { "You finished at rank {}. The harbour says thank you.", "你获得第{}名，港口向你致谢。" }, award, rank);
}

/// Starts a new week when the first player comes, after the prizes of the last one were sent to all.
void BeginWeek(Player& player)
{
    json::value& start = player.Shared("weeklyPearls")["start"];
    const bool isOver = start.is_int64() && start != WeekStart(player);
    start = WeekStart(player);
    if (!isOver)
        return;
    for (const char* kind : kinds)
        SendPrizes(player, kind);
    for (Player& each : player.Everybody())
        each.Notes("weeklyPearls").clear();
}

const server::Share first("weeklyPearls", BeginWeek);
const server::Daily weeks("weeklyPearls", [](Player& player) {
    BeginWeek(player);
    if (server::LastVisit(player) < WeekStart(player)) // versions before 2026-12-29 didn't always clear the totals of absent players
        player.Notes("weeklyPearls").clear();
});

void Count(Player& player, const char* kind, int64_t pearls)
{
    json::value& total = Totals(player)[kind];
    total = total.to_number<int64_t>() + pearls;
}

const server::Watch purchases("recharge", [](Player& player, const server::Deed& deed) { Count(player, kinds[0], deed.count); });
const server::Watch spending("spend spar", [](Player& player, const server::Deed& deed) { Count(player, kinds[1], deed.count); });

const server::Answers answers { { "PlanRank.open", "ranktype 0-1", Open } };
/// Makes the buttons for both rankings visible.
const server::Greeting buttons([](Player&, json::object& reply) {
    reply["showRBt"] = true;
    reply["showCBt"] = true;
});

}
