#include "core/theworld.h"
#include "data/base/build.h"
#include "net/codec/frames.h"
#include "servers/local.h"

#include <benchmark/benchmark.h>

#include <thread>

// The goals: an ordinary answer in under 5 ms, and 20,000 light requests a second.

namespace {

const server::Answers answers {
    { "Bench.buy", "",
        [](server::Player& player, const json::object&) -> json::object {
            player.Take("gold:1");
            return { { "addWards", player.Give("i_1001:1") } };
        } },
    { "Bench.step", "d text",
        [](server::Player& player, const json::object& params) -> json::object {
            player.Session("town")["place"] = params.at("d");
            player.PushToOthers("SR", { { "d", params.at("d") } });
            return {};
        } },
};

int64_t Now() { return 1'700'000'000; }

/// A world in which all residents and three players are online.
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

/// A large world has some five hundred players, and rankings compare all of them.
void RankingOfACrowd(benchmark::State& state)
{
    FullWorld world;
    for (int i = 0; i < 500; ++i) {
        const std::string visitor = fmt::format("visitor{}", i);
        world.game->Ask(visitor, "Main.test", { { "name", visitor }, { "roleId", 1001 } });
        world.game->Ask(visitor, "LadderHigh.open", {});
    }
    for (auto _ : state)
        benchmark::DoNotOptimize(world.game->Ask("known", "LadderHigh.openRank", {}));
}
BENCHMARK(RankingOfACrowd)->Unit(benchmark::kMillisecond);

/// How long the server process needs to load a world. Meanwhile the window loads its own content.
void Restart(benchmark::State& state)
{
    FullWorld world;
    for (auto _ : state) {
        world.game.reset();
        world.game.emplace(Now, world.folder);
    }
}
BENCHMARK(Restart)->Unit(benchmark::kMillisecond);

/// Makes the residents' data, which happens only once in each world.
void FirstResidents(benchmark::State& state)
{
    FullWorld world;
    for (auto _ : state) {
        world.game->StartAfresh();
        world.game->Named("Wren");
    }
}
BENCHMARK(FirstResidents)->Unit(benchmark::kMillisecond);

/// Light requests from a client's socket to the answer, a thousand at a time.
void LightRequestOnTheLine(benchmark::State& state)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    World world;
    const RunningWorld running(world);
    tables::UseSource();
    server::Local servers(Now, {});
    const auto connection = tcp::Connect("127.0.0.1", servers.game.Port(), { .received = [](std::string_view) { return true; } });
    const auto send = [&](const std::string& frames, size_t requests) {
        servers.asked.clear();
        connection->Send(frames);
        while (servers.asked.size() < requests)
            servers.Poll();
    };
    while (!connection->IsOpen())
        std::this_thread::yield();
    const json::object login = servers.accounts.LogIn("anna", "secret");
    const WireRequest enter { "Main.test",
        { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "1" }, { "sig", "t_1" }, { "name", "Anna" },
            { "roleId", 1001 } } };
    send(WriteFrame(enter.Write()), 1);
    constexpr int count = 1000;
    std::string steps;
    for (int i = 0; i < count; ++i)
        steps += WriteFrame(WireRequest { "Bench.step", { { "d", "2|3|0.3|-0.8|12|a,b,c,d||0|90|0|5" }, { "1", 1 } } }.WritePlain());
    for (auto _ : state)
        send(steps, count);
    state.SetItemsProcessed(state.iterations() * count);
    connection->Close();
}
BENCHMARK(LightRequestOnTheLine)->Unit(benchmark::kMillisecond)->UseRealTime();

}
