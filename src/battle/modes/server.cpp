#include "servers/game.h"

#include "platform/values/lists.h"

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

/// Damage counts, however the battle ended. Helpers get a share of gold for it.
json::object EndWorldBoss(Player& player, const json::object& wish)
{
    const auto hurt = wish.at("hurt").to_number<int64_t>();
    json::object& ranking = player.Record("user_worldboss_ranking");
    const auto before = ranking.contains("total") ? ranking["total"].to_number<int64_t>() : 0;
    ranking["hurt"] = hurt;
    ranking["total"] = before + hurt;
    ranking["rank"] = std::max<int64_t>(1, 50 - (before + hurt) / 5'000);
    return { { "ok", 1 }, { "user_worldboss_ranking", ranking }, { "addWards", player.Give(fmt::format("gold:{}", 500 + hurt / 10)) } };
}

json::object EndGuildBoss(Player& player, const json::object& wish)
{
    const auto hurt = wish.at("num").to_number<int64_t>();
    return { { "ok", 1 }, { "rank", std::max<int64_t>(1, 20 - hurt / 2'000) },
        { "addWards", player.Give(fmt::format("gold:{}", 300 + hurt / 20)) } };
}

json::object EndMask(Player& player, const json::object& wish)
{
    return IsWon(wish) ? json::object { { "ok", 1 }, { "addWards", player.Give("gold:1000") } } : json::object { { "ok", 1 } };
}

/// One entry for each bounty: "1,0,1".
json::object EndBounties(Player& player, const json::object& wish)
{
    const auto results = values::Split(std::string(wish.at("isWin").as_string()));
    const auto won = std::ranges::count(results, "1");
    return won == 0 ? json::object { { "ok", 1 } }
                    : json::object { { "ok", 1 }, { "addWards", player.Give(fmt::format("wh:{}", 2 * won)) } };
}

const server::Answers answers {
    { "LadderHigh.battleBegin", [](Player&, const json::object&) -> json::object { return { { "ok", 1 }, { "FT", 1 } }; } },
    { "LadderHigh.endBattle", EndMatch },
    { "WorldBoss.endfight", EndWorldBoss },
    { "GuildBoss.fightEnd", EndGuildBoss },
    { "Flourish.endFight", EndMask },
    { "RewardOrder.endFight", EndBounties },
};

}
