/*
 * Compares the real time with a deadline that refused clicks don't extend.
 */
#include "ui/common/widgets/clickguard.h"

#include "core/theworld.h"
#include "platform/world.h"

bool ClickGuard::Takes()
{
    const double now = TheWorld().clock.RealNow();
    if (now < nextAt_)
        return false;
    nextAt_ = now + seconds_;
    return true;
}
