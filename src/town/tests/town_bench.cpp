#include "platform/world.h"
#include "testing/players.h"
#include "town/walk/remoteroles.h"

#include <benchmark/benchmark.h>

/// Measures a frame of the town with 50 other running players, without drawing. Limit: 1 ms.
static void FiftyPlayersRun(benchmark::State& state)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    Client& client = run.TheClient();
    const auto others = client.world.Find<Quorl2::Walk::Net::RemoteRoleCreater>();
    int32_t turn = 0;
    const auto tell = [&] {
        ++turn;
        for (int32_t i = 0; i < 50; ++i) {
            const float angle = 0.12f * float(i) + 0.5f * float(turn);
            others->OnRoom({ { "d",
                fmt::format("B@{}|1|{:.1f}|0|{:.1f}|0||1|0|0|0|5|Player {}", 100 + i, 9 * std::sin(angle), 9 * std::cos(angle), i) } });
        }
    };
    tell();
    client.Pass(1);
    int32_t frame = 0;
    for (auto _ : state) {
        if (++frame % 20 == 0) {
            state.PauseTiming();
            tell();
            state.ResumeTiming();
        }
        client.world.Frame(1 / 60.0);
    }
}
BENCHMARK(FiftyPlayersRun)->Unit(benchmark::kMillisecond);
