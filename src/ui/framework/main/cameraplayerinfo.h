#pragma once

#include <cstdint>
#include <vector>

/// A tap on other players in town opens the list of those who stand there.
class CameraPlayerInfo {
public:
    /// The town says who was hit; the player's own figure doesn't count. Ignored while the list is open.
    static void Tap(const std::vector<int32_t>& uids);

    /// A window that wants no such taps switches it off while it is open.
    static inline bool isClick = true;
};
