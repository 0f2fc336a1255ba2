#pragma once

#include "data/fights/property.h"

/// The price of pouring water into the spirit spring.
struct SpringCost {
    int64_t reiki = 0, gold = 0;
};

/// Returns the price of pouring `times` times, beginning with this level and experience. Pours beyond the highest level cost nothing.
SpringCost CostOfPouring(int32_t lv, int32_t exp, int32_t times);
/// Returns the sum of the attributes that all levels up to `lv` give.
Property SpringProperty(int32_t lv);
/// Returns how far the water rises between two states of the spring, where 1 is a whole level.
float WayOfWater(int32_t oldLv, int32_t oldExp, int32_t lv, int32_t exp);
