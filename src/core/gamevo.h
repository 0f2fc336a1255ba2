#pragma once

#include <cstdint>
#include <string>

/// Where the current login stands, and the game server it chose.
class GameVO {
public:
    enum class GameStatus : int32_t { OutWorld, InWorld, OutGame, InGame, InFight, InTown, InMain };

    static inline GameStatus status = GameStatus::OutWorld;
    static inline std::string IP = "127.0.0.1";
    static inline int32_t Port = 7006;
    /// In whole seconds, from the latest reply that told the server's time.
    static inline int64_t LAST_NETWORK_LATENCY = 0, TIME_SERVER_TIMESTAMP = 0;
};
