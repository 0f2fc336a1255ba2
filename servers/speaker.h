#pragma once

#include "platform/data.h"

#include <string>
#include <vector>

namespace server {

class Player;

/// Who speaks, as lines of the world's and the guild's chats say it: name, level, time, uid, head icon, VIP level, the name again and the
/// costume.
std::string Speaker(Player& player);

/// Counts a line, an invitation or whatever else others get to read. Returns whether the player has sent more of them than anybody types,
/// or more than their share of what an audience gets (see Player::PayToSpeak).
bool IsFlood(Player& player, const std::string& audience = "");
/// Like IsFlood, but throws a refusal if it is one.
void RefuseFlood(Player& player, const std::string& audience = "");

/// Who reads what is said in public: everybody, or the player's guild.
constexpr const char* everybody = "world";
std::string GuildOf(Player& player);
/// Who reads a whisper. Friends have no audience in common with strangers: theirs is never too much.
std::string ReaderOf(Player& player, int64_t uid);

/// Whether somebody wants to hear nothing more of that player.
bool HasBlocked(const Player& player, int64_t uid);

/// Counts a question that the player wants to put on another one's screen, and returns whether it may show. Nobody gets two from the same
/// player within some seconds, nor any from those whom they have blocked. Those who are no friends have one question together in that time:
/// half a guild may belong to one person.
bool MayAsk(Player& player, Player& other);

/// How near somebody is to those who look through a list, or see others in town.
enum class Nearness : uint8_t { Stranger, FriendOfFriends, GuildMate, Friend };
/// Cheap enough to be asked for everybody in town. Residents are friends of everybody, and make nobody a friend of friends.
Nearness NearnessOf(const Player& player, const Player& other);

/// Adds an entry to a list that shows only so many, such as that of invitations. When there are too many, the latest of those goes who are
/// the least near.
void KeepSome(json::array& list, json::object entry, Nearness nearness, size_t most);

}
