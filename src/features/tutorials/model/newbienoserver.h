#pragma once

#include "platform/data.h"

/// Lets a new player play the first minutes without the game server. The table base_newbie contains recorded replies in their order, which
/// answer the client's requests. The script ends with the tutorial, and the client then sends the chosen career to the server. The server
/// enables the script with "newBieUnused" in "baseInit".
namespace NewBieNoServer {

/// The value of Base_newbie::step for replies to questions, which the client may ask at any time.
inline constexpr int32_t anytime = -1;
/// Returns whether requests are answered by the script now.
bool IsOn();
/// Returns the position in the script, which is stored on the device.
int32_t newbieID();
/// Returns whether a request is neither answered nor sent to the server while the script runs.
bool IsIgnored(std::string_view api);

}
