#pragma once

#include "data/base/property.h"

/// What the spirit spring costs and gives, worked out from its table.
struct SpringCost {
    int64_t reiki = 0, gold = 0;
};

/// Returns the cost of pouring `times` times from this level and experience on. It ends at the highest level.
SpringCost CostOfPouring(int32_t lv, int32_t exp, int32_t times);
/// What all levels up to this one give together.
Property SpringProperty(int32_t lv);
/// Returns how far the water rises between two states; 1 is a whole level.
float WayOfWater(int32_t oldLv, int32_t oldExp, int32_t lv, int32_t exp);
