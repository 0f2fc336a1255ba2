#pragma once

#include "platform/room/player.h"

/// Players of a guild who came into a room together, to fight on one side. Each names the others: nobody gets among them by claiming to.
struct RoomTeam {
    /// The key of a player that holds the user ids of the whole team. Residents hear from the game server which team is theirs.
    static constexpr auto Key = "np33";

    /// Returns the player's team, in the order of the members.
    static std::vector<Ptr<room::Player>> Of(const room::Player& player, const std::vector<Ptr<room::Player>>& members);
    static int32_t GuildOf(const room::Player& player);
};
