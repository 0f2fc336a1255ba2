#pragma once

#include <algorithm>

/// How often a screen reads anew what other players change. They can do so without end, and whoever asked each time would wait for all
/// those answers.
class Pace {
public:
    /// Returns 0 when it is time to ask, and notes that. Else it will be in so many seconds.
    double Wait(double now)
    {
        constexpr double pause = 1;
        const double left = std::max(0., next_ - now);
        if (left == 0)
            next_ = now + pause;
        return left;
    }

private:
    double next_ = 0;
};
