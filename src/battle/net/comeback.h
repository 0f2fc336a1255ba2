#pragma once

#include "platform/data.h"
#include "platform/routine.h"

#include <string>

namespace M::Network {

/// Dials the room server with the player's login.
void DialRooms();

struct Comeback {
    bool isBack = false;
    bool isRoomOver = false; // it is gone, or takes this player no more
};

/// Brings a player back into a room after the connection was lost, or gives up after some seconds.
Routine ComeBack(std::string room, Ptr<Comeback> result);

}
