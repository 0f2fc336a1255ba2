#include "testing/diary.h"
#include "testing/game.h"

/// Three visits a day for ten days, by somebody who pays nothing.
TEST_F(GameTest, TheFirstTenDaysHaveARhythm)
{
    constexpr int32_t days = 10;
    Diary diary(client, false);
    std::vector<int64_t> levels, powers;
    fmt::print("day level power gold pearls stamina fights\n");
    for (int32_t number = 1; number <= days; ++number) {
        const Diary::Day day = diary.Live();
        levels.push_back(day.level);
        powers.push_back(day.power);
        fmt::print("{:3} {:5} {:6} {:6} {:6} {:7} {:6}\n", number, day.level, day.power, day.gold, day.pearls, day.stamina, day.fights);
        EXPECT_LT(day.stamina, 18) << "there is always something to fight for"; // a level after the last fight brings 12
        EXPECT_GE(day.fights, 20) << "on day " << number;
    }
}
