#pragma once

#include "servers/game.h"

namespace server {

/// Single values that only the reply of the login has, because they are no part of the player's data:
///
///     static const server::Greeting ranking([](server::Player&, json::object& reply) { reply["showRBt"] = true; });
struct Greeting {
    explicit Greeting(std::function<void(Player& player, json::object& reply)> add);
};

/// Adds the values of all greetings to the reply.
void Greet(Player& player, json::object& reply);

/// What grows, comes back or ends by itself as time passes, such as feathers. It is brought up to date before each request of the player's
/// own, and again after it, so that every reply and every red dot tells what there is now:
///
///     static const server::InTime souls(Recover);
struct InTime {
    explicit InTime(void (*renew)(Player& player));
};

/// Calls everything that InTime has registered.
void KeepInTime(Player& player);

}
