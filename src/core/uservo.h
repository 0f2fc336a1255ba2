#pragma once

#include <cstdint>
#include <string>

/// The account that has logged in, and its server. The values stay after a logout until the next login.
class UserVO {
public:
    static inline std::string openid = "0", sessionkey = "0", channelid = "0", dsessionkey = "0", lastzone = "0", zoneid = "0";
    static inline std::string zoneName = "-";
    static inline int32_t uid = 0;
    static inline std::string roomPass; // password for the room server
    /// Identifies a battle server in its requests, since it has no login.
    static inline std::string skipV;
};
