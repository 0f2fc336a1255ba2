#pragma once

#include <cstdint>
#include <string>

/// Who has logged in, and where. Logging out leaves it; the next login overwrites it.
class UserVO {
public:
    static inline std::string openid = "0", sessionkey = "0", channelid = "0", dsessionkey = "0", lastzone = "0", zoneid = "0";
    static inline std::string zoneName = "-";
    static inline int32_t uid = 0;
    static inline std::string roomPass; // which the room server knows
    /// A battle server has no login: this stands for it.
    static inline std::string skipV;
};
