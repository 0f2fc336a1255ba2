#pragma once

#include "servers/game.h"

namespace server {

/// Adds values to the reply of a login that are not part of the player's data:
///
///     static const server::Greeting ranking([](server::Player&, json::object& reply) { reply["showRBt"] = true; });
struct Greeting {
    explicit Greeting(std::function<void(Player& player, json::object& reply)> add);
};

/// Adds the values of all greetings to the reply.
void Greet(Player& player, json::object& reply);

/// Registers a function that updates values which change as time passes, such as the number of feathers. It is called before and after each
/// request of the player, so that replies and red dots show the present state:
///
///     static const server::InTime souls(Recover);
struct InTime {
    explicit InTime(void (*renew)(Player& player));
};

/// Calls the functions of all `InTime` objects.
void KeepInTime(Player& player);

}
