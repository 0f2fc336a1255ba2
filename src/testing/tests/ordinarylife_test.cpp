#include "testing/diary.h"
#include "testing/game.h"

/// Simulates a player who pays nothing and comes three times a day, for ten days. It shows how a change of missions, stages or levels
/// affects the first days. `build/daily/balance days` plays a month with real fights.
TEST_F(GameTest, TheFirstTenDaysHaveARhythm)
{
    constexpr std::array<int64_t, 10> levels { 21, 25, 28, 31, 33, 35, 37, 38, 39, 41 };
    Diary diary(client, false);
    size_t lost = 0, won = 0;
    int64_t former = 0;
    fmt::print("day level power gold pearls stamina fights\n");
    for (size_t i = 0; i < levels.size(); ++i) {
        const Diary::Day day = diary.Live();
        fmt::print("{:3} {:5} {:6} {:6} {:6} {:7} {:6}  lost: {}; won at last: {}\n", i + 1, day.level, day.power, day.gold, day.pearls,
            day.stamina, day.fights, fmt::join(day.lost, ", "), fmt::join(day.won, ", "));
        EXPECT_NEAR(double(day.level), double(levels[i]), 2) << "on day " << i + 1;
        EXPECT_GT(day.power, former) << "on day " << i + 1;
        EXPECT_LT(day.stamina, 18) << "there is always something to fight for"; // a level after the last fight brings 12
        EXPECT_GE(day.fights, 20) << "on day " << i + 1;
        former = day.power;
        lost += day.lost.size();
        won += day.won.size();
    }
    EXPECT_GE(lost, 8) << "somebody is always too strong";
    EXPECT_GE(won, 5) << "and not for long";
}
