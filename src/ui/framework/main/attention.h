#pragma once

#include "platform/hold.h"
#include "platform/signal.h"

class World;

/// While a notice has the player's whole attention, guides that point at buttons hide, the player's figure in town stands
/// still, and taps on other players do nothing. Whoever does such things asks `IsTaken()` or listens to `changed`.
class Attention {
public:
    explicit Attention(World&) { }

    /// Takes the player's attention until the hold is released, or its owner dies.
    Hold Take(Object& owner);
    bool IsTaken() const { return takers_ > 0; }

    Signal<bool> changed;

private:
    int32_t takers_ = 0;
};
