#pragma once

#include <cstdint>

/// What a level bar shows: the level, the experience that it needs (`max`), and the experience so far.
struct ExpInfo {
    int32_t lv = 0, max = 0, exp = 0;
};
