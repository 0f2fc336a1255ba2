#include "servers/game.h"

namespace {

using server::Player;

json::object Rank(int32_t place, int32_t uid, const char* name, int32_t lv)
{
    return { { "ranking", place }, { "uid", uid }, { "name", name }, { "zoneid", 1 }, { "lv", lv }, { "fight", 140'000 - 6'000 * place },
        { "highLv", 3 }, { "highCount", 900 - 40 * place } };
}

const server::Share ladder("ladder", [](Player& player) {
    if (!player.IsKnown())
        return;
    player.Record("highladder") = { { "challengesNumber", 5 }, { "uid", player.Uid() }, { "lv", player.Record("user")["lv"] }, { "vip", 3 },
        { "name", player.Record("user")["name"] }, { "highCount", 320 }, { "gametimes", 14 }, { "winReward_num", 0 },
        { "gameReward_num", 1 }, { "seasonReward_num", 0 }, { "winReward", "" }, { "battlelog", "" }, { "gameReward", "gold:2000" },
        { "highLv", 2 }, { "wintimes", 9 }, { "allWins", 3 }, { "battleBreak", 0 }, { "seasonReward", "" }, { "zoneid", 1 },
        { "zoneid2", 1 } };
});

const server::Answers answers {
    { "LadderHigh.openRank",
        [](Player& player, const json::object&) -> json::object {
            const json::array list { Rank(1, 200'001, "Corvo", 44), Rank(2, 200'002, "Wren", 43), Rank(3, player.Uid(), "Marisol", 42) };
            return { { "myRank", list[2] }, { "myOldRank", Rank(5, player.Uid(), "Marisol", 40) }, { "list", list },
                { "oldlist", json::array { list[1] } } };
        } },
};

}
