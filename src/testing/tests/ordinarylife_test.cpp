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
    std::vector<int64_t> levels { anna.Has("lv") };
    fmt::print("day level power gold pearls stamina fights\n");
    for (int32_t day = 0; day < days; ++day) {
        const int64_t before = life.Fights();
        for (const double hour : { 12.5, 18.5, 21.5 }) {
            world.clock.WallNow(double(start) + 3600 * (24 * day + hour));
            life.Visit();
        }
        levels.push_back(anna.Has("lv"));
        fmt::print("{:3} {:5} {:5} {:7} {:6} {:7} {:6}\n", day + 1, levels.back(), life.power(), anna.Has("gold"), anna.Has("spar"),
            anna.Has("action"), life.Fights() - before);
    }
}
