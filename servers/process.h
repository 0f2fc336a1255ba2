#pragma once

#include "platform/store/lock.h"

#include <sys/types.h>

namespace server {

/// Where the servers of a folder listen, on this machine's own address.
struct Ports {
    uint16_t web = 0, world = 0, game = 0, master = 0;
};

/// Runs the servers of a folder until the last window that uses them has closed. Returns at once when another process runs
/// them already. `content` holds the built packs.
void Serve(const std::filesystem::path& folder, const std::filesystem::path& content);

/// A window's stay in the world of a folder, which it shares with all other windows of that folder.
class Stay {
public:
    /// Starts the servers, unless they run: `program` with the arguments "--serve" and the folder.
    Stay(const std::filesystem::path& folder, const std::filesystem::path& program);

    /// Waits until the servers run. Throws when they can't.
    Ports Servers();
    /// What this window's device keeps. A second window is a device of its own.
    const std::filesystem::path& Device() const { return device_; }

private:
    std::filesystem::path servers_, device_;
    store::Lock stay_;
    std::optional<store::Lock> deviceLock_;
    pid_t started_ = 0;
};

}
