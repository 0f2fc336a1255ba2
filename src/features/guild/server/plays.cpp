#include "features/guild/server/founders.h"
#include "features/guild/server/guilds.h"

// The guild membership of accounts that begin with some progress.

namespace {

using server::Player;

/// Accounts that begin with weeks of progress, such as the test account "known", are members of the guild "The Lanterns".
const server::Share plays("guild.plays", server::After { "guild.members" }, [](Player& player) {
    if (player.FirstLevel() < 40 || player.IsResident())
        return;
    constexpr int64_t lanterns = 7;
    guilds::Guild::ById(player, lanterns).Join(player);
    json::object& row = guilds::OwnRow(player);
    row["devote"] = 900;
    row["timeJoin"] = player.Now() - guilds::foundedAgo;
    player.Record("user_craps") = { { "num", 1 }, { "win", 1 }, { "serialWin", 1 }, { "award", "gold:300" }, { "awardMax", 0 },
        { "extraNum", 0 }, { "awardToday", 300 }, { "name", "" } };
});

}
