#pragma once

#include "platform/ref.h"

#include <string>
#include <string_view>
#include <vector>

struct Base_pet;
struct Base_skill;
struct User_skill;

/// What a hero has learnt in one career, from a text such as "1:3,1,0#1,2,0": the career, levels by skill, and after "#"
/// where each is put on.
class SkillStatuVo {
public:
    enum Kind : int32_t { Normal = 1, Aoyi = 3, Awake = 5 };

    void SetData(int32_t kind, std::string_view entry, const Base_pet& hero);

    int32_t career = 0;
    std::vector<std::string> lvs, putOns;
    std::vector<Ptr<Base_skill>> listBase; // the hero's skills of that career
    std::vector<Ptr<User_skill>> listUser; // the same, as far as there are levels
    int32_t skillType = 0;
};

/// Which slots for ultimate skills a hero has opened in one career: "1:1,1,0:0".
class AoyiStatus {
public:
    void SetData(std::string_view entry);
    /// 0 for a locked slot.
    int32_t GetCurStatus(int32_t slot) const;

    int32_t career = 0;
    std::string status;
    int32_t pos = 0; // the slot that is in use
};
