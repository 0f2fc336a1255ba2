/*
 * Lists the main role and the player's summoned heroes as heads, and saves the one that is tapped
 * as the line-up of type_. InitFormation sets that type, so it should run before a tap. The mark
 * moves only when the server has replied.
 */
#include "ui/common/heroes/roomheroheads.h"

#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"

DESCRIBE(RoomHeroHeads)

void RoomHeroHeads::OnCreate()
{
    HeroPetHeadList::OnCreate();
    SelectHeadEvent.Add(*this, &RoomHeroHeads::ClickFormationCB);
}

void RoomHeroHeads::InitFormation(FormationType type)
{
    type_ = type;
    std::vector<Ptr<User_pet>> heroes;
    const Ptr<User_pet> role = DataPort::pet->GetRoleMain();
    if (role)
        heroes.push_back(role);
    // Records at level 0 are heroes not summoned yet, who can't fight.
    for (const auto& card : DataPort::pet->GetPetSort(/*career=*/0, /*heroType=*/0, /*lvUp=*/false, FormationType::Null))
        if (card->userPet && card->userPet->lv > 0)
            heroes.push_back(card->userPet);
    const auto placed = DataPort::pet->GetUserPetsInPosition(type);
    // With an empty line-up, the main role is marked.
    SetData(placed.empty() ? role : placed.front(), std::move(heroes));
}

/// Saves the tapped hero as the line-up.
void RoomHeroHeads::ClickFormationCB(Ptr<User_pet> hero)
{
    DataPort::pet->FormationSaveToApi(type_, std::to_string(hero->pid), [self = Ref<RoomHeroHeads>(*this), hero](const json::object&) {
        // The list may have been closed before the reply arrives.
        if (!self)
            return;
        self->SetCurrSelect(hero);
        self->changed();
    });
}
