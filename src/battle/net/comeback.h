#pragma once

#include "platform/data.h"
#include "platform/routine.h"

#include <string>

namespace M::Network {

/// Seconds for which a player tries to come back into a room after the connection was lost. In a battle between players, the others wait as
/// long.
constexpr double comebackLimit = 12;
/// Milliseconds for which a room keeps the place of a player who has lost the connection.
constexpr int32_t absenceLimit = 60'000;

/// Connects to the room server with the player's login. Does nothing if the connection to the game server was closed for good.
void DialRooms();

struct Comeback {
    bool isBack = false;
    bool isRoomOver = false; // true: the room no longer exists, or doesn't accept this player any more
};

/// Brings the player back into a room after the connection was lost. Gives up after `comebackLimit`.
Routine ComeBack(std::string room, Ptr<Comeback> result);

}
