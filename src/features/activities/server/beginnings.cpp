#include "servers/game.h"

namespace {

using server::Player;

/// The records with which a player begins. Whoever begins with weeks of play behind them (HasHeadStart) also has a mask and fields.
const server::Share activities("activities", [](Player& player) {
    player.Add("user_activity", { { "aid", 1 }, { "gets", "" }, { "sum", 0 } });
    player.Add("user_activity", { { "aid", 2 }, { "gets", "" }, { "sum", 0 } });
    // 3: this supper hasn't begun yet
    player.Record("user_activity_action") = { { "id", 1 }, { "uid", player.Uid() }, { "status", "3,3,3" }, { "lastTime", 0 } };
    if (!player.HasHeadStart())
        return;
    player.Add("user_flourish_mask",
        { { "hp", 120 }, { "pAtk", 8 }, { "pDef", 6 }, { "mAtk", 8 }, { "mDef", 6 }, { "crit", 2 }, { "tenacity", 2 } });
    player.Add("user_farm", { { "farmid", 1 }, { "seedid", 0 }, { "matureET", 0 }, { "waterids", "" } });
    player.Add("user_farm", { { "farmid", 2 }, { "seedid", 3 }, { "matureET", player.Now() + 3600 }, { "waterids", "" } });
});

}
