#pragma once

#include <cstdint>
#include <ctime>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>

namespace server {

/// The clock of a world that is kept. It shows this machine's time, or a later one that somebody has asked for, and never goes back:
/// whatever players have was done at some time, or is due at one. After an evening that was called early, it goes on from there until the
/// machine's clock has caught up. A world that was days ahead keeps its date. When the machine's clock leaps ahead by more than a week
/// while the servers run, the world follows only if it stays there.
class Clock {
public:
    using Seconds = std::function<int64_t()>;

    /// The file keeps how far the clock has come. `running` counts the seconds since the machine was switched on.
    explicit Clock(
        std::filesystem::path file, Seconds machine = [] { return static_cast<int64_t>(std::time(nullptr)); },
        Seconds running = SinceSwitchedOn);

    int64_t Now();
    /// Sets the clock to `time` if it shows an earlier one.
    void NotBefore(int64_t time) { last_ = std::max(last_, time); }
    /// Puts it forward until it shows "20:05", today or tomorrow, or "2026-12-28 20:05". Throws std::invalid_argument if that is over.
    void Forward(const std::string& time);

    /// Writes the file, at most once a minute unless it has to. A disk that is full only costs the file.
    void Keep(bool atOnce = false);

    /// Throws std::invalid_argument unless `Forward` can read the text.
    static void Check(const std::string& time);

    int64_t zone = 8 * 3600; // the time zone, in seconds east of Greenwich

private:
    static int64_t SinceSwitchedOn();
    bool HasLasted();

    std::filesystem::path file_;
    Seconds machine_, running_;
    int64_t last_ = 0, ahead_ = 0, kept_ = 0;
    int64_t usual_ = 0; // how far ahead the world was before the machine's clock went back by days, which it may make up for
    int64_t switchedOn_ = 0; // when that was, by the machine's clock
    std::optional<int64_t> leapt_; // how long the machine had run when its clock leapt
};

}
