#include "core/game/attention.h"

/// Takes the player's attention until the returned hold is released, or its owner is destroyed.
Hold Attention::Take(Object& owner)
{
    if (++takers_ == 1)
        changed(true);
    return Hold(owner, [this] {
        if (--takers_ == 0)
            changed(false);
    });
}
