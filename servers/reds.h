#pragma once

#include <cstdint>

namespace RedMessage {
enum class RedType : int32_t;
enum class RedNodeType : int32_t;
}

namespace server {

class Player;

// News for players, which light red dots in their clients. After each request, the server checks the news of all players whose data the
// request has changed, and notifies their clients at once. After a login or on a new connection, a client is notified of everything.

/// Registers one entry of the list "reds" in the player's record:
///
///     const server::Red gifts(RedMessage::RedType::FriendAction, [](const Player& player) { return !Waiting(player, "gifts").empty(); });
struct Red {
    /// `isLit` returns whether something waits for the player.
    Red(RedMessage::RedType entry, bool (*isLit)(const Player& player));
};

/// Registers a kind of news that the client stores until the player has looked at it. The client is notified again when there is more than
/// before:
///
///     const server::News letters(RedMessage::RedNodeType::Social, [](Player& player) { return std::ssize(Waiting(player, "asks")); });
struct News {
    /// `waiting` returns how many things wait for the player.
    News(RedMessage::RedNodeType kind, int64_t (*waiting)(Player& player));
};

/// Notifies a player's client of the news that have come or gone since the last call.
void TellNews(Player& player);
/// Makes the next `TellNews` send everything again, such as after a broken connection.
void ForgetNews(Player& player);
/// Returns whether everything still has to be sent again, as `ForgetNews` was called.
bool HasForgottenNews(Player& player);

}
