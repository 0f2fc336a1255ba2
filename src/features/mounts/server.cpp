#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/rides.h"

namespace {

using server::Player;

json::object Mount(int32_t rid, int32_t lv, bool isRidden)
{
    return { { "rid", rid }, { "exp", 0 }, { "grade", 1 }, { "grow", 0 }, { "star", 1 }, { "starAdd", 0 }, { "equip", isRidden ? 1 : 0 },
        { "equipTower", isRidden }, { "isUsed", isRidden }, { "lv", lv }, { "status", true }, { "hatchTime", 0 } };
}

const server::Goods chips("rf", "user_ride_chip", "rfid");
const server::Goods rides(
    "r", [](Player& player, int32_t rid) -> int64_t { return player.HasRow("user_ride", rid, "rid"); },
    [](Player& player, int32_t rid, int64_t change) {
        if (change > 0 && !player.HasRow("user_ride", rid, "rid"))
            player.Add("user_ride", Mount(rid, 1, false));
    });

const server::Share mounts("mounts", [](server::Player& player) {
    if (!player.IsKnown())
        return;
    bool isFirst = true;
    for (const auto& row : DBH().SelectDB<Base_ride>("base_ride", "grade = 1 and isShow = 1", "id limit 3")) {
        player.Add("user_ride", Mount(row->id, isFirst ? 18 : 4, isFirst));
        player.Add("user_ride_chip", { { "rfid", row->id }, { "num", 12 } });
        isFirst = false;
    }
});

const server::Answers answers {
    { "Ride.rideSynthetic",
        [](Player& player, const json::object& wish) -> json::object {
            const auto rid = wish.at("rid").to_number<int32_t>();
            const auto row = DBH().GetBaseData<Base_ride>(rid);
            if (!row)
                throw server::Refusal("There is no such mount.");
            player.Take(fmt::format("rf_{}:{}", rid, row->synnum));
            return { { "addWards", player.Give(fmt::format("r_{}:1", rid)) } };
        } },
};

}
