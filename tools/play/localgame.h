#pragma once

#include "servers/process.h"

#include <filesystem>
#include <string>
#include <vector>

/// Starts the game with servers on this machine. All windows that use the same folder share them.
struct LocalGame {
    /// The folder for the data of the servers and the devices.
    std::filesystem::path folder;
    std::string player; // name of the player who is logged in; "" for the last one
    std::string time {}; // time on the servers' clock when they start, such as "20:05"; "" for the time of this machine

    /// Starts the servers if they aren't running, and waits until they are ready.
    void Join(std::optional<server::Stay>& stay) const;
    /// Starts the servers in the same way, and then replaces this process by a client for them.
    [[noreturn]] void Play(std::vector<std::string> clientOptions) const;
};

/// Replaces this process by the client. Never returns; throws if that fails.
[[noreturn]] void BecomeClient(std::vector<std::string> options);
