#pragma once

#include "port.h"

class LadderController;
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

    /// Redraws the ladder screen, if it is open.
    void UpdateBaseInfo() const;
    void SetLadderFormation(const json::value& pets);
    const std::vector<Ptr<User_pet>>& GetLoadderFormation() const { return ladderFoamtion; }
    void removeUserLadder();
    void Destroy() override;

    Signal<Ptr<User_ladder>> OnValueChange;
    Ptr<User_ladder> userLadder;
    /// The open ladder screen: it enters itself.
    Ref<LadderController> ladderController;
    std::vector<Ptr<User_pet>> ladderFoamtion;
    /// The team's power as last reported to the server; -1 when it has to be reported.
    int32_t fightLadder = -1;
};
