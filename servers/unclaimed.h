#pragma once

#include <string_view>

namespace server {

class Player;
struct Words;

/// Sends a player a letter with prizes that were earned but not claimed in time. `source` says what they were earned with. Without prizes,
/// nothing is sent:
///
///     server::SendUnclaimed(player, { "Daily missions", "日常任务" }, "gold:4000,exp:800");
void SendUnclaimed(Player& player, const Words& source, std::string_view prizes);

}
