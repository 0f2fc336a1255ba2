#pragma once

#include "platform/data.h"

/// The first minutes of a new player without the game server: the table base_newbie has the replies of a play-through, which come in its
/// order. It ends with the lessons, and then the server hears of the career that was chosen. The server decides whether there is such a
/// script, with "newBieUnused" in "baseInit".
namespace NewBieNoServer {

/// The step of rows that answer questions, which may come at any time.
inline constexpr int32_t anytime = -1;
/// Whether requests are answered here now.
bool IsOn();
/// The position in the script, which is kept on the device.
int32_t newbieID();
/// Returns whether the request is neither answered nor sent meanwhile.
bool IsIgnored(std::string_view api);

}
