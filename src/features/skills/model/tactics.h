#pragma once

#include "data/base/fwdrows.h"
#include "platform/ref.h"

/// Returns the rule that unlocks a tactics slot of a main hero, or null for a slot that can't be unlocked.
Ptr<Base_skill_tactics_open> TacticsRule(int32_t role, int32_t slot);
