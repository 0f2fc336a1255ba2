#pragma once

#include "servers/game.h"

/// The fights of dungeons among those that players have begun (servers/fights.h).
namespace server {

void NoteBegun(Player& player, std::string_view kind, int64_t id);
/// The fight has ended. Refuses if it wasn't begun. Returns whether it was begun today: one of yesterday uses up nothing of the new day.
bool TakeBegun(Player& player, std::string_view kind, int64_t id);

}
