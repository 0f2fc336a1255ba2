#pragma once

#include "platform/store/lock.h"

#include <array>
#include <functional>
#include <memory>

#include <sys/types.h>

namespace server {

/// The ports on which the servers of a folder listen, on this machine's own address.
struct Ports {
    uint16_t web = 0, world = 0, game = 0, rooms = 0, master = 0;
    std::string content {}; // the folder of the packs that they offer for download
};

/// Runs the servers of a folder until the last window that uses them has closed. Returns at once when another process is already running
/// them. `content` holds the built packs. If there is a `time`, the servers' clock is put forward to it; see Clock::Forward.
void Serve(const std::filesystem::path& folder, const std::filesystem::path& content, const std::string& time = {});

/// Waits a moment for the servers of a folder to end. Returns false when a window still uses them.
bool HaveEnded(const std::filesystem::path& folder);

/// Registers a window in the world of a folder, which it shares with all other windows of that folder.
class Stay {
public:
    /// `serve` runs in a new process and must call `Serve`. If the present process already has several threads, `serve` must start another
    /// program for that (exec). `content` holds the packs of this window.
    Stay(const std::filesystem::path& folder, std::function<void()> serve, std::filesystem::path content = {});

    /// Starts the servers unless they are running, and waits until they are ready. Throws when they can't start, or when they belong to
    /// another version.
    Ports Servers();
    /// Gives an account a new password, creating the account if it is missing, and returns the password. The servers must be running.
    std::string NewPassword(const std::string& name) const;
    /// Whether this window has started the servers.
    bool IsFirst() const { return started_ != 0; }
    /// The file by which windows on this machine find the servers while they are running.
    std::filesystem::path Configuration() const { return servers_ / "window.json"; }
    /// The folder for settings and other data of this window's device. Windows that are open at the same time count as different devices.
    const std::filesystem::path& Device() const { return device_; }

    /// Keeps the locks of this object when the process runs another program in its place (exec).
    void OutlivesProgram();

private:
    using Text = std::array<char, 1024>;
    static std::shared_ptr<Text> SharedText();

    std::function<void()> serve_;
    std::filesystem::path content_, servers_, device_;
    std::optional<store::Lock> stay_, deviceLock_;
    pid_t started_ = 0;
    std::shared_ptr<Text> failure_ = SharedText(); // why the servers didn't start, written by their process
};

}
