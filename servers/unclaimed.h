#pragma once

#include <string_view>

namespace server {

class Player;

/// Sends a player by letter what was earned but not claimed before its time ended. `source` names what it was earned with, in the
/// player's language. Without prizes nothing is sent:
///
///     server::SendUnclaimed(player, server::Say({ "Daily missions", "日常任务" }), "gold:4000,exp:800");
void SendUnclaimed(Player& player, std::string_view source, std::string_view prizes);

}
