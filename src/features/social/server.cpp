#include "servers/game.h"

namespace {

using server::Player;

const server::Share titles("social.titles", [](Player& player) {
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
