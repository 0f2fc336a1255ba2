#pragma once

#include <string>

/// What the player lacks, and how many of it: "f_102:5". Screens set it before they open the tip of the thing. The sweep screen then
/// knows for what it sweeps.
struct SweepNeed {
    static inline std::string award;
};
