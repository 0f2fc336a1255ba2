#pragma once

#include <cstdint>

/// How many feathers a sweep costs. The texts 7030 and 7037 are only true for one.
inline constexpr int32_t FeathersForSweep = 1;
/// How many of them players buy at once.
inline constexpr int32_t FeathersForSale = 5;
/// What these cost in pearls, after so many purchases on the same day.
constexpr int32_t PriceOfFeathers(int64_t bought) { return bought < 2 ? 20 : 50; }
