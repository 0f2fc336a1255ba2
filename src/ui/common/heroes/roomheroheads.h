#pragma once

#include "data/heroes/formationvo.h"
#include "ui/common/heroes/headlist.h"

/// The heads of the player's heroes, in a room where each player brings one hero. A tap on a head chooses that hero for the fight.
/// `<RoomHeroHeads id="listFroamt" cell="HeroPetHeadCell" flow="row"/>`
class RoomHeroHeads : public HeroPetHeadList {
public:
    /// Shows the heroes who may fight, and marks the one in the given line-up.
    void InitFormation(FormationType type);

    Signal<> changed; // emitted when the player has chosen another hero

private:
    void OnCreate() override;
    void ClickFormationCB(Ptr<User_pet> hero);

    FormationType type_ = FormationType::TEAM_BOSS;
};
