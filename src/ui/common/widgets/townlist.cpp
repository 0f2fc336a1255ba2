#include "ui/common/widgets/townlist.h"

#include "platform/world.h"

DESCRIBE(TownList)

void TownList::PaintOver(theme::Painter& painter)
{
    constexpr double shown = 0.8; // seconds after the last movement
    const double now = world.clock.RealNow();
    const bool isLonger = std::exchange(longest_, Longest()) != Longest(); // new rows move the list, too
    if (std::exchange(offset_, Offset()) != Offset() && !isLonger)
        movedAt_ = now;
    if (now - movedAt_ < shown)
        List::PaintOver(painter);
}
