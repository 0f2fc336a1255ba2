#pragma once

#include <cstdint>

/// A level bar: the level, what it needs and what is there.
struct ExpInfo {
    int32_t lv = 0, max = 0, exp = 0;
};
