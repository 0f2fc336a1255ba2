#pragma once

#include "platform/room/player.h"

/// The players of a guild who came into a room together, to fight on the same side. Each of them must name the others in his keys, so that
/// a stranger can't join the team by claiming to belong to it.
struct RoomTeam {
    /// The key of a player that contains the user ids of his whole team. Players who are controlled by the game server get it from there.
    static constexpr auto Key = "np33";

    /// Returns the player and his teammates, in the order of `members`.
    static std::vector<Ptr<room::Player>> Of(const room::Player& player, const std::vector<Ptr<room::Player>>& members);
    static int32_t GuildOf(const room::Player& player);
};
