#pragma once

#include <filesystem>
#include <string>

/// Prepares the data for servers that are new to this device, if the game has been played here before. `folder` is where the game will
/// store their data, and `servers` is their name (see NameOfServers).
///
/// Settings are copied, but logins aren't, because servers could misuse passwords for other servers. Versions before 2026-12-29 stored the
/// logins of all servers together. The servers of the last login get that login, and also the guests' accounts, whose passwords no player
/// knows. A message in the terminal says where other logins are.
void BeginFirstVisit(const std::filesystem::path& folder, const std::string& servers);

/// Finds the folder of a world whose host has had to change ports, and renames it to `folder`, so that its players keep their logins.
/// `mark` is the servers' (see MarkOfServers).
void FollowServers(const std::filesystem::path& folder, const std::string& mark);
