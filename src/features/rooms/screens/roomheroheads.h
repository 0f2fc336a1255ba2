#pragma once

#include "features/heroes/model/formationvo.h"
#include "ui/common/heroes/headlist.h"

/// The heads of the player's heroes in a room where each player brings one: a tap sends another one into the fight.
/// `<RoomHeroHeads id="listFroamt" cell="HeroPetHeadCell" flow="row"/>`
class RoomHeroHeads : public HeroPetHeadList {
public:
    /// Shows the heroes who may fight. The one in that line-up is marked.
    void InitFormation(FormationType type);

    Signal<> changed; // the line-up has another hero now

private:
    void OnCreate() override;
    void ClickFormationCB(Ptr<User_pet> hero);

    FormationType type_ = FormationType::TEAM_BOSS;
};
