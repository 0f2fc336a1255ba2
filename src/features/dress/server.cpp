#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/dresses.h"
#include "data/tables/heroes.h"

namespace {

const server::Share costumes("dress", [](server::Player& player) {
    if (!player.IsKnown())
        return;
    const auto role = DBH().GetBaseData<Base_pet>(static_cast<int32_t>(player.Has("roleId")));
    for (const auto& row : DBH().SelectDB<Base_dress>("base_dress", "suitId = 1 and sex = ?", "id", { role ? role->sex : 1 }))
        player.Add("user_dress", { { "did", row->id }, { "equip", 1 }, { "validtime", -1 }, { "isgain", true }, { "isequip", true } });
});

}
