/*
 * Stores each loaded skill and signals it at once, and picks out those whose `equip` is 1.
 */
#include "data/skills/port.h"

#include "data/base/search.h"

void SkillPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { onValueChanged(queueNotSort.Load(row).record); });
}

std::vector<Ptr<User_skill>> SkillPort::GetEquipSkills() const
{
    return Where(queueNotSort, [](const User_skill& skill) { return skill.equip == 1; });
}
