#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/rides.h"

namespace {

const server::Share mounts("mounts", [](server::Player& player) {
    if (!player.IsKnown())
        return;
    bool isFirst = true;
    for (const auto& row : DBH().SelectDB<Base_ride>("base_ride", "grade = 1 and isShow = 1", "id limit 3")) {
        player.Add("user_ride", { { "rid", row->id }, { "exp", 0 }, { "grade", 1 }, { "grow", 0 }, { "star", 1 }, { "starAdd", 0 },
            { "equip", isFirst ? 1 : 0 }, { "equipTower", isFirst }, { "isUsed", isFirst }, { "lv", isFirst ? 18 : 4 }, { "status", true }, { "hatchTime", 0 } });
        player.Add("user_ride_chip", { { "rfid", row->id }, { "num", 12 } });
        isFirst = false;
    }
});

}
