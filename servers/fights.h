#pragma once

#include "servers/game.h"

#include <optional>

/// The fights that players have begun. Features accept a result only for one of these, and only once.
namespace fights {

/// A fight that has ended. It belongs to the day on which it began: one of yesterday uses up no attempt of the new day, and if it doesn't
/// count, it brings none back.
struct Ended {
    json::value what; // see Begin
    bool isOfToday = false;
};

/// Begins a fight of the given kind. `what` identifies it, such as by the stage or the opponent. The player pays the cost now, and gets it
/// back if they never see this fight.
void Begin(server::Player& player, std::string_view kind, json::value what = true, const std::string& cost = {});
/// Ends a fight. Refuses unless the player has begun exactly this one. Returns whether it was begun today (see Ended).
bool End(server::Player& player, std::string_view kind, const json::value& what = true);
/// Returns `what` of the open fight of this kind, or null if there is none.
json::value Open(const server::Player& player, std::string_view kind);
/// Ends the open fight of this kind, and returns it, or nullopt if there is none.
std::optional<Ended> Take(server::Player& player, std::string_view kind);
/// Throws a refusal unless the player has begun exactly this fight.
void Require(const server::Player& player, std::string_view kind, const json::value& what);

/// Marks the open fights of the last minute as unseen (see ForgetUnseen). Call it when a player's connection ends in the town: clients
/// leave the town for each fight, so the player hasn't seen these.
void LeaveUnseen(server::Player& player);
/// Removes the marks of `LeaveUnseen`, as the player enters the fight after all, such as after a broken connection.
void See(server::Player& player);
/// Ends an open fight that the player never saw, because they closed the game while waiting for it. It doesn't count as lost. Returns the
/// fight, or nullopt if there is none.
std::optional<Ended> ForgetUnseen(server::Player& player, std::string_view kind);

}
