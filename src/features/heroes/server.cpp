#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"

namespace {

using server::Player;

/// A hero that the player has. Those in the line-up fight together.
void AddHero(Player& player, int32_t pid, int32_t lv, int32_t position)
{
    const bool isRole = position == 1;
    json::object hero { { "uid", player.Uid() }, { "pid", pid }, { "lv", lv }, { "grow", lv / 10 }, { "upgrade", lv / 20 }, { "blood", 100 },
        { "rune", "0,0,0,0,0,0" }, { "card", 12 }, { "position", position }, { "positionTower", position }, { "revival", 0 }, { "exp", 0 },
        { "property", "" }, { "tactics", "" }, { "equiplv", 0 } };
    if (isRole)
        hero["id"] = 1;
    player.Add("user_pet", std::move(hero));
}

const server::Share heroes("heroes", [](Player& player) {
    const auto roleId = static_cast<int32_t>(player.Has("roleId"));
    const auto lv = static_cast<int32_t>(player.Has("lv"));
    AddHero(player, roleId, lv, 1);
    std::string lineup = std::to_string(roleId);
    // The new ones begin with one friend, the others have met nearly everybody.
    int32_t position = 2;
    for (const auto& row : DBH().SelectDB<Base_pet>("base_pet", "lead = 0 and isShow = 1", "id")) {
        if (position > (player.IsKnown() ? 11 : 2))
            break;
        const bool isPlaced = position <= 4;
        AddHero(player, row->id, std::max(1, lv - position), isPlaced ? position : 0);
        if (isPlaced)
            lineup += "," + std::to_string(row->id);
        ++position;
    }
    for (const char* formation : { "adventureFormation", "challengeFormation", "rankingFormation", "towerFormation" })
        player.Record("user")[formation] = lineup;
    player.Record("user_fetters") = { { "uid", player.Uid() }, { "fid", "1,2,3,4" }, { "lv", player.IsKnown() ? "1,2,0,0" : "0,0,0,0" } };
});

}
