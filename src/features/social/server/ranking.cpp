#include "features/social/server/people.h"
#include "platform/values/convert.h"
#include "servers/game.h"

// The rankings of all players, and what the own profile asks for.

namespace {

using server::Player;

/// By what a ranking compares: the member of the player's record.
const char* MemberOf(const std::string& type)
{
    return type == "Lv" ? "lv" : type == "Flower" ? "flower" : type == "Copy2" ? "copy2" : "fight";
}

json::object GetRanking(Player& player, const json::object& wish)
{
    constexpr size_t places = 50;
    const std::string type = values::TextForm(wish.at("type"));
    const char* member = MemberOf(type);
    server::Players all = player.Everybody();
    if (type == "Flower")
        std::erase_if(all, [](Player& each) { return each.Has("flower") == 0; });
    std::ranges::stable_sort(all, std::greater(), [&](Player& each) { return std::pair(each.Has(member), each.Has("fight")); });
    json::array rows;
    json::value mine;
    for (size_t i = 0; i < all.size(); ++i) {
        Player& each = all[i];
        if (&each == &player)
            mine = i + 1;
        if (i >= places)
            continue;
        json::object row = social::Brief(each);
        row["lp"] = std::to_string(1000 + each.Has("fight") / 500);
        row["copy2"] = each.Has("copy2");
        if (type != "Flower")
            row.erase("flower");
        rows.push_back(std::move(row));
    }
    json::object reply = all.empty() ? json::object() : all.front().get().Card();
    if (!all.empty())
        reply["friend"] = social::AreFriends(player, all.front().get().Uid()) ? 1 : 0;
    reply["ranking"] = std::move(rows);
    reply["myRank"] = std::move(mine);
    if (type == "Flower")
        reply["awardTime"] = player.DayZero() + 86'400;
    return reply;
}

const server::Answers answers { { "Ranking.getRanking", GetRanking },
    { "Main.changeTownPid", [](Player& player, const json::object& wish) -> json::object {
         const int64_t pid = values::ParsedLong(wish.at("pid"));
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

}
