#include "servers/greeting.h"

#include "data/base/rows.h"
#include "data/heroes/rows.h"
#include "platform/values/lists.h"

namespace {

/// Returns the levels that open the places behind the third one. The tower reads them here, and all other line-ups in the table.
std::string LaterPlaces()
{
    std::vector<int32_t> levels;
    for (const auto& place : Rows<Base_formation_open>().All())
        if (place->position > 3)
            levels.push_back(place->openlv);
    return values::Join(levels);
}

/// Constants that the local server sends to every player as "baseInit". "actionPro" are the free meals, whose hours and stamina also stand
/// in the shop's purchases.cpp. New masks have their price in base_cost_get, and "flour_refresh" only shows the button. "bskOpenLv" is the
/// level that an awakening skill needs to unlock the next one, and up to "wh_max", heroes get fuel for these skills.
json::object Settings(const server::Player& player)
{
    return { { "awards", "gold:1000" }, { "actionMax", 120 }, { "renewActionTime", 360 }, { "guildCreate", "spar:100" },
        { "cardOneHero", "i_1219:1" }, { "cardTenHero", "i_1219:10" }, { "cardOneEquip", "i_1218:1" }, { "cardTenEquip", "i_1218:10" },
        { "pokeSpar", 100 }, { "pokeSpar10", "spar:900" }, { "pokeLove", 10 }, { "box_maxlimit", 2 }, { "box_recoverytime", 3600 },
        { "flour_refresh", "spar:20" }, { "experience_shovel", "spar:2" }, { "rainCost", 100 },
        { "actionPro",
            R"({"cost":"spar:10","0":{"timeS":43200,"timeE":50400,"awards":"action:60"},"1":{"timeS":61200,"timeE":72000,"awards":"action:60"}})" },
        { "cardShareBtn", 1 }, { "maxHeroSkill", 10 }, { "bskOpenLv", 3 }, { "wh_max", 200 }, { "blackNum", 50 }, { "gold_equip_coe", 3.5 },
        { "growthlock", "spar:0" }, { "growthcost", "gold:500" }, { "gainSoulSpeed", 360 },
        { "sevenAct", "10-i_1000:5|20-i_1001:5|30-i_1303:1|40-spar:50" }, { "npcheart", "30,60,100" }, { "openRoleLv", "1,10,60" },
        { "teamPosAdd", LaterPlaces() },
        { "info_facebook",
            server::Say(
                { "Hints from other captains are waiting for you on our page.", "其他船长在我们的页面上分享了心得，快来看看吧。" }) },
        { "url_facebook", player.Website("community") } };
}

/// Writes the present constants into the player's data.
void Renew(server::Player& player)
{
    json::object& kept = player.Record("baseInit");
    for (auto& [name, value] : Settings(player))
        kept[name] = std::move(value);
}

const server::Share settings("settings", [](server::Player& player) {
    Renew(player);
    player.Record("baseInit")["newBieUnused"] = 1;
});

/// Existing players get changed constants at their next login.
const server::Greeting present([](server::Player& player, json::object& reply) {
    Renew(player);
    reply["baseInit"] = player.Record("baseInit");
});

}
