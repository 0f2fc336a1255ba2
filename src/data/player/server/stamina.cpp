#include "platform/values/members.h"
#include "servers/game.h"

// Stamina that grows back with time.

namespace {

using server::Player;

/// Adds one point of stamina for each interval since the last call, up to the maximum.
json::object Renew(Player& player, const json::object&)
{
    json::object& user = player.Record("user");
    const json::object& rules = player.Record("baseInit");
    const int64_t every = rules.at("renewActionTime").to_number<int64_t>(), most = rules.at("actionMax").to_number<int64_t>();
    const int64_t now = player.Now(), last = player.Has("actionTime"), held = player.Has("action");
    const int64_t grown = (now - last) / std::max<int64_t>(every, 1);
    if (grown < 1)
        return {};
    user["action"] = std::max(held, std::min(most, held + grown));
    user["actionTime"] = held + grown >= most ? now : last + grown * every;
    return {};
}

/// Full stamina doesn't grow, so the time for the next point begins when the player spends some of it.
const server::Watch spent("spend action", [](Player& player, const server::Deed& deed) {
    if (player.Has("action") + deed.count >= values::LongIn(player.Record("baseInit"), "actionMax"))
        player.Record("user")["actionTime"] = player.Now();
});

const server::Answers answers { { "Action.Renew", "", Renew } };

}
