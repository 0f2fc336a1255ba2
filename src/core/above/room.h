#pragma once

#include "core/above/provided.h"
#include "platform/room/player.h"
#include "platform/signal.h"

namespace above {

/// A battle of several players in a room. NetInGameManager, in battle/modes/room, provides it.
class Room {
public:
    virtual ~Room() = default;

    /// Whether the present battle is one.
    virtual bool IsFighting() { return false; }
    /// Whether the players fight together against a boss, and not against each other.
    virtual bool IsTogether() { return false; }
    /// Whether two players fight without revivals.
    virtual bool IsDuel() { return false; }

    /// Returns the number of this machine's player, even if the player has already left the room.
    virtual int32_t OwnNumber() { return -1; }
    /// Returns the name of a player by his number, or null if it isn't known yet.
    virtual const std::string* NameOf(int32_t /*player*/) { return nullptr; }
    virtual int32_t CampOf(int32_t /*player*/) { return 0; }
    /// Returns the signal that is emitted when a player may have missed calls, or null outside of such battles.
    virtual Signal<Ptr<::room::Player>>* Missed() { return nullptr; }
};

inline constinit Provided<Room> room;

}
