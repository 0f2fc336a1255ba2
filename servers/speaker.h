#pragma once

#include "platform/data.h"

#include <functional>
#include <string>
#include <vector>

namespace server {

class Player;

/// Returns the sender of a chat line in the format of the world's and the guild's chats: name, level, time, uid, head icon, VIP level, the
/// name again and the costume.
std::string Speaker(Player& player);
/// Shows a line with a link in the world chat of those `readers` who are online. `jump` is the chat's code for the kind of link, and
/// `prote` says where it leads. `words` returns the text in the reader's language.
void CallInChat(Player& player, const std::vector<std::reference_wrapper<Player>>& readers, int32_t jump, const json::value& prote,
    const std::function<std::string(const Player& reader)>& words);

/// Counts a chat line, an invitation or anything else that others get to read. Returns whether the player has sent more of them than
/// anybody types, or more than their share of what an audience gets (see Player::PayToSpeak).
bool IsFlood(Player& player, const std::string& audience = "");
/// The same as `IsFlood`, but throws a refusal instead of returning true.
void RefuseFlood(Player& player, const std::string& audience = "");

/// The audiences of public chat lines: everybody, or the player's guild.
constexpr const char* everybody = "world";
std::string GuildOf(Player& player);
/// Returns the audience for a whisper to the player with this uid. All strangers share one, while friends get an empty text, which stands
/// for no shared limit.
std::string ReaderOf(Player& player, int64_t uid);

/// Whether the player has blocked the one with this uid.
bool HasBlocked(const Player& player, int64_t uid);

/// Counts a question that a player wants to show on another one's screen, and returns whether it may appear. Nobody gets two from the same
/// player within some seconds, nor any from those whom they have blocked. All who aren't friends share one question in that time, as half a
/// guild may be accounts of one person.
bool MayAsk(Player& player, Player& other);

/// How close another player is to somebody who looks through a list, or sees others in town.
enum class Nearness : uint8_t { Stranger, FriendOfFriends, GuildMate, Friend };
/// Returns how close `other` is to the player. This is quick enough to be called for everybody in town. Residents are friends of everybody,
/// but two players with the same resident as a friend don't become friends of friends.
Nearness NearnessOf(const Player& player, const Player& other);

/// Adds an entry to a list with at most `most` entries, such as that of invitations. If the list is too long, removes the latest entry of
/// those who are the least close.
void KeepSome(json::array& list, json::object entry, Nearness nearness, size_t most);

}
