#pragma once

#include <cstdint>
#include <ctime>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>

namespace server {

/// The clock of a saved world. It shows this machine's time or a later one (see Forward), and never goes back, as players' data contain
/// times. If it was put forward by some hours, such as to an event in the evening, it continues from there until the machine's clock has
/// caught up. A world that is days ahead keeps its date. When the machine's clock jumps ahead by more than a week while the servers run,
/// the world follows only if the clock stays there.
class Clock {
public:
    using Seconds = std::function<int64_t()>;

    /// Stores the state of the clock in the file. `machine` returns the machine's time, and `running` the seconds since it was switched on.
    explicit Clock(
        std::filesystem::path file, Seconds machine = [] { return static_cast<int64_t>(std::time(nullptr)); },
        Seconds running = SinceSwitchedOn);

    int64_t Now();
    /// Sets the clock to `time` if it shows an earlier one.
    void NotBefore(int64_t time) { last_ = std::max(last_, time); }
    /// Sets the clock forward to the next "20:05", today or tomorrow, or to "2026-12-28 20:05". Throws std::invalid_argument if that time
    /// is past.
    void Forward(const std::string& time);

    /// Writes the file, at most once a minute unless `atOnce` is set. Errors, such as a full disk, are only logged.
    void Keep(bool atOnce = false);

    /// Throws std::invalid_argument unless `Forward` can read the text.
    static void Check(const std::string& time);

    int64_t zone = 8 * 3600; // the time zone, in seconds east of Greenwich

private:
    static int64_t SinceSwitchedOn();
    bool HasLasted();

    std::filesystem::path file_;
    Seconds machine_, running_;
    /// The latest time that `Now` has returned, how many seconds the world is ahead of the machine, and when the file was last written.
    int64_t last_ = 0, ahead_ = 0, kept_ = 0;
    int64_t usual_ = 0; // how far ahead the world was before the machine's clock was set back by days; used again when it is right
    int64_t switchedOn_ = 0; // when the machine was switched on, by its own clock
    std::optional<int64_t> leapt_; // the machine's running time when its clock jumped ahead, or nullopt
};

}
