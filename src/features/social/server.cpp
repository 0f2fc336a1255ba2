#include "servers/game.h"

namespace {

using server::Player;

const server::Share social("social", [](Player& player) {
    player.Record("user_social") = { { "fids", player.IsKnown() ? "200001,200002" : "" }, { "sendids", "" }, { "send_action", 0 },
        { "accept_action", 0 }, { "waterNum", 3 }, { "firstVisitNum", 1 }, { "send_flower", 0 }, { "sendflowerfids", "" },
        { "flowerNum", 0 }, { "flowerNum9", 0 }, { "rankid", 0 }, { "isGet", false }, { "fchat", "" }, { "SEND_ACTION_MAX", 20 },
        { "ACCEPT_ACTION_MAX", 20 }, { "DEFAULT_NUMBEROF_FRIENDS", 50 } };
    if (!player.IsKnown())
        return;
    for (const int32_t tid : { 101, 102, 103 })
        player.Add("user_title",
            { { "tid", tid }, { "timeType", 0 }, { "progress", 10 }, { "status", tid < 103 ? 1 : 0 }, { "ET", 0 }, { "isGet", 1 } });
    player.Record("user")["tid"] = 102;
});

const server::Answers answers {
    { "Main.ResetName",
        [](Player& player, const json::object& wish) -> json::object {
            const std::string name(wish.at("rename").as_string());
            if (name == "Corvo") // of the player's guild
                return { { "ResetNameErr", 2 } };
            if (wish.at("isInit") == 0 && player.Has("lv") >= 30)
                player.Take("i_1044:1");
            player.Record("user")["name"] = name;
            return { { "rename", name } };
        } },
};

}
