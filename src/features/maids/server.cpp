#include "servers/game.h"
#include "servers/residents.h"

#include "data/base/dbhandle.h"
#include "data/maids/rows.h"

namespace {

using server::Player;

/// Adds the companions ("maids"), of whom the first one is being trained, with an example of an outing and of a robbery.
void AddMaids(Player& player)
{
    bool isFirst = true;
    for (const auto& row : DBH().SelectDB<Base_maid>("base_maid", "", "id")) {
        player.Add("user_maid",
            { { "mid", row->id }, { "lv", isFirst ? 6 : 0 }, { "exp", 40 }, { "goldlv", 0 }, { "giftlv", 0 }, { "boxlv", 0 },
                { "train", isFirst }, { "ET", isFirst ? player.Now() + 30'000 : 0 }, { "status", 0 }, { "fightST", 0 }, { "ouid", 0 },
                { "opponent", "" } });
        isFirst = false;
    }
    player.Add("user_maid_travel",
        { { "num", 1 }, { "allaward", "gold:300,gift:2" }, { "award", "gold:300,gift:2" }, { "name", "" }, { "snatch", "" },
            { "status", false } });
    player.Add("user_maid_snatch_log",
        { { "name", server::NameOf(player, server::firstResident) }, { "ouid", server::firstResident }, { "num", 1 },
            { "award", "gold:50" }, { "time", player.Now() - 7000 } });
    player.Record("user")["maidNum"] = 2;
}

/// Only those who begin with weeks of play behind them (HasHeadStart) have companions.
const server::Share maids("maids", [](Player& player) {
    // Versions before 2027-01-03 gave them with the share "activities".
    if (player.HasHeadStart() && std::as_const(player).Rows("user_maid").empty())
        AddMaids(player);
});

}
