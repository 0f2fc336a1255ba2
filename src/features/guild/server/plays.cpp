#include "features/guild/server/guilds.h"

// What members begin with in the guild's games and fights.

namespace {

using server::Player;

/// Those who had played for weeks belong to the Lanterns.
const server::Share plays("guild.plays", [](Player& player) {
    if (player.FirstLevel() < 40 || player.IsResident())
        return;
    constexpr int64_t lanterns = 7;
    guilds::Guild::ById(player, lanterns).Join(player);
    json::object& row = guilds::OwnRow(player);
    row["devote"] = 900;
    row["timeJoin"] = player.Now() - 2'000'000;
    player.Record("uboss") = { { "gid", lanterns }, { "uid", player.Uid() }, { "name", player.Record("user")["name"] }, { "count", 0 },
        { "num", 2 }, { "rank", 0 }, { "challenge", "" }, { "bossaward", "" } };
    player.Record("user_craps") = { { "num", 1 }, { "win", 1 }, { "serialWin", 1 }, { "award", "gold:300" }, { "awardMax", 0 },
        { "extraNum", 0 }, { "awardToday", 300 }, { "name", "" } };
    player.Record("user_guild_fight_period") = { { "id", 3 }, { "fight_stime", player.Now() + 3600 },
        { "fight_etime", player.Now() + 7200 }, { "prize_time", player.Now() + 7800 }, { "status", 0 }, { "city", 1 }, { "bout", 2 } };
    player.Rows("user_guild_fight_ranking") = { json::object { { "id", 1 }, { "gid", lanterns }, { "name", "The Lanterns" }, { "rank", 4 },
        { "period", 3 }, { "point", 120 }, { "win", 5 }, { "total", 8 } } };
    player.Rows("user_guild_fight_city") = { json::object { { "id", 1 }, { "name", "The Lanterns" }, { "gid", lanterns }, { "city", 1 },
        { "period", 3 }, { "point", 40 }, { "win", 2 }, { "total", 3 } } };
});

}
