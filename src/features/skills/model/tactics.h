#pragma once

#include "data/tables/fwd.h"
#include "platform/ref.h"

/// The rule that opens a slot for tactics of a main role, or null: such a slot stays closed.
Ptr<Base_skill_tactics_open> TacticsRule(int32_t role, int32_t slot);
