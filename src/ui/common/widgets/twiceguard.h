#pragma once

#include "platform/world.h"

/// For buttons that pay for more each time, and ask nothing: fingers press twice. Whoever wants more presses again a moment later.
///
///     if (!guard_.Takes(world))
///         return;
class TwiceGuard {
public:
    /// False for the second press of a double one.
    bool Takes(const World& world)
    {
        constexpr double twice = 0.5; // seconds
        const double now = world.clock.RealNow();
        if (now - takenAt_ < twice)
            return false;
        takenAt_ = now;
        return true;
    }

private:
    double takenAt_ = -1;
};
