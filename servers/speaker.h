#pragma once

#include <string>

namespace server {

class Player;

/// Who speaks, as lines of the world's and the guild's chats say it: name, level, time, uid, head icon, VIP level, the name again and the
/// costume.
std::string Speaker(Player& player);

/// Counts a line, an invitation or whatever else others get to read. Returns whether the player has sent more of them than anybody types,
/// or more than their share of what an audience gets (see Player::PayToSpeak).
bool IsFlood(Player& player, const std::string& audience = "");
/// The same, and refuses it.
void RefuseFlood(Player& player, const std::string& audience = "");

/// Who reads what is said in public: everybody, or the player's guild.
constexpr const char* everybody = "world";
std::string GuildOf(Player& player);
/// Who reads a whisper. Friends have no audience in common with strangers: theirs is never too much.
std::string ReaderOf(Player& player, int64_t uid);

/// Counts a question that the player wants to put on another one's screen, and returns whether it may show. Nobody gets two from the same
/// player within some seconds, nor any from those whom they have blocked. Those who are no friends have one question together in that time:
/// half a guild may belong to one person.
bool MayAsk(Player& player, Player& other);

}
