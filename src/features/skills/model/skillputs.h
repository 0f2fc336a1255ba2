#pragma once

#include "platform/data.h"

#include <map>

/// Which skill lies on which button.
using SkillPuts = std::map<int32_t, int32_t>;

/// The button of ultimate skills, behind those of normal ones.
inline constexpr int32_t ultimateButton = 4;

/// What a player changed, as "Skill.equipSKillOrAoyi" takes it: first the buttons that became empty, then those with another skill.
/// A skill that only moved isn't taken off its old button.
json::object SkillChanges(int32_t career, const SkillPuts& before, const SkillPuts& now);
