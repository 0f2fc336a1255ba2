#pragma once

#include <filesystem>
#include <string>

/// Makes the running client use the servers that a file names, such as
///
///     { "worldIP": "game.example.org", "worldPort": 6001,
///       "requestEnterURL": "https://game.example.org/report", "requestDownloadURL": "https://game.example.org/version",
///       "authURL": "https://game.example.org/accounts", "payURL": "https://game.example.org/orders",
///       "token": "harbor", "publicKey": "lantrn" }
///
/// `token` and `publicKey` are keys that these servers share with their clients. All other members are settings of GlobalData. The eight
/// members above are required. If one is missing or invalid, an exception names the file and the setting.
void UseServers(const std::filesystem::path& file);

/// Returns a name for the servers in such a file. It consists of their addresses, such as "game.example.org,game.example.org:6001", so
/// different servers have different names.
std::string NameOfServers(const std::filesystem::path& file);

/// Returns a digest of the keys that these servers share with their clients. A world keeps it when its ports change.
std::string MarkOfServers(const std::filesystem::path& file);
