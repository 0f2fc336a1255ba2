#pragma once

#include "data/base/port.h"

struct User_ladder;
struct User_pet;

/// The ladder, in which players fight for places: the player's place, and the fights left today.
class Port_Ladder : public Port {
public:
    Port_Ladder();

    void Load(const json::value& value);
    /// Loads the player's record from a reply, and tells the open screens.
    void refreshPlayers(const json::value& value);

    /// Returns whether the player has fights left today.
    bool isCanChanglle() const;
    /// Returns whether the player's VIP level allows buying more fights.
    bool isCanAddCountChanglle() const;

    /// Makes the ladder screen, if it is open, update the player's data.
    void UpdateBaseInfo() const { onUpdateBaseInfo(); }
    void SetLadderFormation(const json::value& pets);
    const std::vector<Ptr<User_pet>>& GetLoadderFormation() const { return ladderFoamtion; }
    void removeUserLadder();
    void Destroy() override;

    Signal<Ptr<User_ladder>> OnValueChange;
    Signal<> onUpdateBaseInfo;
    Ptr<User_ladder> userLadder;
    std::vector<Ptr<User_pet>> ladderFoamtion;
    /// The team's fight power that was last reported to the server; -1 if it must be reported again.
    int32_t fightLadder = -1;
};
