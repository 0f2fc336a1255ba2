#pragma once

#include <cstdint>

namespace M::Battle {

struct FightEnd;

/// Fills in the request for the end of a ladder match in a room. Ladder matches outside of rooms have a request of their own.
void FillRoomLadder(FightEnd& end);
/// The fighting power of all heroes of this player in the room.
int64_t PowerOfTeam(int32_t number);

}
