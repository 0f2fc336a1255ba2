#pragma once

#include <cstdint>
#include <map>
#include <string>

/// Address and state of the connection to the game server.
class GameVO {
public:
    enum class GameStatus : int32_t { OutWorld, InWorld, OutGame, InGame, InFight, InTown, InMain };

    /// The channel codes that the server list switches on, which GameConfig::canCharge() and similar functions read.
    static inline std::map<std::string, int32_t> channelC;
    /// Replaces the codes by those of a server list, such as "1,4".
    static void Channels(const std::string& sids);

    static inline GameStatus status = GameStatus::OutWorld;
    static inline bool stopAPI = false;
    static inline bool isST = false;

    // The game server that the player has chosen.
    static inline std::string IP = "127.0.0.1";
    static inline int32_t Port = 7006;

    /// How many whole seconds the last reply took, and the server's time when it arrived.
    static inline int64_t LAST_NETWORK_LATENCY = 0, TIME_SERVER_TIMESTAMP = 0;
    static inline std::string version = "1";

    // Addresses from GlobalData.
    static std::string WorldIP();
    static int32_t WorldPort();
    static std::string authURL();
    static std::string payURL();
    /// Returns the address of the user agreement in the player's language.
    static std::string URL_DECLARE();
};
