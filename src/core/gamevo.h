#pragma once

#include <cstdint>
#include <map>
#include <string>

/// The connection of the current login.
class GameVO {
public:
    enum class GameStatus : int32_t { OutWorld, InWorld, OutGame, InGame, InFight, InTown, InMain };

    /// The channel codes that the server list switches on; GameConfig::canCharge() and others ask for them.
    static inline std::map<std::string, int32_t> channelC;
    /// Takes the codes of a server list, such as "1,4"; the old ones are off.
    static void Channels(const std::string& sids);

    static inline GameStatus status = GameStatus::OutWorld;
    static inline bool stopAPI = false;
    static inline bool isST = false;

    // The chosen game server.
    static inline std::string IP = "127.0.0.1";
    static inline int32_t Port = 7006;

    /// Whole seconds that a reply took to come, and the server's time then.
    static inline int64_t LAST_NETWORK_LATENCY = 0, TIME_SERVER_TIMESTAMP = 0;
    static inline std::string version = "1";

    // What GlobalData says.
    static std::string WorldIP();
    static int32_t WorldPort();
    static std::string authURL();
    static std::string payURL();
    /// The user agreement in the language of the build.
    static std::string URL_DECLARE();
};
