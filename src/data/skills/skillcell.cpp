#include "data/skills/skillcell.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/port.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/ultimates.h"
#include "data/texts/language.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

using M::Language;

SkillSystemCellVo::List SkillSystemCellVo::ListOf(const Ptr<User_pet>& hero, SkillStatuVo::Kind kind, int32_t career)
{
    const User_pet::Skillset& careers = kind == SkillStatuVo::Normal ? hero->DicSkillNormal()
        : kind == SkillStatuVo::Aoyi                                 ? hero->DicSkillAoyi()
                                                                     : hero->DicSkillAwake();
    List list;
    const auto found = careers.find(career);
    if (found == careers.end())
        return list;
    const SkillStatuVo& state = *found->second;
    // True if the player uses a master's ultimate skill in place of the hero's own.
    const bool isReplaced = kind == SkillStatuVo::Aoyi && ChosenUltimate(*hero, career);
    for (size_t i = 0; i < state.listUser.size(); ++i) {
        const auto vo = New<SkillSystemCellVo>();
        vo->up = hero;
        vo->bp = hero->BasePet();
        vo->bs = state.listBase[i];
        vo->skillUser = state.listUser[i];
        vo->career = career;
        vo->type = kind == SkillStatuVo::Aoyi ? Ultimate : Plain;
        vo->index = static_cast<int32_t>(i);
        vo->skillLv = vo->skillUser->lv;
        vo->putPos = !isReplaced && i < state.putOns.size() ? values::ParseInt(state.putOns[i]) : 0;
        list.push_back(vo);
    }
    return list;
}

Ptr<SkillSystemCellVo> SkillSystemCellVo::WeaponOf(const Ptr<User_pet>& hero)
{
    const auto& worn = hero->Equips();
    const auto piece = std::ranges::find_if(worn, [](const auto& each) { return !each->BaseEquip()->skillid.empty(); });
    if (piece == worn.end())
        return nullptr;
    const auto row = DBH().GetBaseData<Base_skill>(values::Entry((*piece)->BaseEquip()->skillid, 0));
    if (!row)
        return nullptr;
    const auto vo = New<SkillSystemCellVo>();
    vo->up = hero;
    vo->bp = hero->BasePet();
    vo->bs = row;
    vo->type = Weapon;
    vo->career = (*piece)->BaseEquip()->career;
    vo->eid = (*piece)->id;
    vo->skillLv = (*piece)->skillLv;
    vo->skillUser = New<User_skill>(vo->skillLv, hero->pid, row->id, /*equip=*/0);
    return vo;
}

Ptr<SkillSystemCellVo> SkillSystemCellVo::Find(const List& list, int32_t skill)
{
    const auto found = std::ranges::find_if(list, [skill](const auto& vo) { return vo->bs->id == skill; });
    return found == list.end() ? nullptr : *found;
}

Ptr<SkillSystemCellVo> SkillSystemCellVo::Renewed() const
{
    const auto own = DataPort::pet->GetUserPetPID(up->pid);
    const auto& hero = own ? own : up;
    if (bs->type == SkillType::Weapon) {
        const auto weapon = WeaponOf(hero);
        return weapon && weapon->eid == eid ? weapon : nullptr;
    }
    const auto kind = bs->type == SkillType::Ultimate ? SkillStatuVo::Aoyi
        : bs->type == SkillType::Awake                ? SkillStatuVo::Awake
                                                      : SkillStatuVo::Normal;
    return Find(ListOf(hero, kind, career), bs->id);
}

bool SkillSystemCellVo::IsLocked() const { return bs->type == SkillType::Normal && skillUser && skillUser->lv < 1; }

Ptr<Base_wskill_lvup> SkillSystemCellVo::MaxLV_Equip() const
{
    return up->IsRole() ? DBH().SelectFirstDB<Base_wskill_lvup>("base_wskill_lvup", "id = ?", "lv DESC", { bs->id }) : nullptr;
}

Ptr<Base_wskill_lvup> SkillSystemCellVo::BaseLvUp_Equip() const
{
    return up->IsRole() ? DBH().SelectFirstDB<Base_wskill_lvup>("base_wskill_lvup", "id = ? and lv = ?", {}, { bs->id, skillLv }) : nullptr;
}

int32_t OpeningStep(const Base_skill_open& rule) { return rule.grow > 0 ? rule.grow : rule.lv; }

Ptr<User_skill> OpenedByGrowth(const User_pet& hero)
{
    const auto rule = DataPort::pet->ListBaseSkillOpen.First(
        [&](const Base_skill_open& row) { return row.type == 1 && OpeningStep(row) == hero.grow; }); // type 1: by growth
    const auto& skills = hero.Skills(); // the first one is the normal attack
    if (!rule || hero.IsRole() || rule->sort < 0 || rule->sort >= std::ssize(skills))
        return nullptr;
    // The table has more steps than some heroes have normal skills. In their lists, the ultimate skills follow.
    const auto row = skills[rule->sort]->BSkill();
    return row && row->type == SkillType::Normal ? skills[rule->sort] : nullptr;
}

// ---- The next level ----

SkillRise::SkillRise(const SkillSystemCellVo& vo)
    : vo(vo)
    , isWeapon(vo.bs->type == SkillType::Weapon)
    , lv(vo.skillLv)
    , maxLv(vo.bs->maxlv)
{
    if (!isWeapon) {
        // Level 1 of an ultimate skill is unlocked without a payment, so it has no price.
        const int32_t from = vo.bs->type == SkillType::Ultimate ? std::max(1, lv) : lv;
        gold = vo.bs->GoldGet(from);
        materials = vo.bs->ResourcesGet(from, vo.up->pid);
        return;
    }
    const auto highest = vo.MaxLV_Equip();
    maxLv = highest ? highest->lv : lv;
    const auto row = vo.BaseLvUp_Equip();
    if (!row)
        return;
    materials = row->Resource(vo.up->pid);
    for (const Award& each : ReadAwards(row->skillCost, "base_wskill_lvup.skillCost"))
        (each.code == "spar" ? spar : gold) += each.count;
}

bool SkillRise::HasMaterials() const
{
    return std::ranges::all_of(ReadAwards(materials, "the materials of a skill"),
        [](const Award& each) { return DataPort::item->GetUserHasNum(each.Head()) >= each.count; });
}

std::string SkillRise::Hindrance() const
{
    const auto& user = *DataPort::user->data;
    if (IsFull())
        return Language::DebugGet(1028); // "This skill is as good as it gets."
    if (lv >= vo.up->lv)
        return Language::DebugGet(1029); // "A skill's level can't exceed its hero's."
    const auto rule = DataPort::pet->ListBaseSkillLv.First([this](const Base_skill_lv& row) { return row.lv == lv; });
    if (rule && vo.up->lv < rule->pet_lv)
        return Language::DebugGet(1030, { int64_t(rule->pet_lv) }); // "The hero must reach level {0} first."
    if (user.spar < spar)
        return Language::DebugGet(345); // "Not enough pearls."
    if (user.gold < gold)
        return Language::DebugGet(62); // "Not enough gold."
    return HasMaterials() ? "" : Language::DebugGet(348); // "Not enough materials."
}

std::string SkillRise::Costs() const
{
    std::vector<std::string> parts;
    if (gold > 0)
        parts.push_back(fmt::format("gold:{}", gold));
    if (spar > 0)
        parts.push_back(fmt::format("spar:{}", spar));
    if (!materials.empty())
        parts.push_back(materials);
    return values::Join(parts);
}

json::object SkillRise::Wish() const
{
    json::object wish { { "career", vo.career }, { "pid", vo.up->pid }, { "skillid", vo.bs->id } };
    switch (vo.bs->type) {
    case SkillType::Normal:
    case SkillType::Extra: wish["type"] = 0; break;
    case SkillType::Ultimate: wish["type"] = 1; break;
    case SkillType::Awake: wish["type"] = 2; break;
    default: break;
    }
    if (isWeapon) {
        wish["id"] = vo.eid;
        wish["esid"] = vo.bs->id;
    }
    return wish;
}
