#include "servers/clock.h"

#include "core/log.h"
#include "platform/describe.h"
#include "servers/kept.h"

#include <fmt/format.h>

#include <ctime>

namespace server {

namespace {

constexpr int64_t day = 86'400;
constexpr int64_t latest = 2'145'888'000; // the end of 2037: clients count seconds in 32 bits

/// The state of the clock, as the file stores it.
struct Reached {
    // in seconds: the time of the world, how far it is ahead of the machine, and how far it was before that clock went back
    int64_t time = 0, ahead = 0, usual = 0;
};

/// Returns a time as text, such as "2026-12-28 20:05".
std::string Text(int64_t time, int64_t zone)
{
    const std::time_t shown = time + zone;
    std::tm parts {};
    gmtime_r(&shown, &parts);
    char text[32];
    return { text, std::strftime(text, sizeof(text), "%Y-%m-%d %H:%M", &parts) };
}

/// Returns the next time after `now` when clocks show a text like "20:05", or the exact time if the text has a date.
int64_t Read(const std::string& text, int64_t now, int64_t zone)
{
    std::tm wanted {};
    const auto isAll = [&](const char* form) {
        const char* end = strptime(text.c_str(), form, &wanted);
        return end && *end == 0;
    };
    if (isAll("%Y-%m-%d %H:%M")) {
        const int64_t then = timegm(&wanted) - zone;
        return then <= latest ? then : throw std::invalid_argument("The game knows no time after 2037.");
    }
    if (!isAll("%H:%M"))
        throw std::invalid_argument(fmt::format("\"{}\" is no time; write 20:05 or \"2026-12-28 20:05\"", text));
    const int64_t midnight = (now + zone) / day * day - zone;
    const int64_t then = midnight + wanted.tm_hour * 3600 + wanted.tm_min * 60;
    return then < now ? then + day : then;
}

}

}

DESCRIBE(server::Reached, time, ahead, usual)

namespace server {

/// Continues the clock from its file. A world that is at least a day ahead of the machine's clock stays ahead by whole days.
Clock::Clock(std::filesystem::path file, Seconds machine, Seconds running)
    : file_(std::move(file))
    , machine_(std::move(machine))
    , running_(std::move(running))
    , switchedOn_(machine_() - running_())
{
    Reached reached;
    ReadReplaceable(file_, [&](const json::value& kept) { FromJson(reached, kept); });
    last_ = reached.time;
    usual_ = reached.usual;
    if (machine_() > latest && last_ > 0) // a machine's clock beyond 2037 is wrong; the world could never go back from there
        switchedOn_ = last_ - running_();
    // Whether the world would be set back by less than a day if it continued this far ahead of the machine's clock.
    const auto isEnough = [&](int64_t ahead) { return last_ - machine_() - ahead < day; };
    ahead_ = isEnough(0) ? 0 : (isEnough(usual_) ? usual_ : reached.ahead) / day * day; // whole days, so that the time of day stays right
}

int64_t Clock::Now()
{
    constexpr int64_t jitter = 10; // seconds; smaller differences between the two clocks aren't jumps
    int64_t machine = machine_();
    // `putForward` is by how much the machine's clock has jumped. Many small computers start with the year 1970, and get the time from the
    // network a minute later. Until then, the world is ahead of the machine's clock.
    const int64_t putForward = machine - running_() - switchedOn_, ahead = std::max<int64_t>(0, ahead_ - std::max<int64_t>(0, putForward));
    if (std::abs(putForward) <= jitter) {
        leapt_.reset();
    } else if (machine + ahead - last_ > 7 * day && (machine > latest || !HasLasted())) {
        machine -= putForward; // the world doesn't follow a jump of more than a week, at least not yet
    } else {
        ahead_ = ahead;
        switchedOn_ += putForward;
        leapt_.reset();
    }
    const int64_t now = machine + ahead_;
    if (last_ - now >= day) // the machine's clock has been set back
        usual_ = ahead_;
    ahead_ += std::max<int64_t>(0, last_ - now); // also when the machine's clock is put back meanwhile
    return last_ = std::max(last_, now);
}

/// Returns whether the machine's clock has shown the later date for some minutes. It may be wrong for a moment, and a world that followed
/// it would have to stay there for good, with all events and letters expired.
bool Clock::HasLasted()
{
    constexpr int64_t patience = 600;
    if (!leapt_) {
        leapt_ = running_();
        spdlog::error("this machine's clock has leapt ahead to {}. The world follows in {} minutes if it stays so", Text(machine_(), zone),
            patience / 60);
    }
    return running_() - *leapt_ >= patience;
}

void Clock::Forward(const std::string& time)
{
    const int64_t now = Now(), then = Read(time, now, zone);
    if (then < now)
        throw std::invalid_argument(
            fmt::format("It is {} in this world, and time doesn't go back there. Choose a later one, or another world with --folder.",
                Text(now, zone)));
    ahead_ += then - now;
}

void Clock::Keep(bool atOnce)
{
    constexpr int64_t pause = 60;
    const int64_t now = Now();
    if (!atOnce && now - kept_ < pause)
        return;
    kept_ = now;
    try {
        server::Keep(file_, ToJson(Reached { now, ahead_, usual_ }));
    } catch (const std::exception& error) {
        spdlog::error("the servers' clock can't be kept: {}", error.what());
    }
}

/// Returns the seconds since the machine was switched on, those of its sleep included.
int64_t Clock::SinceSwitchedOn()
{
    timespec passed {};
    clock_gettime(CLOCK_BOOTTIME, &passed);
    return passed.tv_sec;
}

void Clock::Check(const std::string& time) { Read(time, 0, 0); }

}
