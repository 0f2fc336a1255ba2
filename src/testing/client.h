#pragma once

#include "core/theworld.h"
#include "servers/local.h"

/// A client that is stepped by hand, with the local servers in the same process and on the same clock. Tests,
/// tours and pictures use it.
class Client {
public:
    explicit Client(server::Local::Settings settings = {});

    /// Game time passes, frame by frame. It stands still while a server owes an answer or something is loaded.
    void Pass(double seconds, double frame = 0.02);
    /// Until it holds, for so many seconds of game time at most; tells whether it does.
    bool PassUntil(const std::function<bool()>& condition, double atMost = 30);
    /// Waits for servers and loads, without game time.
    void Settle();

    World world;
    RunningWorld running { world };
    server::Local servers;
    server::Game& game = servers.players;
};
