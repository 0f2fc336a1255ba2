#pragma once

#include "data/tables/fwd.h"

#include <cstdint>

/// Whether a hero of this level and growth knows the skill at this place of its career's list. Main roles go by their level, other
/// heroes by their stars. Place 0 is the plain attack.
bool IsSkillOpen(const Base_pet& hero, int32_t place, int32_t lv, int32_t grow);
