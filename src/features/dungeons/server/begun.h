#pragma once

#include "servers/game.h"

/// Only a fight that was begun counts, and only once.
namespace server {

void NoteBegun(Player& player, std::string_view kind, int64_t id);
/// Refuses if the last fight that began was another one.
void TakeBegun(Player& player, std::string_view kind, int64_t id);

}
