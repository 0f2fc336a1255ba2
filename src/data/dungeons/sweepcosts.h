#pragma once

#include <cstdint>

/// How many feathers a sweep costs. The texts 7030 and 7037 are only true for one.
inline constexpr int32_t FeathersForSweep = 1;
