#pragma once

#include "servers/process.h"

#include <filesystem>
#include <string>
#include <vector>

/// The game on servers of this machine, which all windows of a folder share.
struct LocalGame {
    /// What the devices and the servers keep.
    std::filesystem::path folder;
    std::string player; // who is logged in; "" for whoever was the last
    std::string time {}; // what the servers' clock shows when they start, such as "20:05"; "" for this machine's time

    /// Starts the servers unless they run, and waits for them.
    void Join(std::optional<server::Stay>& stay) const;
    /// Does the same and becomes a client of theirs.
    [[noreturn]] void Play(std::vector<std::string> clientOptions) const;
};

/// Takes this process over with the client. Returns only by throwing.
[[noreturn]] void BecomeClient(std::vector<std::string> options);
