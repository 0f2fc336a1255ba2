#pragma once

#include "data/base/port.h"

struct User_newRank;

/// The player's prizes in the ranking activity of new servers.
class Port_newRank : public Port {
public:
    void Load(const json::value& value);
    /// Returns whether the player can collect the prize of this kind of ranking.
    bool IsRankTypeCanGetPrize(int32_t type) const;
    void Destroy() override;

    Signal<Ptr<User_newRank>> OnValueChange;
    Ptr<User_newRank> userNewRank;
};
