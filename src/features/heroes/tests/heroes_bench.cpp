#include "data/base/build.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "testing/client.h"

#include <benchmark/benchmark.h>

/// Computes the attributes and power of 100 heroes, each with six pieces of equipment and their gems. This should take at most 2 ms.
static void PowerOfAHundredHeroes(benchmark::State& state)
{
    const Client client;
    tables::UseSource();
    json::array pets;
    for (int32_t i = 0; i < 100; ++i) {
        json::array pieces;
        for (int32_t part = 1; part <= 6; ++part)
            pieces.push_back({ { "id", part }, { "uid", 55 }, { "eid", 30100 + part }, { "lv", 20 }, { "energy", 0 }, { "rank", 1 },
                { "position", 0 }, { "gem", "40101,1,0" }, { "exp", 40 }, { "growth", "1,20,0|2,30,0" }, { "growthnew", "" } });
        pets.push_back(
            { { "id", i }, { "uid", 55 }, { "pid", 1002 + i % 14 }, { "lv", 60 }, { "grow", 6 }, { "upgrade", 3 }, { "blood", 100 },
                { "rune", "0,0,0,0,0,0" }, { "card", 0 }, { "position", 1 }, { "revival", 0 }, { "exp", 0 }, { "property", "" },
                { "skillnormal", "1:9,9,9,9#0,1,2,3|2:9,9,9,9#0,1,2,3|3:9,9,9,9#0,1,2,3" }, { "equips", std::move(pieces) } });
    }
    const PetPort::Heroes heroes = OtherHeroes::GetUserPetsFromJson({ { "uid", 55 }, { "lv", 70 }, { "pets", std::move(pets) } });
    for (auto _ : state) {
        for (const auto& hero : heroes) {
            hero->UpdateData({ "equip", "pet" });
            benchmark::DoNotOptimize(hero->FightPower());
        }
    }
}
BENCHMARK(PowerOfAHundredHeroes)->Unit(benchmark::kMillisecond);
