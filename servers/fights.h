#pragma once

#include "servers/game.h"

/// The fights that players have begun. Only these count, and each only once.
namespace fights {

/// The player begins a fight of that kind. `what` says which, such as the stage or the opponent. The cost is taken, and comes back if the
/// player never sees this fight.
void Begin(server::Player& player, std::string_view kind, json::value what = true, const std::string& cost = {});
/// The fight has ended. Refuses unless the player has begun exactly this one. Returns whether that was today: one of yesterday uses up
/// nothing of the new day.
bool End(server::Player& player, std::string_view kind, const json::value& what = true);
/// Returns what the player has begun and not ended, or null.
json::value Open(const server::Player& player, std::string_view kind);
/// Returns the same as Open, and forgets it, as the fight has ended.
json::value Take(server::Player& player, std::string_view kind);
/// Throws a refusal unless the player has begun exactly this fight.
void Require(const server::Player& player, std::string_view kind, const json::value& what);

/// Marks the open fights as unseen (see ForgetUnseen). To be called when a player's game ends in the town, which clients leave for each
/// fight.
void LeaveUnseen(server::Player& player);
/// Takes that mark back, as the player goes to the fight after all, such as after a broken connection.
void See(server::Player& player);
/// Forgets an open fight that the player never saw, such as when somebody waited in vain for the answer and closed the game. Nobody has
/// lost that. Returns whether there was one.
bool ForgetUnseen(server::Player& player, std::string_view kind);

}
