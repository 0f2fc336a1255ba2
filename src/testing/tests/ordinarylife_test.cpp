#include "testing/ordinarylife.h"

#include "data/ports/dataport.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "features/heroes/model/petport.h"
#include "testing/ports.h"

/// Three visits a day for ten days, by somebody who pays nothing.
TEST_F(PortsTest, TheFirstTenDaysHaveARhythm)
{
    constexpr int32_t days = 10;
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    OrdinaryLife life(client.game, anna);
    life.power = [&] {
        json::object all = anna.All();
        DataPort::Reset();
        SocketController::before(all);
        return DataPort::pet->GetFightNumFormation(FormationType::NORMAL);
    };
    const int64_t start = anna.DayZero();
    std::vector<int64_t> levels, powers;
    fmt::print("day level power gold pearls stamina fights\n");
    for (int32_t day = 0; day < days; ++day) {
        const int64_t before = life.Fights();
        for (const double hour : { 12.5, 18.5, 21.5 }) {
            world.clock.WallNow(double(start) + 3600 * (24 * day + hour));
            life.Visit();
        }
        levels.push_back(anna.Has("lv"));
        powers.push_back(life.power());
        fmt::print("{:3} {:5} {:6} {:6} {:6} {:7} {:6}\n", day + 1, levels.back(), powers.back(), anna.Has("gold"), anna.Has("spar"),
            anna.Has("action"), life.Fights() - before);
        EXPECT_LT(anna.Has("action"), 18) << "there is always something to fight for"; // a level after the last fight brings 12
        EXPECT_GE(life.Fights() - before, 20) << "on day " << day + 1;
    }
    EXPECT_GE(levels.front(), 41) << "everything opens on the first day";
    EXPECT_LE(levels.front(), 50) << "and something is left for later";
    EXPECT_GE(levels.back(), levels.front() + 4);
    EXPECT_GT(powers.back(), powers.front() * 6 / 5);
}
