#pragma once

#include "platform/data.h"

class World;

namespace M::Battle {

struct FightEnd;

/// Fills in the request for the end of a ladder match in a room. Ladder matches outside of rooms have a request of their own.
void FillRoomLadder(FightEnd& end);
/// The fighting power of all heroes of this player in the room.
int64_t PowerOfTeam(int32_t number);

/// The results that this battle server reports to the game server. It doesn't end before they are confirmed.
class Reports {
public:
    explicit Reports(World&) { }

    /// Reports how a battle has ended for one player. If "enemyPower" is 0, the opponents count as equally strong. In "unique_code", the
    /// game server replaces the room's name by that of the battle, which is unique.
    void Send(json::object result) const;
    bool AreConfirmed() const { return *unconfirmed_ == 0; }

private:
    Ptr<int32_t> unconfirmed_ = New<int32_t>(0); // shared with the callbacks
};

}
