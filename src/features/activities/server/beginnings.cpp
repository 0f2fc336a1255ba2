#include "servers/game.h"
#include "servers/residents.h"

#include "data/tables/dbhandle.h"
#include "data/tables/maids.h"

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

/// The records with which a player begins. Whoever begins with weeks of play behind them (HasHeadStart) also has companions, a mask and
/// fields.
const server::Share activities("activities", [](Player& player) {
    player.Add("user_activity", { { "aid", 1 }, { "gets", "" }, { "sum", 0 } });
    player.Add("user_activity", { { "aid", 2 }, { "gets", "" }, { "sum", 0 } });
    // 3: this supper hasn't begun yet
    player.Record("user_activity_action") = { { "id", 1 }, { "uid", player.Uid() }, { "status", "3,3,3" }, { "lastTime", 0 } };
    if (!player.HasHeadStart())
        return;
    AddMaids(player);
    player.Add("user_flourish_mask",
        { { "hp", 120 }, { "pAtk", 8 }, { "pDef", 6 }, { "mAtk", 8 }, { "mDef", 6 }, { "crit", 2 }, { "tenacity", 2 } });
    player.Add("user_farm", { { "farmid", 1 }, { "seedid", 0 }, { "matureET", 0 }, { "waterids", "" } });
    player.Add("user_farm", { { "farmid", 2 }, { "seedid", 3 }, { "matureET", player.Now() + 3600 }, { "waterids", "" } });
});

}
