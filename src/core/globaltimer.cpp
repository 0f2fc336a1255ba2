#include "core/globaltimer.h"

#include "platform/world.h"

#include <fmt/format.h>

DESCRIBE(GlobalTimer)

void TimerClass::Max(float max)
{
    max_ = max;
    sign = 1;
}

bool TimerClass::Advance(double now)
{
    const float before = time;
    time = std::clamp(time + float(now - lastTime) * sign, 0.f, std::max(max_, 0.f));
    // if a day or more is left, `time` is rounded to hundredths of a second; the next step corrects that
    lastTime += std::abs(double(time) - before);
    if (perHandler)
        Guard(nullptr, "step of timer " + key, [&] { perHandler(time, key); });
    return sign < 0 ? time <= 0 : time >= max_;
}

bool GlobalTimer::AddTimer(const std::string& key, float time, TimerClass::Step perHandler)
{
    const auto running = GetTimer(key);
    if (!running) {
        Start(key, New<TimerClass>(time, std::move(perHandler)));
        return false;
    }
    running->time = time;
    if (running->sign < 0)
        running->max_ = time; // `max_` would limit the new time to the old one
    running->perHandler = std::move(perHandler);
    return true;
}

void GlobalTimer::Start(const std::string& key, Ptr<TimerClass> timer)
{
    if (GetTimer(key))
        throw std::invalid_argument(fmt::format("timer {} is running already", key));
    timer->key = key;
    timer->lastTime = world.clock.RealNow();
    timer->cancelled = false;
    timers_.push_back(std::move(timer));
}

Ptr<TimerClass> GlobalTimer::GetTimer(const std::string& key) const
{
    const auto found = std::ranges::find(timers_, key, [](const auto& timer) -> const std::string& { return timer->key; });
    return found == timers_.end() ? nullptr : *found;
}

void GlobalTimer::CancelTimer(const std::string& key)
{
    const auto timer = GetTimer(key);
    if (!timer)
        return;
    timer->cancelled = true;
    timer->TimeEndEvent.Clear();
    std::erase(timers_, timer);
}

/// Updates each timer about once a second, and removes those that have ended.
void GlobalTimer::OnFrame()
{
    const double now = world.clock.RealNow();
    for (const auto& timer : std::vector(timers_)) {
        if (timer->cancelled || now - timer->lastTime < 1 || !timer->Advance(now) || timer->cancelled)
            continue;
        timer->TimeEndEvent(*timer);
        if (timer->cancelled)
            continue;
        CancelTimer(timer->key);
        timer->TimeAfterEndEvent(*timer);
    }
}
