#pragma once

#include "data/records/pet.h"
#include "data/tables/fwd.h"
#include "platform/describe.h"

struct Base_wskill_lvup;

/// What one cell of a skill screen shows: a skill of a hero at its level. It is a copy, made anew whenever the hero changes.
struct SkillSystemCellVo {
    enum Kind : int32_t { Plain, Ultimate, Weapon };
    using List = std::vector<Ptr<SkillSystemCellVo>>;

    /// All skills of one kind that a hero has in a career, in the order of its table row. Empty for an unknown career.
    static List ListOf(const Ptr<User_pet>& hero, SkillStatuVo::Kind kind, int32_t career);
    /// The skill of the first worn piece that has one, or null.
    static Ptr<SkillSystemCellVo> WeaponOf(const Ptr<User_pet>& hero);
    static Ptr<SkillSystemCellVo> Find(const List& list, int32_t skill);

    /// The same skill as the hero knows it now; null if the hero has it no longer.
    Ptr<SkillSystemCellVo> Renewed() const;
    bool isPutOn() const { return putPos != 0; }
    /// A normal skill that hasn't opened yet. It shows what it will be at level 1.
    bool IsLocked() const;
    /// The rows for the highest level of a weapon skill and for its next one. Only the main role's weapons have them.
    Ptr<Base_wskill_lvup> MaxLV_Equip() const;
    Ptr<Base_wskill_lvup> BaseLvUp_Equip() const;

    Ptr<User_pet> up;
    Ptr<Base_skill> bs;
    Ptr<Base_pet> bp; // the hero, or the master who teaches the skill
    Ptr<User_skill> skillUser;
    bool isSelect = false;
    int32_t career = 0;
    int32_t pos = 0; // the slot for an ultimate skill
    int32_t eid = 0; // the piece of equipment that has the skill
    int32_t type = Plain;
    int32_t putPos = 0; // where it is put on; 0: it isn't
    int32_t index = 0; // in the career's list
    int32_t skillLv = 0;
};

/// The way to a skill's next level: what it costs, what is in the way, and the request.
struct SkillRise {
    explicit SkillRise(const SkillSystemCellVo& vo);

    /// Why the skill can't rise now, as the player reads it; empty if it can.
    std::string Hindrance() const;
    bool HasMaterials() const;
    /// Money and materials, as cost rows show them.
    std::string Costs() const;
    /// The parameters that "Skill.UpdateSkillLv" and "Skill.UpdateWeapenSkillLv" share.
    json::object Wish() const;
    const char* Name() const { return isWeapon ? "Skill.UpdateWeapenSkillLv" : "Skill.UpdateSkillLv"; }
    bool IsFull() const { return lv >= maxLv; }

    const SkillSystemCellVo& vo;
    bool isWeapon = false;
    int32_t lv = 0, maxLv = 0;
    int64_t gold = 0, spar = 0;
    std::string materials;
};

/// The growth step that opens a skill of a hero.
int32_t OpeningStep(const Base_skill_open& rule);

/// The skill that a hero's latest growth step has opened, or null. The main role's skills open with its level.
Ptr<User_skill> OpenedByGrowth(const User_pet& hero);

/// Values of `base_skill.type`.
namespace SkillType {
inline constexpr int32_t Attack = 0, Normal = 1, Weapon = 2, Ultimate = 3, Awake = 5, Extra = 6;
}
