#pragma once

#include "data/base/property.h"

/// What the spirit spring costs and gives, worked out from its table.
struct SpringCost {
    int64_t reiki = 0, gold = 0;
};

/// So many pourings from a level and its experience on, as the server counts them. They end at the highest level.
SpringCost CostOfPouring(int32_t lv, int32_t exp, int32_t times);
/// What all levels up to this one give together.
Property SpringProperty(int32_t lv);
/// The way of the water between two states, in whole fillings.
float WayOfWater(int32_t oldLv, int32_t oldExp, int32_t lv, int32_t exp);
