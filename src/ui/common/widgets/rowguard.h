#pragma once

#include "platform/world.h"

/// For buttons in lists that others change, too. When a row goes, the next one slides under the finger, and a press that comes right then
/// isn't meant for that one:
///
///     void UpdateUI() override { guard_.Shows(world, data->uid); }
///     void OnClickYes() { if (guard_.Takes(world)) Answer(); }
class RowGuard {
public:
    /// `what` is the id of what the row is about.
    void Shows(const World& world, int64_t what)
    {
        if (std::exchange(what_, what) != what)
            since_ = isFilled_ ? world.clock.RealNow() : since_;
        isFilled_ = true;
    }
    /// False in the moment after something else has taken the row. The press may have come at any time since the last frame.
    bool Takes(const World& world) const
    {
        constexpr double twice = 0.3; // seconds
        return world.clock.RealNow() - world.clock.RealDelta() - since_ >= twice;
    }

private:
    int64_t what_ = 0;
    double since_ = -1;
    bool isFilled_ = false;
};
