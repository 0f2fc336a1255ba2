#pragma once

#include "data/base/fwdrows.h"
#include "data/heroes/records.h"
#include "platform/describe.h"

struct Base_wskill_lvup;

/// The data of one cell on a skill screen: a skill of a hero at its present level. It is a copy, created again whenever the hero changes.
struct SkillSystemCellVo {
    enum Kind : int32_t { Plain, Ultimate, Weapon };
    using List = std::vector<Ptr<SkillSystemCellVo>>;

    /// Returns all skills of one kind that a hero has in a career, in the order of the hero's table row. Empty for an unknown career.
    static List ListOf(const Ptr<User_pet>& hero, SkillStatuVo::Kind kind, int32_t career);
    /// Returns the skill of the first piece of worn equipment that has one, or null.
    static Ptr<SkillSystemCellVo> WeaponOf(const Ptr<User_pet>& hero);
    static Ptr<SkillSystemCellVo> Find(const List& list, int32_t skill);

    /// Returns new data for the same skill after a change of the hero, or null if the hero doesn't have the skill any more.
    Ptr<SkillSystemCellVo> Renewed() const;
    bool isPutOn() const { return putPos != 0; }
    /// Returns whether this is a normal skill that hasn't been unlocked. Its cell shows the values of level 1.
    bool IsLocked() const;
    /// Return the table rows for the highest and for the present level of a weapon skill. The latter contains the price of the next level.
    /// Only the weapons of main heroes have such rows.
    Ptr<Base_wskill_lvup> MaxLV_Equip() const;
    Ptr<Base_wskill_lvup> BaseLvUp_Equip() const;

    Ptr<User_pet> up; // the hero who has the skill
    Ptr<Base_skill> bs; // the skill's table row
    Ptr<Base_pet> bp; // the hero, or the master who teaches the ultimate skill
    Ptr<User_skill> skillUser;
    bool isSelect = false;
    int32_t career = 0;
    int32_t pos = 0; // the index of the master, for an ultimate skill that a master teaches
    int32_t eid = 0; // the id of the player's piece of equipment that has the skill
    int32_t type = Plain;
    int32_t putPos = 0; // the number of the button that has the skill; 0 for none
    int32_t index = 0; // the index in the career's list of skills
    int32_t skillLv = 0;
};

/// A skill's step to its next level: the costs, the conditions and the request to the server.
struct SkillRise {
    explicit SkillRise(const SkillSystemCellVo& vo);

    /// Returns why the skill can't be raised now, as a text for the player. Empty if it can.
    std::string Hindrance() const;
    bool HasMaterials() const;
    /// Returns gold, pearls and materials in the format of cost rows.
    std::string Costs() const;
    /// Returns the parameters that "Skill.UpdateSkillLv" and "Skill.UpdateWeapenSkillLv" have in common.
    json::object Wish() const;
    const char* Name() const { return isWeapon ? "Skill.UpdateWeapenSkillLv" : "Skill.UpdateSkillLv"; }
    bool IsFull() const { return lv >= maxLv; }

    const SkillSystemCellVo& vo;
    bool isWeapon = false;
    int32_t lv = 0, maxLv = 0;
    int64_t gold = 0, spar = 0;
    std::string materials;
};

/// Returns the growth step at which a hero's skill is unlocked.
int32_t OpeningStep(const Base_skill_open& rule);

/// Returns the skill that the hero's latest growth step has unlocked, or null. Null for main heroes, whose skills are unlocked by levels.
Ptr<User_skill> OpenedByGrowth(const User_pet& hero);
