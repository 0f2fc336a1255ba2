#include "ui/framework/views/pace.h"

#include "platform/component.h"
#include "platform/world.h"

bool Pace::IsTime(Component& screen, std::string_view operation)
{
    constexpr double pause = 1;
    Timers& timers = screen.world.timers;
    timers.Cancel(screen, operation);
    const double now = screen.world.clock.RealNow();
    if (now < next_) {
        timers.Add(screen, operation, next_ - now, 0);
        return false;
    }
    next_ = now + pause;
    return true;
}
