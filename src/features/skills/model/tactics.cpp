/*
 * Turns the role into its position first, because the rules are found by position and slot, not by
 * role.
 */
#include "features/skills/model/tactics.h"

#include "data/base/dataport.h"
#include "data/heroes/port.h"

Ptr<Base_skill_tactics_open> TacticsRule(int32_t role, int32_t slot)
{
    const int32_t place = PetPort::GetMainRolePosition(role);
    return DataPort::pet->ListBaseSkillTacticsOpen.First(
        [=](const Base_skill_tactics_open& row) { return row.index == place && row.pos == slot; });
}
