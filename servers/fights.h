#pragma once

#include "servers/game.h"

/// The fights that players have begun. Features accept a result only for one of these, and only once.
namespace fights {

/// Begins a fight of the given kind. `what` identifies it, such as by the stage or the opponent. The player pays the cost now, and gets it
/// back if they never see this fight.
void Begin(server::Player& player, std::string_view kind, json::value what = true, const std::string& cost = {});
/// Ends a fight. Refuses unless the player has begun exactly this one. Returns whether it was begun today: a fight of yesterday uses up no
/// attempts of the new day.
bool End(server::Player& player, std::string_view kind, const json::value& what = true);
/// Returns `what` of the open fight of this kind, or null if there is none.
json::value Open(const server::Player& player, std::string_view kind);
/// Returns the same as `Open`, and removes the fight, as it has ended.
json::value Take(server::Player& player, std::string_view kind);
/// Throws a refusal unless the player has begun exactly this fight.
void Require(const server::Player& player, std::string_view kind, const json::value& what);

/// Marks the open fights as unseen (see ForgetUnseen). Call it when a player's connection ends in the town: clients leave the town for each
/// fight, so the player hasn't seen these.
void LeaveUnseen(server::Player& player);
/// Removes the marks of `LeaveUnseen`, as the player enters the fight after all, such as after a broken connection.
void See(server::Player& player);
/// Removes an open fight that the player never saw, because they closed the game while waiting for it. It doesn't count as lost. Returns
/// whether there was one.
bool ForgetUnseen(server::Player& player, std::string_view kind);

}
