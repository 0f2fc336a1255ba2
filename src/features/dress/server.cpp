#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/dresses.h"
#include "data/tables/heroes.h"

namespace {

json::object Costume(int32_t did, bool isWorn)
{
    return { { "did", did }, { "equip", isWorn ? 1 : 0 }, { "validtime", -1 }, { "isgain", true }, { "isequip", isWorn } };
}

int64_t Count(server::Player& player, int32_t did) { return player.HasRow("user_dress", did, "did"); }
void Change(server::Player& player, int32_t did, int64_t change)
{
    if (change > 0 && !Count(player, did))
        player.Add("user_dress", Costume(did, false));
}

const server::Goods parts("d", Count, Change), suits("ds", Count, Change), pieces("df", "user_dress_pieces", "did");

const server::Share costumes("dress", [](server::Player& player) {
    if (!player.IsKnown())
        return;
    const auto role = DBH().GetBaseData<Base_pet>(static_cast<int32_t>(player.Has("roleId")));
    for (const auto& row :
        DBH().SelectDB<Base_dress>("base_dress", "suitId = 1 and expirydays = -1 and sex = ?", "id", { role ? role->sex : 1 }))
        player.Add("user_dress", Costume(row->id, true));
});

}
