#include "net/timerglobal.h"

#include "core/scenes.h"
#include "core/theworld.h"
#include "net/socketcontroller.h"
#include "platform/values/convert.h"

#include <fmt/format.h>

DESCRIBE(TimerGlobal)

namespace {

int64_t serverTime = -1, setAt = 0;
const bool registered = OnFreshStart([] {
    serverTime = -1, setAt = 0;
    TimerGlobal::single = nullptr;
});

int64_t RealSecondsNow() { return static_cast<int64_t>(TheWorld().clock.RealNow()); }

}

Ref<TimerGlobal> TimerGlobal::single;

int64_t TimerGlobal::SEVER_TIME() { return serverTime + RealSecondsNow() - setAt; }

void TimerGlobal::SEVER_TIME(int64_t seconds)
{
    serverTime = seconds;
    setAt = RealSecondsNow();
}

int32_t TimerGlobal::Read(const json::value& time)
{
    constexpr int32_t twoYears = 2 * 366 * 86'400;
    const int32_t seconds = values::Int(time);
    if (seconds < 0 || seconds > std::numeric_limits<int32_t>::max() - twoYears)
        throw std::out_of_range(fmt::format("the server's time is {}", seconds));
    return seconds;
}

/// Replaces the earlier instance. The login screen creates a new one each time.
void TimerGlobal::OnCreate()
{
    if (single)
        single->object->Destroy();
    single = *this;
    KeepOnLoad(*object);
    hundreds_ = SEVER_TIME() / 100;
}

/// Tests once in each second whether the connection must be kept alive.
Routine TimerGlobal::Tick()
{
    for (;;) {
        settime();
        co_await RealSeconds(1);
    }
}

/// Sends the request that keeps the connection alive, whenever the server's time passes a multiple of 100 seconds. A slow frame, or a reply
/// that sets the clock, may skip the exact second.
void TimerGlobal::settime()
{
    toApiTime_ = std::max(toApiTime_ - 1, 0);
    const int64_t before = std::exchange(hundreds_, SEVER_TIME() / 100);
    if (before == hundreds_ || toApiTime_ > 0)
        return;
    constexpr int32_t shortestPause = 20;
    toApiTime_ = shortestPause;
    SocketController::api("Main.socket_hold_link", {}, {}, {}, Curtain::Hide);
}
