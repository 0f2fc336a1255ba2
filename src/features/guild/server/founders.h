#pragma once

#include "platform/data.h"

#include <vector>

namespace server {
class Player;
}

namespace guilds {

/// A guild as the world keeps one, with nobody in it.
json::object NewGuild(json::object record);
/// The guilds that residents have founded, with their ids. Some residents have none, and apply to new ones.
std::vector<std::pair<int64_t, json::object>> ResidentsGuilds(int64_t now);
/// Returns a guild's notice. One that its residents wrote speaks the reader's language.
std::string NoteOf(const server::Player& reader, int64_t id, const std::string& note);

}
