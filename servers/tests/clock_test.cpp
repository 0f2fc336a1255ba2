#include "servers/clock.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {

constexpr int64_t hour = 3600, day = 24 * hour, noon = 20'000 * day + 4 * hour; // in the time zone of the server

/// The clock of one world over several starts of the servers.
class WorldClock : public testing::Test {
protected:
    ~WorldClock() override { std::filesystem::remove(file); }

    /// Starts the servers at this time of the machine, and runs them for an hour. Returns the world's time at the start.
    int64_t Visit(int64_t at, const std::string& time = {})
    {
        machine = at;
        server::Clock clock = Start();
        if (!time.empty())
            clock.Forward(time);
        const int64_t began = clock.Now();
        Pass(hour);
        EXPECT_EQ(clock.Now(), began + hour);
        clock.Keep(true);
        return began;
    }

    server::Clock Start()
    {
        return server::Clock(file, [this] { return machine; }, [this] { return running; });
    }
    void Pass(int64_t time)
    {
        machine += time;
        running += time;
    }

    const std::filesystem::path file = std::filesystem::path(testing::TempDir()) / "clock.json";
    int64_t machine = 0, running = 0;
};

}

TEST_F(WorldClock, GoesOnFromAnEveningThatWasCalledEarlyUntilTheDayHasCaughtUp)
{
    EXPECT_EQ(Visit(noon), noon);
    EXPECT_EQ(Visit(noon + 2 * hour, "20:00"), noon + 8 * hour);
    EXPECT_EQ(Visit(noon + 4 * hour), noon + 9 * hour);
    EXPECT_EQ(Visit(noon + day), noon + day);
    EXPECT_EQ(Visit(noon + day + 9 * hour, "20:00"), noon + 2 * day + 8 * hour) << "that evening is over, so it is the next one";
}

TEST_F(WorldClock, IsPutForwardByTheTimeOfItsZone)
{
    machine = noon;
    server::Clock clock = Start();
    clock.zone = -5 * hour; // a time zone in which it is 23:00
    clock.Forward("20:00");
    EXPECT_EQ(clock.Now(), noon + 21 * hour);
    clock.Forward("2024-10-06 07:30");
    EXPECT_EQ(clock.Now(), 20'002 * day + 12 * hour + hour / 2);
}

TEST_F(WorldClock, KeepsItsDateAfterWeeksAheadAndLivesOn)
{
    const int64_t ahead = noon + 23 * day;
    EXPECT_EQ(Visit(ahead), ahead) << "the machine's clock was wrong";
    EXPECT_EQ(Visit(noon), ahead + hour);
    for (int64_t passed = 1; passed < 5; ++passed) {
        const int64_t began = Visit(noon + passed * day);
        EXPECT_GE(began, ahead + (passed - 1) * day) << "each day brings one";
        EXPECT_LE(began, ahead + (passed + 1) * day);
    }
    EXPECT_EQ(Visit(noon + 60 * day), noon + 60 * day);
    EXPECT_THROW(Visit(noon + 61 * day, "2001-01-01 12:00"), std::invalid_argument);
    EXPECT_THROW(Visit(noon + 61 * day, "tomorrow"), std::invalid_argument);
}

TEST_F(WorldClock, SurvivesAMachineWhoseClockBeginsAnew)
{
    Visit(noon);
    EXPECT_EQ(Visit(0), noon + hour);
    EXPECT_EQ(Visit(noon + day), noon + day) << "it shows the right time again";

    Visit(noon + 2 * day, "2024-10-15 12:00"); // weeks ahead
    Visit(0);
    Visit(hour);
    const int64_t again = Visit(noon + 4 * day);
    EXPECT_LT(again, noon + 20 * day) << "not half a century";
}

TEST_F(WorldClock, TakesTheRightTimeFromAMachineThatLearnsItLate)
{
    Visit(noon);
    machine = 0; // as after each start of a machine without a battery
    for (int start = 0; start < 2; ++start) {
        server::Clock clock = Start();
        EXPECT_EQ(clock.Now(), noon + (start + 1) * hour);
        Pass(hour);
        clock.Keep(true);
    }
    server::Clock clock = Start();
    clock.Now();
    machine = noon + day;
    EXPECT_EQ(clock.Now(), noon + day);
}

TEST_F(WorldClock, FollowsALeapOfWeeksOnlyIfItLasts)
{
    machine = noon;
    server::Clock clock = Start();
    clock.Now();
    for (const bool lasts : { false, true }) {
        machine += 365 * day;
        const int64_t now = clock.Now();
        EXPECT_LT(now, noon + day);
        Pass(3);
        EXPECT_EQ(clock.Now(), now + 3);
        if (!lasts)
            machine -= 365 * day;
        Pass(hour);
        EXPECT_EQ(clock.Now(), lasts ? machine : now + 3 + hour);
    }
    EXPECT_EQ(Visit(machine + 100 * day), machine - hour) << "after a long pause";
}

/// Clients can't count beyond 2037. If the world followed a wrong clock to a later time, no player could ever enter it again.
TEST_F(WorldClock, NeverFollowsBeyondWhatClientsCount)
{
    constexpr int64_t far = 30'000 * day; // in 2052
    Visit(noon);
    EXPECT_EQ(Visit(far), noon + hour) << "at a start";
    EXPECT_EQ(Visit(noon + 3 * day), noon + 3 * day);
    server::Clock clock = Start();
    const int64_t now = clock.Now();
    machine = far;
    for (int i = 1; i <= 3; ++i) {
        Pass(hour);
        EXPECT_EQ(clock.Now(), now + i * hour) << "while the servers run";
    }
    EXPECT_THROW(clock.Forward("2040-01-01 12:00"), std::invalid_argument);
}

TEST_F(WorldClock, DoesWithoutADamagedFile)
{
    Visit(noon);
    std::ofstream(file) << R"({"time": )";
    EXPECT_EQ(Visit(noon + 2 * hour), noon + 2 * hour);
}
