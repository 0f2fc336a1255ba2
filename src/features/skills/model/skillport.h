#pragma once

#include "data/base/recordlist.h"
#include "data/records/skill.h"
#include "platform/signal.h"

/// Who has a skill.
struct SkillRoleType {
    static constexpr int32_t ROLE = 0, HERO = 1, ENEMY = 2;
};

/// What the main role has learnt in one career: the places in its list of normal or ultimate skills.
struct RoleSkillChangeVo {
    int32_t type = 0; // 0: normal, 1: ultimate
    int32_t career = 0;
    std::vector<int32_t> pos;
};

/// A store of skills for whoever needs one of their own; the player's skills come with their heroes.
class SkillPort {
public:
    /// One row or an array.
    void Load(const json::value& value);
    std::vector<Ptr<User_skill>> GetEquipSkills() const;
    const std::vector<Ptr<User_skill>>& GetAllUserSkills() const { return queueNotSort.All(); }

    Signal<Ptr<User_skill>> onValueChanged;
    RecordList<User_skill> queueNotSort { &User_skill::skillid };
};
