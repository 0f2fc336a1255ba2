#pragma once

#include "servers/game.h"

namespace server {

/// Single values that only the reply of the login has, because they are no part of the player's data:
///
///     static const server::Greeting ranking([](server::Player&, json::object& reply) { reply["showRBt"] = true; });
struct Greeting {
    explicit Greeting(std::function<void(Player& player, json::object& reply)> add);
};

/// Adds a kind of news that the player doesn't know yet, by the number that red dots have for it.
void AddNews(json::object& reply, int32_t kind);

/// Adds them all.
void Greet(Player& player, json::object& reply);

}
