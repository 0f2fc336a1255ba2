#pragma once

namespace M::Battle {

struct FightEnd;

/// What the end of a match in a room tells the game server, and what its result shows: the ladder's and the ranked one. Both have
/// ends of their own outside rooms.
void FillRoomLadder(FightEnd& end);
void FillRoomMatch(FightEnd& end);
/// The power of the heroes with whom a member of the room fights.
int64_t PowerOfTeam(int32_t number);

}
