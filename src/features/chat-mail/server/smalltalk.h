#pragma once

#include "servers/game.h"

#include <utility>

/// Returns what two residents say to each other in the world chat on this day, which is counted since 1970: a remark and the answer to it.
std::pair<server::Words, server::Words> SmallTalkOf(int64_t day);
