#include "data/social/ranktype.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/game.h"
#include "servers/people.h"
#include "servers/power.h"
#include "servers/present.h"

// The rankings of players, and the statistics in a player's profile.

namespace {

using server::Player;

/// The requests that report the result of a battle against other players.
constexpr std::array<std::string_view, 4> contests { "Ladder.fightEnd", "LadderHigh.endBattle", "Matching.endFight",
    "GuildFight.endFight" };

/// Returns the key of the value in the player's record by which a ranking is sorted.
const char* MemberOf(const std::string& type)
{
    return type == "Lv" ? "lv" : type == "Flower" ? "flower" : type == "Copy2" ? "copy2" : "fight";
}

/// Returns all players of a ranking in its order. The arena has its own list of places.
server::Players Ranked(Player& player, const std::string& type)
{
    server::Players all;
    if (type == "Pk") {
        for (const int32_t uid : social::ArenaPlaces(player))
            all.push_back(player.Other(uid));
        return all;
    }
    all = player.Everybody();
    if (type == "Flower")
        std::erase_if(all, [](const Player& each) { return each.Has("flower") == 0; });
    const char* member = MemberOf(type);
    server::SortByMost(all, [member](const Player& each) { return std::pair(each.Has(member), each.Has("fight")); });
    return all;
}

/// Returns the first players of a ranking, the player's own place, and the details of the first player.
json::object GetRanking(Player& player, const json::object& params)
{
    const std::string type = values::TextForm(params.at("type"));
    const server::Players all = Ranked(player, type);
    json::array rows;
    json::value mine = 0; // 0 if the player has no place
    for (size_t i = 0; i < all.size(); ++i) {
        const Player& each = all[i];
        if (&each == &player)
            mine = i + 1;
        if (i >= RankedPlaces)
            continue;
        json::object row = social::Brief(each);
        const int64_t team = server::ArenaPower(each);
        row["lp"] = std::to_string(team);
        if (type != "Fight" && type != "Copy2")
            row["fight"] = team; // Clients show this value for their own player in the other rankings, too.
        row["copy2"] = each.Has("copy2");
        rows.push_back(std::move(row));
    }
    // The client shows the first player of the ranking at once, so the reply contains that player's data.
    json::object reply = all.empty() ? json::object() : social::CardFor(player, all.front());
    reply["ranking"] = std::move(rows);
    reply["myRank"] = std::move(mine);
    if (type == "Flower")
        reply["awardTime"] = social::FlowerWeekEnd(player);
    return reply;
}

const server::Answers answers { { "Ranking.getRanking", "type text", GetRanking },
    { "Main.changeTownPid", "pid user_pet.pid", [](Player& player, const json::object& params) -> json::object {
         const int64_t pid = values::ParsedLong(params.at("pid"));
         if (player.Has(fmt::format("p_{}", pid)) < 1)
             throw server::Refusal({ "That hero isn't with you yet.", "尚未拥有该武将" });
         player.Record("user")["town_roleID"] = pid;
         return {};
     } } };

/// Creates the statistics that the profile of a new player shows.
const server::Share share("social.profile", [](Player& player) {
    json::object& user = player.Record("user");
    user["thumbs"] = player.HasHeadStart() ? 27 : 0;
    user["stagenum"] = player.HasHeadStart() ? 340 : 0;
    user["winNum"] = player.HasHeadStart() ? 281 : 0;
    user["comNum"] = player.HasHeadStart() ? 62 : 0;
    user["creditScore"] = 100;
});

// ---- The statistics of the profile ----

/// Adds 1 to one of the numbers in the player's profile.
void Raise(Player& player, const char* number)
{
    json::object& user = player.Record("user");
    user[number] = values::LongIn(user, number) + 1;
}

/// Counts battles and victories. Most requests that report a battle contain the result: "isWin" or "win" is 1, or a list for several
/// battles, such as "1,0,1".
const server::Watch battles("", [](Player& player, const server::Deed& deed) {
    const json::value* results = !deed.request ? nullptr
        : deed.request->contains("isWin")      ? deed.request->if_contains("isWin")
                                               : deed.request->if_contains("win");
    // This deed comes from the battle server. The players' clients report the same battle themselves.
    const bool isOfRoom = deed.name == "PK.fightOver";
    if (!results || isOfRoom || player.IsResident() || deed.request->contains("isRaids"))
        return;
    const bool isContest = std::ranges::find(contests, deed.name) != contests.end();
    for (const std::string& result : values::Split(results->is_bool() ? (results->get_bool() ? "1" : "0") : values::TextForm(*results))) {
        Raise(player, "stagenum");
        if (result != "1")
            continue;
        Raise(player, "winNum");
        if (isContest)
            Raise(player, "comNum");
    }
});

/// Each gift of flowers adds a thumb to the receiver's profile.
const server::Watch flowers(
    "Social.giveFlower", [](Player& player, const server::Deed& deed) { Raise(player.Other(deed.request->at("fid")), "thumbs"); });

}
