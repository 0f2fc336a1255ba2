#pragma once

#include "platform/store/lock.h"

#include <array>
#include <functional>
#include <memory>

#include <sys/types.h>

namespace server {

/// Where the servers of a folder listen, on this machine's own address.
struct Ports {
    uint16_t web = 0, world = 0, game = 0, rooms = 0, master = 0;
    std::string content {}; // the built packs that they offer
};

/// Runs the servers of a folder until the last window that uses them has closed. Returns at once when another process runs
/// them already. `content` holds the built packs. The servers' clock begins with `time`, if there is one; see Clock::Forward.
void Serve(const std::filesystem::path& folder, const std::filesystem::path& content, const std::string& time = {});

/// Waits a moment for the servers of a folder to end. False when a window still uses them.
bool HaveEnded(const std::filesystem::path& folder);

/// A window's stay in the world of a folder, which it shares with all other windows of that folder.
class Stay {
public:
    /// `serve` runs in a new process and calls `Serve`. If this one has several threads already, it must do so by way of another program
    /// (exec). `content` holds this window's own packs.
    Stay(const std::filesystem::path& folder, std::function<void()> serve, std::filesystem::path content = {});

    /// Starts the servers unless they run, and waits for them. Throws when they can't, or when they are those of another version.
    Ports Servers();
    /// Gives an account a new password, or makes it, and returns the password. The servers must run.
    std::string NewPassword(const std::string& name) const;
    /// Whether this window has started them.
    bool IsFirst() const { return started_ != 0; }
    /// The configuration by which this machine's windows find the servers, once they run.
    std::filesystem::path Configuration() const { return servers_ / "window.json"; }
    /// The folder for what this window's device keeps. Each window that is open at the same time is a device of its own.
    const std::filesystem::path& Device() const { return device_; }

    /// Keeps this stay when the process runs another program in its place (exec).
    void OutlivesProgram();

private:
    using Text = std::array<char, 1024>;
    static std::shared_ptr<Text> SharedText();

    std::function<void()> serve_;
    std::filesystem::path content_, servers_, device_;
    std::optional<store::Lock> stay_, deviceLock_;
    pid_t started_ = 0;
    std::shared_ptr<Text> failure_ = SharedText(); // the server process writes it
};

}
