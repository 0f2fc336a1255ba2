#pragma once

#include "platform/store/lock.h"

#include <functional>

#include <sys/types.h>

namespace server {

/// Where the servers of a folder listen, on this machine's own address.
struct Ports {
    uint16_t web = 0, world = 0, game = 0, rooms = 0, master = 0;
};

/// Runs the servers of a folder until the last window that uses them has closed. Returns at once when another process runs
/// them already. `content` holds the built packs. The servers' clock is so many seconds ahead of this machine's.
void Serve(const std::filesystem::path& folder, const std::filesystem::path& content, int64_t ahead = 0);

/// Returns how far the servers' clock must be ahead so that it shows "20:05", later today or tomorrow, or "2026-12-28 20:05". Throws
/// std::invalid_argument for anything else.
int64_t SecondsUntil(const std::string& time);

/// Waits a moment for the servers of a folder to end. False when a window still uses them.
bool HaveEnded(const std::filesystem::path& folder);

/// A window's stay in the world of a folder, which it shares with all other windows of that folder.
class Stay {
public:
    /// Starts the servers unless they run. `serve` runs in a new process and calls `Serve`. If this one has several threads
    /// already, it must do so by way of another program (exec).
    Stay(const std::filesystem::path& folder, const std::function<void()>& serve);

    /// Waits until the servers run. Throws when they can't.
    Ports Servers();
    /// The configuration by which a client finds the servers, once they run.
    std::filesystem::path Configuration() const { return servers_ / "client.json"; }
    /// The folder for what this window's device keeps. Each window that is open at the same time is a device of its own.
    const std::filesystem::path& Device() const { return device_; }

    /// The program that takes the place of this one stays, too.
    void OutlivesProgram();

private:
    std::filesystem::path servers_, device_;
    store::Lock stay_;
    std::optional<store::Lock> deviceLock_;
    pid_t started_ = 0;
};

}
