#include "features/skills/model/tactics.h"

#include "data/ports/dataport.h"
#include "features/heroes/model/petport.h"

/// The table's `index` is the role's place among the player's main roles, its `pos` the slot.
Ptr<Base_skill_tactics_open> TacticsRule(int32_t role, int32_t slot)
{
    const int32_t place = PetPort::GetMainRolePosition(role);
    return DataPort::pet->ListBaseSkillTacticsOpen.First(
        [=](const Base_skill_tactics_open& row) { return row.index == place && row.pos == slot; });
}
