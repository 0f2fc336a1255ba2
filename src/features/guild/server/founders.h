#pragma once

#include "platform/data.h"

#include <vector>

namespace server {
class Player;
}

namespace guilds {

/// Returns the data of a new guild without members, in the form in which the server stores it.
json::object NewGuild(json::object record);

/// How long ago the residents' guilds were founded when a world begins: 23 days, in seconds.
constexpr int64_t foundedAgo = 2'000'000;

/// Returns the guilds of the residents with their ids. Some residents have no guild; they apply to guilds of players.
std::vector<std::pair<int64_t, json::object>> ResidentsGuilds(int64_t now);
/// Returns a guild's notice. If it is the original one of a residents' guild, it is in the reader's language.
std::string NoteOf(const server::Player& reader, int64_t id, const std::string& note);

}
