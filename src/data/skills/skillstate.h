#pragma once

#include "platform/ref.h"

#include <string>
#include <string_view>
#include <vector>

struct Base_pet;
struct Base_skill;
struct User_skill;

/// A hero's skills in one career, from a text such as "1:3,1,0#1,2,0": the career, the level of each skill, and after "#" the slot in which
/// each skill is equipped.
class SkillStatuVo {
public:
    enum Kind : int32_t { Normal = 1, Aoyi = 3, Awake = 5 };

    void SetData(int32_t kind, std::string_view entry, const Base_pet& hero);

    int32_t career = 0;
    std::vector<std::string> lvs, putOns;
    std::vector<Ptr<Base_skill>> listBase; // table rows of the hero's skills in that career
    std::vector<Ptr<User_skill>> listUser; // the same skills with their levels, as far as `lvs` has entries
    int32_t skillType = 0;
};

/// The slots for ultimate skills that a hero has unlocked in one career, from a text such as "1:1,1,0:0".
class AoyiStatus {
public:
    /// Reads the career, the state of each slot, and the slot that is in use.
    void SetData(std::string_view entry);
    /// Returns the state of a slot; 0 if it is locked.
    int32_t GetCurStatus(int32_t slot) const;

    int32_t career = 0;
    std::string status;
    int32_t pos = 0; // the slot that is in use
};
