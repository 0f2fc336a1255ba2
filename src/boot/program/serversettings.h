#pragma once

#include <filesystem>
#include <string>

/// Points the running client at the servers that a file names, such as
///
///     { "worldIP": "game.example.org", "worldPort": 6001,
///       "requestEnterURL": "https://game.example.org/report", "requestDownloadURL": "https://game.example.org/version",
///       "authURL": "https://game.example.org/accounts", "payURL": "https://game.example.org/orders",
///       "token": "harbor", "publicKey": "lantrn" }
///
/// `token` and `publicKey` are the keys that these servers share with their clients. All other members are settings of
/// GlobalData; the eight above must be there. What is missing or wrong throws and names the file and the setting.
void UseServers(const std::filesystem::path& file);

/// Names the servers of such a file by all their addresses: "game.example.org,game.example.org:6001". Whoever keeps others has another
/// name.
std::string NameOfServers(const std::filesystem::path& file);
