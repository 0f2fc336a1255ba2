#pragma once

#include "game/debug/filelog.h"

/// Writes errors to a file in the device's folder "logs", because players who start the game from a desktop see no terminal. After a crash,
/// the file also contains the stack. A program has one instance until it ends.
class GameLog {
public:
    /// Begins a log in the device's folder. If that fails, for example because the disk is full, the game runs without one.
    explicit GameLog(const std::filesystem::path& device);

    /// Logs the reason why the game ends.
    static void End(std::string_view why);
    /// Does the same for an end that looks like a crash to players. The next start of the game then tells them where the log is.
    static void Crash(std::string_view why);

    /// Returns the version of this program, with a checksum that is equal in all programs whose players can fight together.
    static std::string Version();

    /// Path of the last run's log if that run has crashed; otherwise empty.
    std::filesystem::path crashed;

private:
    std::shared_ptr<M::KilnFileDebug::DebugFile> file_;
};
