#include "servers/game.h"

// What tips about things need from the server.

namespace {

using server::Player;

/// Adds the record "getWays" to the player's data. It makes the client search the shops' goods for where things can be got.
const server::Share sources("ways", [](Player& player) { player.Record("getWays"); });

}
