#include "servers/game.h"

namespace {

const server::Answers power {
    { "Fight.UpdateFight",
        [](server::Player& player, const json::object& wish) {
            player.Record("user")["fight"] = wish.at("fight");
            return json::object();
        } },
};

}
