#pragma once

#include "servers/game.h"

namespace leftmatch {

/// Tells a player by letter how a match has counted whose result didn't show, since the player had left it.
void Report(server::Player& player, const server::Words& arena, bool isWon, int64_t points, std::string_view prizes = {});

}
