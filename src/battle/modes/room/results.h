#pragma once

namespace M::Battle {

struct FightEnd;

/// What the end of a ladder's match in a room tells the game server. Outside rooms, the ladder has an end of its own.
void FillRoomLadder(FightEnd& end);
/// The power of the heroes with whom a member of the room fights.
int64_t PowerOfTeam(int32_t number);

}
