#pragma once

#include <cstdint>
#include <string>

/// The data with which the mission screen is opened: one of its pages, and a mission to scroll to there.
struct MissionOpenVO {
    std::string openType; // "mission", "missionDaily", "missionAchieve" ...
    int32_t mid = 0;
};
