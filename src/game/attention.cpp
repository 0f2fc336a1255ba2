#include "game/attention.h"

Hold Attention::Take(Object& owner)
{
    if (++takers_ == 1)
        changed(true);
    return Hold(owner, [this] {
        if (--takers_ == 0)
            changed(false);
    });
}
