/*
 * Finds the unlocking rule for a hero's career and skill place; without a rule the skill counts as
 * open.
 */
#include "data/skills/opening.h"

#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "data/skills/rows.h"

bool IsSkillOpen(const Base_pet& hero, int32_t place, int32_t lv, int32_t grow)
{
    const auto rule = DBH().SelectFirstDB<Base_skill_open>("base_skill_open", "role = ? and position = ?", {}, { hero.lead, place });
    return !rule || (lv >= rule->lv && grow >= rule->grow);
}
