#pragma once

#include <cstdint>
#include <vector>

/// Opens a list of the players whose figures in town were tapped.
class CameraPlayerInfo {
public:
    /// Called by the town with the players at the tapped point, without the player's own figure. Ignored while the list is open.
    static void Tap(const std::vector<int32_t>& uids);

    /// Windows set it to false to disable such taps while they are open.
    static inline bool isClick = true;
};
