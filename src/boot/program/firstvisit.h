#pragma once

#include <filesystem>
#include <string>

/// What a device on which the game has been played before brings to servers that are new to it: `folder` is where the game will keep what
/// belongs to them, `servers` their name (see NameOfServers).
///
/// The settings come along, but no login: servers could do what they like with other servers' passwords. Earlier versions kept the logins
/// of all servers together. So those that the last login was for get it, and the guests, whose passwords no player knows. The terminal
/// tells where other logins are.
void BeginFirstVisit(const std::filesystem::path& folder, const std::string& servers);
