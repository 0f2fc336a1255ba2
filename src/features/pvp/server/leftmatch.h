#pragma once

#include "servers/game.h"

namespace leftmatch {

/// Sends a player the result of a match by mail, because the player had left it before the end.
void Report(server::Player& player, const server::Words& arena, bool isWon, int64_t points, std::string_view prizes = {});

}
