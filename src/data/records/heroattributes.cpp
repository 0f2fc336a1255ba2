#include "data/ports/dataport.h"
#include "data/ports/fetter.h"
#include "data/ports/rune.h"
#include "data/ports/scienceperson.h"
#include "data/ports/title.h"
#include "data/ports/user.h"
#include "data/ports/wulin.h"
#include "data/tables/dresses.h"
#include "data/tables/heroes.h"
#include "data/base/rows.h"
#include "data/records/dress.h"
#include "data/records/equip.h"
#include "features/dress/model/dressport.h"
#include "features/mounts/model/rideport.h"
#include "data/records/item.h"
#include "data/records/manito.h"
#include "data/records/minigame.h"
#include "data/records/pet.h"
#include "data/records/ride.h"
#include "data/records/user.h"

// What makes up a hero's attributes. The sum is taken in single steps, in one order, so that client, server and battle
// servers come to the same power.

namespace {

Property Rate(Property sum)
{
    sum.isUpRate = true;
    return sum;
}

/// The main role's equipment serves all of the player's heroes.
Property Equipment(const User_pet& hero)
{
    const Ptr<User_pet> role = hero.IsPlayer() ? DataPort::user->Role() : nullptr;
    Property sum;
    for (const auto& piece : role ? role->Equips() : hero.Equips())
        sum += piece->Property();
    return sum;
}

Property Rides()
{
    Property sum;
    for (const auto& ride : DataPort::ride->GetUserRides(false)) {
        if (ride->equip != 0)
            sum += ride->Property();
    }
    return sum + User_ride::PerminentProperty();
}

/// The shares that the first worn costume adds.
Property DressShares()
{
    for (const auto& dress : DataPort::dress->GetUserDresses()) {
        if (dress->isequip) {
            Property shares;
            shares.InitValueFromJson(dress->BaseDress()->property, "%", true);
            return shares;
        }
    }
    return {};
}

/// What the player's fight level gives to heroes in a line-up.
Property FightLevel(const User_pet& hero)
{
    Property award;
    if (!hero.IsFormation())
        return award;
    const int32_t lv = DataPort::user->data->fightlv;
    if (const Ptr<Base_power_award> row = Rows<Base_power_award>().First([&](const auto& each) { return each.lv == lv; }))
        award.InitValueFromJson(row->award);
    return award;
}

Property Masks(const User_pet& hero)
{
    return Port_WuLing::Pro(hero.IsPlayer() ? DataPort::wulin->MyProperty().get() : hero.belongings.masks.get());
}

Property Research(int32_t part)
{
    return Rate(DataPort::sciencePerson->GetProperty(DataPort::sciencePerson->UserSciencePerson()->ListUserPerson, part, true));
}

}

Property User_pet::Property() const
{
    const Ptr<Base_pet> row = BasePet();
    const ::Property base(*row, false);
    if (lv == 0)
        return base;
    const bool isOwn = IsPlayer();
    const ::Property perLevel = Rate(::Property(*row, true)) * static_cast<float>(lv - 1);
    const Ptr<Base_grow> growth = BGrow();
    ::Property sum = Rate(Rate(base + perLevel) * (growth ? growth->growUp : 1)) + Equipment(*this);

    if (isOwn) {
        sum = sum * Rate(Research(Port_SciencePerson::Share) + DressShares());
        sum = sum + Rides() + DataPort::title->GetOwnUserProperty();
    }
    sum = sum + DataPort::rune->RuneProperty(*this);
    if (IsRole())
        sum = sum + Masks(*this);
    else if (isOwn)
        sum = sum + FightLevel(*this);
    sum = sum + DataPort::fetter->GetFetterProperty(*this, isOwn ? DataPort::fetter->Fetteres().get() : belongings.fetters.get());
    if (isOwn)
        sum = sum + User_dress::PerminentProperty() + Research(Port_SciencePerson::Addition);
    sum.SetRobotCoe(coe);
    return sum;
}
