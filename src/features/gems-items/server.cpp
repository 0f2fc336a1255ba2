#include "servers/game.h"

namespace {

using server::Player;

const server::Goods gems("g", "user_gem", "gid"), runes("f", "user_rune", "runeId");

const server::Share bag("items", [](Player& player) {
    player.Give("i_1000:10,i_1303:2");
    if (!player.IsKnown())
        return;
    player.Give(
        "i_1001:120,i_1002:60,i_1003:25,i_1010:80,i_1012:300,i_1013:140,i_1014:40,i_1022:18,i_1045:50,i_1218:6,i_1221:900,i_1304:3,i_1401:24,i_1402:6");
    for (const int32_t gid : { 40101, 40102, 40103 })
        player.Add("user_gem", { { "gid", gid }, { "num", 8 } });
    for (const int32_t rune : { 101, 102, 103 })
        player.Add("user_rune", { { "runeId", rune }, { "num", 20 } });
});

}
