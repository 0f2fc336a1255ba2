#pragma once

#include <string>

/// Sweeping stages for what the player lacks.
struct RaidsV2 {
    /// What that is, and how many it takes: "f_102:5". Screens set it before they open the tip of the thing, and empty it
    /// when they go.
    static std::string awardNeed;
};
