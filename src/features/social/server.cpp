#include "servers/game.h"

namespace {

using server::Player;

const server::Share social("social", [](Player& player) {
    player.Record("user_social") = { { "fids", player.IsKnown() ? "200001,200002" : "" }, { "sendids", "" }, { "send_action", 0 }, { "accept_action", 0 }, { "waterNum", 3 },
        { "firstVisitNum", 1 }, { "send_flower", 0 }, { "sendflowerfids", "" }, { "flowerNum", 0 }, { "flowerNum9", 0 }, { "rankid", 0 }, { "isGet", false }, { "fchat", "" },
        { "SEND_ACTION_MAX", 20 }, { "ACCEPT_ACTION_MAX", 20 }, { "DEFAULT_NUMBEROF_FRIENDS", 50 } };
    if (!player.IsKnown())
        return;
    for (const int32_t tid : { 101, 102, 103 })
        player.Add("user_title", { { "tid", tid }, { "timeType", 0 }, { "progress", 10 }, { "status", tid < 103 ? 1 : 0 }, { "ET", 0 }, { "isGet", 1 } });
    player.Record("user")["tid"] = 102;
});

}
