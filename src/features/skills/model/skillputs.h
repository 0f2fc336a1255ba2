#pragma once

#include "platform/data.h"

#include <map>

/// Assigns skills to the buttons that use them in battles.
using SkillPuts = std::map<int32_t, int32_t>;

/// The number of the button for the ultimate skill, after those of the normal skills.
inline constexpr int32_t ultimateButton = 4;

/// Returns the parameters for "Skill.equipSKillOrAoyi" that describe the player's changes: first the buttons that became empty, then those
/// with another skill. The old button of a skill that has only moved isn't listed as empty.
json::object SkillChanges(int32_t career, const SkillPuts& before, const SkillPuts& now);
