#pragma once

#include "platform/world.h"

/// Protects buttons in lists that other players can change at any time. When a row disappears, the next one moves under the finger, and a
/// press right after that isn't meant for the new row:
///
///     void UpdateUI() override { guard_.Shows(world, data->uid); }
///     void OnClickYes() { if (guard_.Takes(world)) Answer(); }
class RowGuard {
public:
    /// Call this whenever the row is drawn. `what` is the id of what it shows.
    void Shows(const World& world, int64_t what)
    {
        if (std::exchange(what_, what) != what)
            since_ = isFilled_ ? world.clock.RealNow() : since_;
        isFilled_ = true;
    }
    /// Returns false for a short time after the row has begun to show something else. The press may have happened at any time since the
    /// last frame.
    bool Takes(const World& world) const
    {
        constexpr double twice = 0.3; // seconds after a change of the row in which presses are ignored
        return world.clock.RealNow() - world.clock.RealDelta() - since_ >= twice;
    }

private:
    int64_t what_ = 0;
    double since_ = -1;
    bool isFilled_ = false;
};
