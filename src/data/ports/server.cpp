#include "servers/game.h"

namespace {

/// The server's own settings, and how long it has been open.
const server::Share settings("settings", [](server::Player& player) {
    player.Record("baseInit") = { { "awards", "gold:1000" }, { "actionMax", 120 }, { "renewActionTime", 360 },
        { "guildCreate", "spar:100" }, { "cardOneHero", "spar:30" }, { "cardTenHero", "spar:270" }, { "cardOneEquip", "spar:20" },
        { "cardTenEquip", "spar:180" }, { "actionPro", R"({"0":{"timeS":43200,"timeE":50400},"1":{"timeS":64800,"timeE":72000}})" },
        { "maxHeroSkill", 10 }, { "blackNum", 50 }, { "gold_equip_coe", 3.5 }, { "growthlock", "spar:10" },
        { "growthcost", "gold:5000,spar:5" }, { "gainSoulSpeed", 360 }, { "sevenAct", "10-i_1000:5|20-i_1001:5|30-i_1303:1|40-spar:50" },
        { "npcheart", "30,60,100" }, { "newBieUnused", 1 }, { "openRoleLv", "1,10,60" }, { "teamPosAdd", "11,30" },
        { "info_facebook", "Guides, drawings and good company: other players are waiting for you on our page." },
        { "url_facebook", "https://game.example/community" } };
    player.Record("user")["actGet"] = "0,0";
    player.Record("user")["actGetTime"] = player.DayZero();
});

}
