#pragma once

#include <string_view>

namespace server {

class Player;
struct Words;

/// Sends a player by letter what was earned but not claimed before its time ended. `source` names what it was earned with. Without prizes
/// nothing is sent:
///
///     server::SendUnclaimed(player, { "Daily missions", "日常任务" }, "gold:4000,exp:800");
void SendUnclaimed(Player& player, const Words& source, std::string_view prizes);

}
