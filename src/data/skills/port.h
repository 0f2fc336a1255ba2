#pragma once

#include "data/base/recordlist.h"
#include "data/skills/records.h"
#include "platform/signal.h"

/// The kinds of fighters who have skills.
struct SkillRoleType {
    static constexpr int32_t ROLE = 0, HERO = 1, ENEMY = 2;
};

/// The skills that the main hero has learnt in one career, as indexes in the career's list of normal or ultimate skills.
struct RoleSkillChangeVo {
    int32_t type = 0; // 0: normal, 1: ultimate
    int32_t career = 0;
    std::vector<int32_t> pos;
};

/// A collection of skills that don't belong to one of the player's heroes. The heroes' own skills are stored with the heroes.
class SkillPort {
public:
    /// Adds the skills of a JSON object or of an array of them.
    void Load(const json::value& value);
    std::vector<Ptr<User_skill>> GetEquipSkills() const;
    const std::vector<Ptr<User_skill>>& GetAllUserSkills() const { return queueNotSort.All(); }

    Signal<Ptr<User_skill>> onValueChanged;
    RecordList<User_skill> queueNotSort { &User_skill::skillid };
};
