#pragma once

#include <cstdint>
#include <string>

/// The data with which the mission screen is opened: a page, and a mission to which it scrolls.
struct MissionOpenVO {
    std::string openType; // "mission", "missionDaily", "missionAchieve" ...
    int32_t mid = 0;
};
