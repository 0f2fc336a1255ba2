#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <mutex>
#include <vector>

/// How much may be sent to those who load something, such as packs, so that whoever plays notices nothing. One host's line carries ten
/// times as much as another's, and nobody can ask it. But when more is sent than it carries, everything waits at its beginning, also what
/// players hear. So as long as somebody plays from far off, their delay tells. They may lie: by that they can only slow downloads down, or
/// fill lines that carry less than 4 MB a second. Any thread may use this. Time is in seconds and may begin anywhere.
class LineWatch {
public:
    enum Player : uint8_t { Fighting, Elsewhere };

    /// For how many seconds what is sent to each of some players waits on its way just now, as far as that is known. To be called several
    /// times a second as long as somebody plays.
    void Hear(Player who, std::vector<double> delays, double now);
    /// So much was sent to those who load something.
    void Sent(double bytes);
    /// How many bytes a second these may be sent together.
    double Rate(double now) const;

private:
    void Begin(double now);

    mutable std::mutex mutex_;
    double rate_ = 0;
    double full_ = 0; // with which rate the line was full last
    bool wasFull_ = false;
    double eased_ = 0; // when it wasn't full for the last time, or more was sent than the least
    std::array<double, 2> heard_ { never, never }; // when somebody played last, by what they do
    double begun_ = 0, sent_ = 0, delay_ = 0; // since when, how much, and the worst, until the rate is looked at again

    static constexpr double never = -std::numeric_limits<double>::infinity();
};
