#pragma once

#include "core/debug/filelog.h"

/// What goes wrong while the game runs, in a file of the device's folder "logs": whoever opens the game from a desktop sees no terminal.
/// After a crash, the stack stands there, too. A program has one, until its end.
class GameLog {
public:
    /// Begins a log in the device's folder. If that fails, such as on a full disk, the game runs without one.
    explicit GameLog(const std::filesystem::path& device);

    /// Writes down why the game ends.
    static void End(std::string_view why);
    /// The same for an end that players see as a crash: the next start names the log.
    static void Crash(std::string_view why);

    /// The log of the last run if that has crashed; otherwise empty.
    std::filesystem::path crashed;

private:
    std::shared_ptr<M::KilnFileDebug::DebugFile> file_;
};
