/*
 * Compares two button layouts and builds the request parameters from their differences.
 */
#include "features/skills/model/skillputs.h"

#include <algorithm>

json::object SkillChanges(int32_t career, const SkillPuts& before, const SkillPuts& now)
{
    json::object changes { { "career", career } }, puts;
    std::vector<int32_t> moved;
    for (const auto& [button, skill] : now) {
        const auto old = before.find(button);
        if (old != before.end() && old->second == skill)
            continue;
        puts[std::to_string(button)] = json::object { { "skillid", skill } };
        moved.push_back(skill);
    }
    // With {1: 10} before and {2: 10} now, skill 10 is in `moved`, so button 1 isn't reported as
    // empty.
    for (const auto& [button, skill] : before)
        if (!now.contains(button) && std::ranges::count(moved, skill) == 0)
            changes[std::to_string(button)] = json::object { { "remove", "1" } };
    changes.insert(puts.begin(), puts.end());
    return changes;
}
