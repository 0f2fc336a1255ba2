#include "servers/game.h"

#include "platform/values/convert.h"

// What the tips of things and players ask for.

namespace {

using server::Player;

/// Tells the client that the goods of the shops come along: it looks there for where things can be got.
const server::Share sources("ways", [](Player& player) { player.Record("getWays"); });

const server::Answers players {
    { "PK.getPlayersData", "fid player, pid? number",
        [](Player& player, const json::object& params) -> json::object {
            const json::value* hero = params.if_contains("pid");
            return { { "player", player.Other(params.at("fid")).Card(hero ? values::ParsedLong(*hero) : 0) } };
        } },
};

}
