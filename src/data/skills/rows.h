#pragma once

#include "data/base/row.h"

/// Values of Base_skill::type.
namespace SkillType {
inline constexpr int32_t Attack = 0, Normal = 1, Weapon = 2, Ultimate = 3, Mount = 4, Awake = 5, Extra = 6;
}

/// A skill of a hero, with the damage and the buffs that it causes, and the costs of its levels.
struct Base_skill {
    int32_t id = 0;
    std::string buffIds, damageIds, name, name2, state, state_info;
    int32_t type = 0, atk_type = 0, data_type = 0;
    std::string data, data_up;
    int32_t cd = 0, cost_sp = 0;
    std::string fight, urlPic, info;
    int32_t sort = 0;
    std::string info2;
    int32_t parent_id = 0;
    std::string upneedgold, upneeditem;
    int32_t maxlv = 0;
    std::string upgetlv;

    /// The fight power at level 1, and what each level adds.
    int32_t fightBase() const { return FightPart(0); }
    int32_t fightUp() const { return FightPart(1); }

    /// Returns the gold that the step to the next level costs. Skills of type 5 begin at level 0.
    int32_t GoldGet(int32_t _lv) const;
    /// Returns the items that this step costs. Entries for the hero's own resource get the hero's id.
    std::string ResourcesGet(int32_t _lv, int32_t _pid) const;
    /// Returns the experience that the player gains by this step.
    int32_t ExpGet(int32_t _lv) const;

    /// Adds the hero's id to entries such as "wh:10", which becomes "wh_1024:10" for hero 1024. Leading zeros of counts are removed.
    static std::string SetResource(std::string_view resources, int32_t pid);

private:
    int32_t FightPart(size_t index) const;
    const std::string& Step(const std::vector<std::string>& steps, int32_t _lv) const;

    Kept<std::vector<int32_t>> fightParts_;
    Kept<std::vector<std::string>> gold_, items_;
};

/// A group of skills shown with one picture for a career.
struct Base_skill_ani {
    int32_t aid = 0, career = 0;
    std::string skillID, urlPic;

    const std::vector<Ptr<Base_skill>>& ListSkills() const;

private:
    Kept<std::vector<Ptr<Base_skill>>> skills_;
};

/// The condition that unlocks a hero's ultimate skill.
struct Base_skill_aoyiopen {
    int32_t id = 0, pid = 0, type = 0;
    std::string property, info, video;

    /// Returns the text with the level that the hero needs.
    std::string infoGet() const;
};

/// The level that unlocks a hero's awakened skills. Nothing reads `openSkill` and `price`: Base_skill has what each level
/// of a skill costs.
struct Base_skill_awakeopen {
    int32_t pid = 0, needLv = 0;
    std::string price, openSkill;
};

/// One buff that a skill or a damage entry applies.
struct Base_skill_buff {
    int32_t id = 0;
    std::string name;
    int32_t type = 0, trigger = 0;
    float ratio = 0, ratio_up = 0;
    int32_t data_type = 0;
    std::string data, data_up, duration, duration_up, freq, freq_up;
    float cd = 0, cd_up = 0;
    std::string eff1, eff2, eff3, eff4, eff5, info;
};

/// One kind of buff.
struct Base_skill_bufftype {
    int32_t id = 0;
    std::string name;
    int32_t type = 0, state = 0;
    std::string type_describe, urlPic, info;
};

/// One damage entry of a skill.
struct Base_skill_damage {
    int32_t id = 0;
    std::string buffIds;
    int32_t data_type = 0;
    std::string data;
    int32_t hitRecover_Hit = 0;
    float Percentage = 0;
};

/// Hurt values of a skill. The game doesn't use this table.
struct Base_skill_fight {
    int32_t id = 0;
    std::string hurts;
};

/// The hero's level that one skill level requires.
struct Base_skill_lv {
    int32_t lv = 0, sort = 0, pet_lv = 0;
};

/// Skill level-up costs by lead flag, career, hero type, quality, type and level. The game doesn't use this table: Base_skill has what each
/// level of a skill costs.
struct Base_skill_lvup {
    int32_t lead = 0, career = 0, heroType = 0, quality = 0, type = 0, lv = 0;
    std::string skillCost, resource;
    float ratio = 0;
    std::string reviveOp;
};

/// The condition that unlocks one skill slot of a hero.
struct Base_skill_open {
    int32_t id = 0, type = 0, num = 0, sort = 0, lv = 0, role = 0, position = 0, grow = 0, upgrade = 0;

    /// Texts that tell the player how to unlock the slot: a whole line, and a short one for below its icon.
    std::string InfoTip() const { return HowItOpens(1059, 1060); }
    std::string InfoSkillIcon() const { return HowItOpens(1067, 1068); }

private:
    std::string HowItOpens(int32_t byLevel, int32_t byGrowth) const;
};

/// A kind of the points that a hero needs for a burst, with its name and picture.
struct Base_skill_point {
    int32_t id = 0;
    std::string name, urlPic;
};

/// A tactic that the player can choose for a main role. Base_skill_tactics_open says from which level on; nothing reads `openlv`.
struct Base_skill_tactics {
    int32_t id = 0;
    std::string name, skills, info, property, urlPic;
    int32_t openlv = 0, skillNum = 0, CD = 0;
};

/// At which level a tactic slot opens.
struct Base_skill_tactics_open {
    int32_t index = 0, pos = 0, openlv = 0;
};

/// The level-up cost of a weapon skill at one level.
struct Base_wskill_lvup {
    int32_t id = 0, lv = 0;
    std::string skillCost, resource;

    /// Returns the items with the hero's id filled in.
    std::string Resource(int32_t pid) const;
};
