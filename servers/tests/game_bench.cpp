#include "core/theworld.h"
#include "data/tables/build.h"
#include "servers/gameserver.h"

#include <benchmark/benchmark.h>

// The goals: an ordinary answer in under 5 ms, and 20,000 light requests a second.

namespace {

const server::Answers answers {
    { "Bench.buy",
        [](server::Player& player, const json::object&) -> json::object {
            player.Take("gold:1");
            return { { "addWards", player.Give("i_1001:1") } };
        } },
    { "Bench.step",
        [](server::Player& player, const json::object& params) -> json::object {
            player.Session("town")["place"] = params.at("d");
            player.PushToOthers("SR", { { "d", params.at("d") } });
            return {};
        } },
};

int64_t Now() { return 1'700'000'000; }

/// All residents are there, and so are three players.
struct FullWorld {
    FullWorld()
    {
        tables::UseSource();
        for (const char* account : { "known", "anna", "ben" })
            game->Ask(account, "Main.test", { { "name", account }, { "roleId", 1001 } });
        game->Named("Wren");
        game->Find("known").Give("gold:1000000000");
    }
    ~FullWorld() { std::filesystem::remove_all(folder); }

    World world;
    const RunningWorld running { world };
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "bench-world";
    std::optional<server::Game> game { std::in_place, Now, folder };
};

void SavedAnswer(benchmark::State& state)
{
    FullWorld world;
    for (auto _ : state)
        benchmark::DoNotOptimize(world.game->Ask("known", "Bench.buy", {}));
}
BENCHMARK(SavedAnswer)->Unit(benchmark::kMicrosecond);

void LightRequest(benchmark::State& state)
{
    FullWorld world;
    server::Player& player = world.game->Find("known");
    const json::object params { { "d", "2|3|0.3|-0.8|12|a,b,c,d||0|90|0|5" }, { "1", 1 } };
    for (auto _ : state)
        benchmark::DoNotOptimize(world.game->Tell(player, "Bench.step", params));
}
BENCHMARK(LightRequest)->Unit(benchmark::kMicrosecond);

/// The server process begins so; the window meanwhile loads its own content.
void Restart(benchmark::State& state)
{
    FullWorld world;
    for (auto _ : state) {
        world.game.reset();
        world.game.emplace(Now, world.folder);
    }
}
BENCHMARK(Restart)->Unit(benchmark::kMillisecond);

/// Once for each folder.
void FirstResidents(benchmark::State& state)
{
    FullWorld world;
    for (auto _ : state) {
        world.game->StartAfresh();
        world.game->Named("Wren");
    }
}
BENCHMARK(FirstResidents)->Unit(benchmark::kMillisecond);

}
