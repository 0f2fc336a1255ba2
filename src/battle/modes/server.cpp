#include "servers/game.h"

// How the game server settles battles other than those of stages.

namespace {

using server::Player;

bool IsWon(const json::object& wish, std::string_view key = "isWin") { return wish.at(key).to_number<int64_t>() == 1; }

json::object EndMatch(Player& player, const json::object& wish)
{
    json::object& ladder = player.Record("highladder");
    const auto change = wish.at("changeCount").to_number<int64_t>();
    const auto count = ladder.contains("highCount") ? ladder["highCount"].to_number<int64_t>() : 0;
    ladder["highCount"] = count + change;
    if (ladder.contains("gametimes"))
        ladder["gametimes"] = ladder["gametimes"].to_number<int64_t>() + 1;
    if (IsWon(wish, "win") && ladder.contains("wintimes"))
        ladder["wintimes"] = ladder["wintimes"].to_number<int64_t>() + 1;
    return { { "ok", 1 }, { "highCount", count + change } };
}

json::object EndGuildBoss(Player& player, const json::object& wish)
{
    const auto hurt = wish.at("num").to_number<int64_t>();
    return { { "ok", 1 }, { "rank", std::max<int64_t>(1, 20 - hurt / 2'000) },
        { "addWards", player.Give(fmt::format("gold:{}", 300 + hurt / 20)) } };
}

const server::Answers answers {
    { "LadderHigh.battleBegin", [](Player&, const json::object&) -> json::object { return { { "ok", 1 }, { "FT", 1 } }; } },
    { "LadderHigh.endBattle", EndMatch },
    { "GuildBoss.fightEnd", EndGuildBoss },
};

}
