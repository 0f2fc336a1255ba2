#pragma once

#include <string>

namespace server {

/// Converts simplified Chinese into traditional letters, with the words that players in Taiwan use. Other texts stay as they are. Both the
/// tables and texts of the game and `server::Say` use this.
std::string Traditional(const std::string& simplified);

}
