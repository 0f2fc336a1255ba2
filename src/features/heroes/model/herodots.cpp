#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/dots/rednode.h"
#include "data/gems-items/records.h"
#include "data/gems-items/runeport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/btnfunccelltype.h"

// The conditions under which the red dots of heroes, runes and star parts are shown.

using namespace RedMessage;

namespace {

/// Returns the hero of a node, or null if the player hasn't summoned that hero.
Ptr<User_pet> Summoned(const Node_Red& node)
{
    const auto hero = DataPort::pet->GetUserPetPID(node.Id());
    return hero && hero->lv != 0 ? hero : nullptr;
}

bool CanSummon(const Node_Red& node)
{
    const auto hero = DataPort::pet->GetUserPetPID(node.Id());
    return hero && PetPort::IsPetCanCallUp(*hero);
}

bool CanWearRune(const Node_Red& node)
{
    const auto hero = Summoned(node);
    return hero && PetPort::IsCanEquipRune(*hero);
}

/// Returns whether a hero's runes can be raised: all runes of the current tier are set, and there is another tier.
bool CanRaiseRunes(const Node_Red& node)
{
    const auto hero = Summoned(node);
    return hero && Port_Rune::isCheckWearRuneEnough(*hero)
        && DataPort::rune->SelectFirstBaseRuneUpgrade(hero->upgrade + 1, hero->BasePet()->heroType);
}

bool CanRiseStar(const Node_Red& node)
{
    const auto hero = Summoned(node);
    return hero && DataPort::pet->IsPetCanRiseUp2(*hero);
}

/// Returns whether the player hasn't looked at a new star part yet. Only parts of a high quality count.
bool IsGoodPartNew(const Node_Red& node)
{
    const auto part = DataPort::petStar->GetUserByID(node.Id());
    return part && part->pos < 1 && part->isNew && part->BaseData()->quality > 2;
}

/// Returns whether a place for star parts is free and the player has a part for it.
bool CanFillPlace(const Node_Red& node)
{
    const auto& parts = DataPort::petStar->GetUserAll();
    const int32_t place = node.Id();
    return std::ranges::none_of(parts, [&](const auto& part) { return part->pos == place; })
        && std::ranges::any_of(parts, [&](const auto& part) { return part->pos == 0 && part->BaseData()->pos == place; });
}

const bool nodes = CheckNode("Node_HeroSummon", { 0, CanSummon }) && CheckNode("Node_HeroRuneDress", { y英雄符文, CanWearRune })
    && CheckNode("Node_HeroRuneRiseUp", { y英雄符文, CanRaiseRunes }) && CheckNode("Node_HeroStarUp", { w武将, CanRiseStar })
    && CheckNode("Node_PetStarCellGetNew", { j将星, IsGoodPartNew }) && CheckNode("Node_PetStarSet", { j将星, CanFillPlace });

/// Returns whether the heroes' total power suffices for the next award. After the last award this is false.
bool IsPowerAwardReached()
{
    const int32_t next = DataPort::user->data->fightlv + 1;
    const auto award = Rows<Base_power_award>().First([&](const Base_power_award& row) { return row.lv == next; });
    return award && float(DataPort::pet->GetAllHeroPetFight()) / float(award->fight) >= 1;
}

const bool keys = CheckKey("hero", {}, [] { return DataPort::pet->IsHasCanCallHero() || IsRedBelow("hero/"); })
    && CheckKey("hero/addFightPower", {}, IsPowerAwardReached) && CheckKey("hero/rune", {}, [] { return 0; })
    && CheckKey("role/property/grow", {},
        [] {
            const auto role = DataPort::user->Role();
            return role && DataPort::pet->IsPetCanRiseUp2(*role);
        })
    && CheckKey("role/property", { .isKept = false }, [] { return IsRedBelow("role/property/"); })
    && CheckKey("role", { .isKept = false }, [] { return IsRedBelow("role/"); });

}
