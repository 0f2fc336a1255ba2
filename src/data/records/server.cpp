#include "servers/game.h"

namespace {

const server::Answers power {
    { "Fight.UpdateFight",
        [](server::Player& player, const json::object& params) {
            player.Record("user")["fight"] = params.at("fight");
            return json::object();
        } },
};

}
