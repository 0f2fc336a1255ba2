#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

/// What the player waits for: requests that show the loading curtain, and connections. It runs out when nothing
/// has come for twelve seconds after the latest of them began.
class MsgTimer {
public:
    /// The times are real seconds, which go on while the game is paused.
    void Begin(std::string_view what, double now);
    void End(std::string_view what);
    /// Ends one wait and says so when the time is up; others run out with the next calls.
    bool RunsOut(double now);
    void clear() { waits_.clear(); }
    bool Has(std::string_view what) const { return std::ranges::find(waits_, what) != waits_.end(); }

    static constexpr double LimitTime = 12;

private:
    std::vector<std::string> waits_;
    double beginTime_ = 0;
};
