#include "features/social/server/people.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/game.h"
#include "servers/power.h"
#include "servers/present.h"

// The rankings of all players, and what the own profile asks for.

namespace {

using server::Player;

/// The reports of battles against other players.
constexpr std::array<std::string_view, 4> contests { "Ladder.fightEnd", "LadderHigh.endBattle", "Matching.endFight",
    "GuildFight.endFight" };

/// By what a ranking compares: the member of the player's record.
const char* MemberOf(const std::string& type)
{
    return type == "Lv" ? "lv" : type == "Flower" ? "flower" : type == "Copy2" ? "copy2" : "fight";
}

/// Everybody whom a ranking lists, in its order. The arena has an order of its own.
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

json::object GetRanking(Player& player, const json::object& params)
{
    constexpr size_t places = 50;
    const std::string type = values::TextForm(params.at("type"));
    const server::Players all = Ranked(player, type);
    json::array rows;
    json::value mine = 0; // without a place
    for (size_t i = 0; i < all.size(); ++i) {
        const Player& each = all[i];
        if (&each == &player)
            mine = i + 1;
        if (i >= places)
            continue;
        json::object row = social::Brief(each);
        const int64_t team = server::ArenaPower(each);
        row["lp"] = std::to_string(team);
        if (type != "Fight" && type != "Copy2")
            row["fight"] = team; // as clients show their own player there
        row["copy2"] = each.Has("copy2");
        rows.push_back(std::move(row));
    }
    json::object reply = all.empty() ? json::object() : social::CardFor(player, all.front()); // the client shows the first one at once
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
             throw server::Refusal("That hero isn't with you yet.");
         player.Record("user")["town_roleID"] = pid;
         return {};
     } } };

const server::Share share("social.profile", [](Player& player) {
    json::object& user = player.Record("user");
    user["thumbs"] = player.IsKnown() ? 27 : 0;
    user["stagenum"] = player.IsKnown() ? 340 : 0;
    user["winNum"] = player.IsKnown() ? 281 : 0;
    user["comNum"] = player.IsKnown() ? 62 : 0;
    user["creditScore"] = 100;
});

// ---- The numbers of the profile ----

void Raise(Player& player, const char* number)
{
    json::object& user = player.Record("user");
    user[number] = values::LongIn(user, number) + 1;
}

/// The reports of most battles say whether they were won: "isWin" or "win" is 1, or lists several battles, such as "1,0,1".
const server::Watch battles("", [](Player& player, const server::Deed& deed) {
    const json::value* results = !deed.request ? nullptr
        : deed.request->contains("isWin")      ? deed.request->if_contains("isWin")
                                               : deed.request->if_contains("win");
    const bool isOfRoom = deed.name == "PK.fightOver"; // the players report their battles, too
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

/// Flowers are praise.
const server::Watch flowers(
    "Social.giveFlower", [](Player& player, const server::Deed& deed) { Raise(player.Other(deed.request->at("fid")), "thumbs"); });

}
