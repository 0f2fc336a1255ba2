#include "data/rules/opening.h"

#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "data/tables/skills.h"

bool IsSkillOpen(const Base_pet& hero, int32_t place, int32_t lv, int32_t grow)
{
    const auto rule = DBH().SelectFirstDB<Base_skill_open>("base_skill_open", "role = ? and position = ?", {}, { hero.lead, place });
    return !rule || (lv >= rule->lv && grow >= rule->grow);
}
