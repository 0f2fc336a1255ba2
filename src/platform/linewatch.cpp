#include "platform/linewatch.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr double memory = 5; // seconds after which nobody plays any more
constexpr double least = 512 << 10, first = 2 << 20; // half of the slowest lines, and what most carry
constexpr double enough = 4 << 20; // most lines carry a little more; so these never get full, whoever plays, and whatever they say

}

void LineWatch::Begin(double now)
{
    begun_ = now;
    sent_ = delay_ = 0;
}

/// A delay is known only by the shortest one before. So when somebody begins to play, little is sent for a moment. One player's own line
/// may be bad, and one may pretend that it is: what half of them notice is the host's, unless it stays when hardly anything is sent.
void LineWatch::Hear(Player who, std::vector<double> delays, double now)
{
    constexpr double late = 0.05; // seconds that nobody notices yet
    constexpr double look = 3, pause = 0.2, longPause = 0.5; // the line needs a moment to become empty
    constexpr double patience = 10, deaf = 60;
    constexpr double fast = 1.06, slow = 1.005, back = 0.85;
    constexpr double near = 0.25; // of the rate at which the line was full; a smaller step makes it full for a shorter time
    std::ranges::sort(delays);
    const double delay = delays.empty() ? 0 : delays[(delays.size() - 1) / 2];
    const std::scoped_lock lock(mutex_);
    if (now - std::exchange(heard_[who], now) > memory) {
        rate_ = least;
        eased_ = now + look;
        Begin(now + look);
    }
    if (now < begun_)
        return;
    delay_ = std::max(delay_, delay);
    const bool isFull = delay_ > late;
    if (now - begun_ < (isFull ? longPause : pause))
        return;
    if (isFull && !wasFull_)
        full_ = rate_;
    wasFull_ = isFull;
    if (!isFull || rate_ > least)
        eased_ = now;
    if (now - eased_ > patience) {
        rate_ = std::max(full_, first);
        return Begin(now + deaf);
    }
    if (isFull)
        rate_ = std::max(least, rate_ * back);
    else if (sent_ > rate_ * (now - begun_) / 2)
        rate_ = std::min(enough, rate_ * (std::abs(rate_ - full_) < near * full_ ? slow : fast));
    Begin(now);
}

void LineWatch::Sent(double bytes)
{
    const std::scoped_lock lock(mutex_);
    sent_ += bytes;
}

double LineWatch::Rate(double now) const
{
    const std::scoped_lock lock(mutex_);
    return now - std::ranges::max(heard_) > memory ? enough : rate_;
}
