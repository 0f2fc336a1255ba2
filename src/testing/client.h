#pragma once

#include "core/theworld.h"
#include "servers/gameserver.h"

/// A client that is stepped by hand, with the local servers in the same process and on the same clock. Tests,
/// tours and pictures use it.
class Client {
public:
    explicit Client(std::filesystem::path keepPlayersIn = {});

    /// Game time passes, frame by frame.
    void Pass(double seconds, double frame = 0.02);
    /// Until it holds, for so many seconds of game time at most; tells whether it does.
    bool PassUntil(const std::function<bool()>& condition, double atMost = 30);

    World world;
    RunningWorld running { world };
    server::Game game;
};
