#pragma once

#include <cstdint>
#include <string>

/// With what the mission screen opens: one of its pages, and a mission to bring into view there.
struct MissionOpenVO {
    std::string openType; // "mission", "missionDaily", "missionAchieve" ...
    int32_t mid = 0;
};
