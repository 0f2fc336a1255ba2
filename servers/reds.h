#pragma once

#include <cstdint>

namespace RedMessage {
enum class RedType : int32_t;
}

namespace server {

class Player;

/// One entry of the list "reds" in the player's record, which lights red dots in the client. The server looks at all of them after each
/// request of a player:
///
///     const server::Red gifts(RedMessage::RedType::FriendAction, [](Player& player) { return !Waiting(player, "gifts").empty(); });
struct Red {
    /// `isLit` returns whether something waits for the player.
    Red(RedMessage::RedType entry, bool (*isLit)(Player& player));
};

}
