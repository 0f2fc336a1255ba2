#pragma once

#include "servers/game.h"

#include <utility>

/// Returns what two residents say to each other in the world chat, a remark and the answer to it. Another number gives another talk.
std::pair<server::Words, server::Words> SmallTalkOf(int64_t number);
