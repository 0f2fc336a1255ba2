#include "servers/game.h"

#include "data/tables/artifacts.h"
#include "data/tables/dbhandle.h"

namespace {

using server::Player;

const server::Share artifacts("equipmentartifacts", [](Player& player) {
    if (!player.IsKnown())
        return;
    for (const auto& row : DBH().SelectDB<Base_artifact>("base_artifact", "status = 1", "id")) {
        const char* slots = row->id == 1 ? "2,2,0,0,0,0" : "2,2,1,0,0,0";
        player.Add("user_artifact",
            { { "aid", row->id }, { "lv", row->id == 1 ? 2 : 1 }, { "spec", slots }, { "soul", 40 }, { "slv", 1 }, { "luck", 0 } });
    }
    player.Record("user_artifact_wish")
        = { { "id", 1 }, { "uid", player.Uid() }, { "lv", 1 }, { "free", "1,0,0,1,0,0,1,0,0" }, { "time", 2 } };
    player.Record("user_mission_addup")
        = { { "id", 1 }, { "uid", player.Uid() }, { "maid", 2 }, { "ride", 2 }, { "monster", 1240 }, { "copy", 31 } };
});

}
