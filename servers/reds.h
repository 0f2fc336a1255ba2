#pragma once

#include <cstdint>

namespace RedMessage {
enum class RedType : int32_t;
enum class RedNodeType : int32_t;
}

namespace server {

class Player;

// What waits for a player, which lights red dots in the client. After each request the server looks at all of it for everybody whose data
// the request has changed, and tells their clients at once. A login and a new connection are told everything.

/// One entry of the list "reds" in the player's record:
///
///     const server::Red gifts(RedMessage::RedType::FriendAction, [](const Player& player) { return !Waiting(player, "gifts").empty(); });
struct Red {
    /// `isLit` returns whether something waits for the player.
    Red(RedMessage::RedType entry, bool (*isLit)(const Player& player));
};

/// A kind of news that the client keeps until the player has looked. It is told again when more waits than before:
///
///     const server::News letters(RedMessage::RedNodeType::Social, [](Player& player) { return std::ssize(Waiting(player, "asks")); });
struct News {
    /// `waiting` returns how many things wait for the player.
    News(RedMessage::RedNodeType kind, int64_t (*waiting)(Player& player));
};

/// Tells a player's client what has come and what is gone since it was last told.
void TellNews(Player& player);
/// Has the client told everything again, such as when its connection was broken meanwhile.
void ForgetNews(Player& player);
/// Returns whether the client is still to be told everything again.
bool HasForgottenNews(Player& player);

}
