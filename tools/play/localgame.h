#pragma once

#include <filesystem>
#include <string>
#include <vector>

/// The game on servers of this machine.
struct LocalGame {
    /// What the device and the servers keep.
    std::filesystem::path folder;
    std::string player; // who is logged in; "" for whoever was the last

    /// Runs the servers in this process, and the client in another one. Returns the client's exit status.
    int Play(std::vector<std::string> clientOptions) const;
};

/// Takes this process over with the client. Returns only by throwing.
[[noreturn]] void BecomeClient(std::vector<std::string> options);
