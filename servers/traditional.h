#pragma once

#include <string>

namespace server {

/// Writes simplified Chinese in traditional letters, with the words that players in Taiwan use. Other texts stay as they are.
/// The tables and texts of the game are made with it, and `server::Say` speaks through it.
std::string Traditional(const std::string& simplified);

}
