#include "features/activities/server/calendar.h"

#include "data/base/rows.h"
#include "data/pvp/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "servers/game.h"
#include "servers/power.h"
#include "servers/present.h"

// Three rankings in the activity hall: players by power, guilds by the damage to their bosses, and players by flowers. The first places get
// prizes each midnight. Besides, every player can claim a small prize for each ranking once a season.

namespace {

using server::Player;

enum Ranking : int32_t { Power = 0, Guild = 1, Flowers = 2 };
constexpr size_t shown = 3;

/// Returns the player's record of the small prizes: "0" for each ranking whose prize can be claimed, "1" if it was claimed.
json::object& Cheers(Player& player)
{
    json::object& record = player.Record("user_newRank");
    if (server::HasSeasonBegun(player, "newRank") || record.empty())
        record = { { "id", 1 }, { "uid", player.Uid() }, { "type", "" }, { "status", "0,0,0" }, { "datetime", player.Now() } };
    return record;
}

const server::Share cheers("zcheers", [](Player& player) { Cheers(player); });
const server::Daily season("cheers", [](Player& player) { Cheers(player); });

// ---- The rankings ----

int64_t FightNow(const Player& player) { return player.Has("fight"); }

/// Returns all players with any power or flowers, sorted by them. If two have the same number of flowers, the one with more power comes
/// first, as in the rankings of the town.
server::Players Ranked(Player& player, Ranking ranking, int64_t (*fight)(const Player&) = FightNow)
{
    server::Players all = player.Everybody();
    const auto points = [&](const Player& each) { return std::pair(ranking == Power ? 0 : each.Has("flower"), fight(each)); };
    std::erase_if(all, [&](Player& each) { return ranking == Power ? fight(each) == 0 : each.Has("flower") == 0; });
    server::SortByMost(all, points);
    return all;
}

/// Returns the first places of a ranking of players, as clients read them.
json::array People(Player& player, Ranking ranking)
{
    const char* number = ranking == Power ? "fight" : "flower";
    json::array places;
    for (Player& each : Ranked(player, ranking)) {
        if (places.size() == shown)
            break;
        const json::object card = each.Card();
        const json::array& heroes = card.at("pets").as_array();
        places.push_back(json::object { { number, each.Has(number) }, { "name", each.Record("user")["name"] },
            { "pets", heroes.empty() ? json::value(json::object()) : heroes.front() }, { "dressid", each.Coat() }, { "uid", each.Uid() } });
    }
    return places;
}

/// Returns how much damage a guild has done to its bosses, in percent of a boss's life.
int64_t Harm(const json::object& guild)
{
    int64_t harm = 0;
    for (const std::string& left : values::Split(guild.at("bossblood").as_string()))
        harm += 100 - values::ParseInt(left);
    return harm;
}

/// A guild, and the damage that it has done to its bosses.
struct Fighters {
    int64_t harm;
    json::object guild;
};

/// Returns the guilds that have done any damage to their bosses, those with the most first.
std::vector<Fighters> RankedGuilds(const Player& player)
{
    std::vector<Fighters> all;
    for (const auto& [id, guild] : player.AllShared("guild"))
        if (const json::object& record = guild->at("record").as_object(); Harm(record) > 0)
            all.push_back({ Harm(record), record });
    std::ranges::stable_sort(all, std::greater(), &Fighters::harm);
    return all;
}

/// Returns the first places of the guilds, as clients read them.
json::array Guilds(const Player& player)
{
    json::array places;
    for (const auto& [harm, guild] : RankedGuilds(player))
        if (places.size() < shown)
            places.push_back({ { "count", harm }, { "gname", guild.at("name") }, { "iconid", values::TextForm(guild.at("iconid")) },
                { "border", values::TextForm(guild.at("border")) }, { "bg", values::TextForm(guild.at("bg")) } });
    return places;
}

// ---- The prizes ----

/// Sends a player the prize for a place. During an absence, prizes are sent for the first week only.
void Pay(Player& player, Ranking ranking, size_t index, int64_t day)
{
    constexpr int64_t week = 7 * 86'400;
    if (player.IsResident() || day > server::LastVisit(player) + week)
        return;
    static constexpr std::array<server::Words, 3> letters {
        server::Words { "Your power has earned you rank {} in the First Rankings.", "你的战力在新服排行中位列第{}名。" },
        server::Words { "Your guild's fights have earned it rank {} in the First Rankings.", "你的公会在新服排行中位列第{}名。" },
        server::Words { "Your flowers have earned you rank {} in the First Rankings.", "你的鲜花在新服排行中位列第{}名。" },
    };
    const int64_t place = int64_t(index) + 1;
    for (const auto& row : Rows<Base_newrank_award>().All())
        if (row->type == ranking && row->index == place)
            player.Mail({ "First Rankings", "新服排行" }, letters.at(size_t(ranking)), row->awards, place);
}

/// Sends all players the prizes for their places. `day` is the day of the last prizes.
void PayPlaces(Player& player, int64_t day)
{
    std::map<int64_t, size_t> guilds; // each guild's place, counted from 0, by the guild's id
    for (const auto& [harm, guild] : RankedGuilds(player))
        guilds.emplace(guild.at("id").to_number<int64_t>(), guilds.size());
    for (Player& each : player.Everybody())
        if (const auto own = guilds.find(each.Has("gid")); own != guilds.end())
            Pay(each, Guild, own->second, day);
    for (const Ranking ranking : { Power, Flowers }) {
        const server::Players ranked = Ranked(player, ranking, server::FightYesterday);
        for (size_t i = 0; i < ranked.size(); ++i)
            Pay(ranked[i], ranking, i, day);
    }
}

/// Sends the prizes when the first player of a new day comes.
const server::Daily midnight("cheers.places", [](Player& player) {
    json::value& day = player.Shared("newRank")["day"];
    if (day == player.DayZero())
        return;
    const int64_t last = day.is_int64() ? day.get_int64() : 0;
    day = player.DayZero();
    PayPlaces(player, last);
});

const server::Answers answers {
    { "NewRank.init", "",
        [](Player& player, const json::object&) -> json::object {
            return { { "user_newRank", Cheers(player) },
                { "rankList", { People(player, Power), Guilds(player), People(player, Flowers) } } };
        } },
    { "NewRank.award_NewRank", "type 0-2",
        [](Player& player, const json::object& params) -> json::object {
            json::object& record = Cheers(player);
            std::vector<std::string> status = values::Split(record["status"].as_string());
            const auto type = size_t(params.at("type").to_number<int64_t>());
            if (type >= status.size() || status[type] != "0")
                throw server::Refusal({ "You have this reward already.", "该奖励已领取" });
            status[type] = "1";
            record["status"] = values::Join(status);
            constexpr const char* prizes[] { "spar:30,gold:20000", "i_1218:1,gold:20000", "i_1043:3,gold:10000" };
            return { { "user_newRank", record }, { "addWards", player.Give(prizes[type % 3]) } };
        } },
};

}
