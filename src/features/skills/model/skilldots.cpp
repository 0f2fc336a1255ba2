#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/dots/rednode.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/port.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/skillstate.h"
#include "data/unlocks/btnfunccelltype.h"
#include "platform/values/numbers.h"

// The conditions under which skills have a red dot.

using namespace RedMessage;

namespace {

/// Returns whether the hero's level allows to raise a skill of level `lv`.
bool IsGrownEnough(const User_pet& hero, int32_t lv)
{
    const auto rule = Rows<Base_skill_lv>().First([&](const Base_skill_lv& each) { return each.lv == lv; });
    return hero.lv > lv && (!rule || hero.lv >= rule->pet_lv);
}

/// Returns whether the skill can be raised now: the hero's level is high enough, and the player can pay for it. False for a locked skill,
/// which has level 0.
bool CanRaise(const User_pet& hero, const User_skill& skill)
{
    const auto row = skill.BSkill();
    if (!row || skill.lv < 1 || skill.lv >= row->maxlv || !IsGrownEnough(hero, skill.lv)
        || DataPort::user->data->gold < row->GoldGet(skill.lv))
        return false;
    const std::string items = row->ResourcesGet(skill.lv, hero.pid);
    return items.empty() || DataPort::item->GetUserIsHasNum(items, /*isTip=*/false);
}

/// Returns whether the skill at this index needs a red dot: it can be raised, or the hero doesn't have it yet.
bool IsSkillNews(const User_pet& hero, const User_pet::Skillset& careers, int32_t career, int32_t place)
{
    const auto state = careers.find(career);
    if (state == careers.end())
        return false;
    const auto& skills = state->second->listUser;
    return place >= std::ssize(skills) || (skills[place] && CanRaise(hero, *skills[place]));
}

/// Returns the hero to whom a node for a skill belongs, or null if the player hasn't summoned this hero.
Ptr<User_pet> Summoned(const Node_Red& node)
{
    const auto hero = DataPort::pet->GetUserPetPID(node.Id(2));
    return hero && hero->lv != 0 ? hero : nullptr;
}

/// Returns whether a normal skill needs a red dot. The ids of its node are the career, the skill's index, and the hero.
bool IsNormalSkillNews(const Node_Red& node)
{
    const auto hero = Summoned(node);
    return hero && IsSkillNews(*hero, hero->DicSkillNormal(), node.Id(0), node.Id(1));
}

/// Returns whether the skill of the main hero's weapon can be raised. For main heroes, it takes the place of the ultimate skill.
bool CanRaiseWeaponSkill(const User_pet& role, int32_t career)
{
    const auto weapon = std::ranges::find_if(role.Equips(), [&](const auto& piece) {
        const auto row = piece->BaseEquip();
        return row && row->IsWeapon() && row->career == career && !row->skillid.empty();
    });
    if (weapon == role.Equips().end())
        return false;
    const int32_t skill = values::ParseInt((*weapon)->BaseEquip()->skillid), lv = (*weapon)->skillLv;
    Ptr<Base_wskill_lvup> current;
    int32_t top = 0;
    for (const auto& row : Rows<Base_wskill_lvup>().All()) {
        if (row->id != skill)
            continue;
        top = std::max(top, row->lv);
        if (row->lv == lv)
            current = row;
    }
    return current && lv < top && IsGrownEnough(role, lv) && DataPort::item->GetUserIsHasNum(current->skillCost, /*isTip=*/false)
        && DataPort::item->GetUserIsHasNum(current->Resource(role.pid), /*isTip=*/false);
}

/// Checks the ultimate skill or, for a main hero, the weapon's skill.
bool CanRaiseUltimate(const Node_Red& node)
{
    const auto hero = Summoned(node);
    if (!hero)
        return false;
    if (hero->BasePet()->lead != 0)
        return CanRaiseWeaponSkill(*hero, node.Id(0));
    return IsSkillNews(*hero, hero->DicSkillAoyi(), node.Id(0), node.Id(1));
}

const bool nodes
    = CheckNode("Node_SkillCanUpgrade", { 0, IsNormalSkillNews }) && CheckNode("Node_SkillAoyiCanUpgrade", { 0, CanRaiseUltimate });

/// Returns whether the main hero can learn or raise a skill at its level. False for the player's first main hero.
bool CanStudy()
{
    const auto role = DataPort::user->Role();
    return role && (DataPort::pet->IsPetCanStudySkill(*role) || DataPort::pet->IsPetCanUpgradeSkills(*role, /*gold=*/0));
}

const bool keys = CheckKey("role/upgradeSkill/study", { z主角技能 }, CanStudy)
    && CheckKey("role/upgradeSkill", { .function = z主角技能, .isKept = false }, [] { return IsRedBelow("role/upgradeSkill/"); });

}
