#pragma once

#include "platform/hold.h"
#include "platform/signal.h"

class World;

/// Tells whether a notice needs the player's whole attention. Meanwhile guides that point at buttons are hidden, the player's figure in
/// town stands still, and taps on other players do nothing. The code for these checks `IsTaken()`, or handles `changed`.
class Attention {
public:
    explicit Attention(World&) { }

    /// Takes the player's attention until the returned hold is released, or its owner is destroyed.
    Hold Take(Object& owner);
    bool IsTaken() const { return takers_ > 0; }

    Signal<bool> changed;

private:
    int32_t takers_ = 0;
};
