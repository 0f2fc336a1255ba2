#pragma once

#include "data/base/fwdrows.h"

#include <cstdint>

/// Returns whether a hero of this level and growth has unlocked the skill at index `place` of its career's list. For main heroes the level
/// counts, for others the growth. Index 0 is the normal attack.
bool IsSkillOpen(const Base_pet& hero, int32_t place, int32_t lv, int32_t grow);
