#pragma once

#include <cstdint>
#include <string>

/// The data with which the mission screen is opened: a page, and a mission to which it scrolls.
struct MissionOpenVO {
    std::string openType; // the key of the page, such as "mission", "missionDaily" or "missionAchieve"
    int32_t mid = 0;
};
