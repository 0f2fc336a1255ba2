#pragma once

#include "platform/data.h"

namespace server {

/// Returns the gems in the sockets of a piece of equipment as awards, such as "g_40101:1,g_40202:1". Whoever uses up a piece gives them
/// back to the player.
std::string GemsIn(const json::object& piece);

}
