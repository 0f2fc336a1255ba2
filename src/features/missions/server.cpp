#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/missions.h"

namespace {

using server::Player;

const server::Share missions("missions", [](Player& player) {
    const auto lv = static_cast<int32_t>(player.Has("lv"));
    // The main story has come as far as the level allows.
    const auto current = DBH().SelectFirstDB<Base_mission>("base_mission", "isMain = 1 and lv <= ?", "id desc", { lv });
    if (!current)
        return;
    player.Add("user_mission", { { "mid", current->id }, { "progress", 0 }, { "status", 0 }, { "isReceive", true } });
    player.Record("user")["mid"] = fmt::format("0|{}", current->id);
});

}
