#pragma once

#include "data/ports/port.h"

struct User_ladder;
struct User_pet;

/// The ladder: the player's place, and the fights left today.
class Port_Ladder : public Port {
public:
    Port_Ladder();

    void Load(const json::value& value);
    void refreshPlayers(const json::value& value);

    bool isCanChanglle() const;
    /// Whether the player's VIP level allows more fights to be bought.
    bool isCanAddCountChanglle() const;

    /// Has the ladder screen, if it is open, draw the player anew.
    void UpdateBaseInfo() const { onUpdateBaseInfo(); }
    void SetLadderFormation(const json::value& pets);
    const std::vector<Ptr<User_pet>>& GetLoadderFormation() const { return ladderFoamtion; }
    void removeUserLadder();
    void Destroy() override;

    Signal<Ptr<User_ladder>> OnValueChange;
    Signal<> onUpdateBaseInfo;
    Ptr<User_ladder> userLadder;
    std::vector<Ptr<User_pet>> ladderFoamtion;
    /// The team's power as last reported to the server; -1 when it has to be reported.
    int32_t fightLadder = -1;
};
