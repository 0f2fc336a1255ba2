#include "servers/game.h"

namespace {

using server::Player;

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
