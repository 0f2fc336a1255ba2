#pragma once

#include <string>

namespace server {

class Player;

/// Who speaks, as lines of the world's and the guild's chats say it: name, level, time, uid, head icon, VIP level, the name again and the
/// costume.
std::string Speaker(Player& player);

/// Counts a line, an invitation or whatever else others get to read. Returns whether the player has sent more of them than anybody types.
bool IsFlood(Player& player);
/// The same, and refuses it.
void RefuseFlood(Player& player);

/// Counts a question that the player wants to put on another one's screen, and returns whether it may show. Nobody gets two from the same
/// player within some seconds, nor any from those whom they have blocked. Those who are no friends have one question together in that time:
/// half a guild may belong to one person.
bool MayAsk(Player& player, Player& other);

}
