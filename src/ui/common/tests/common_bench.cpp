#include "game/uiviewname.h"
#include "testing/client.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <benchmark/benchmark.h>

namespace {

void TipOfAThing(benchmark::State& state)
{
    Client client;
    double frames = 0;
    for (auto _ : state) {
        TipPort::ViewData("i_1012:1");
        for (; !UIViewManager::HasPanelActiv(UIViewName::TIP_ITEM); ++frames)
            client.world.Frame(0.016);
        state.PauseTiming();
        MainController::CloseUI(UIViewName::TIP_ITEM);
        client.Pass(0.5);
        state.ResumeTiming();
    }
    state.counters["frames"] = frames / double(state.iterations());
}
BENCHMARK(TipOfAThing)->Unit(benchmark::kMicrosecond);

/// Shows fifty awards that were won at once. No frame may take so long that the animation isn't smooth.
void FiftyAwards(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    Client client;
    std::string awards = "gold:100";
    for (int i = 1; i < 50; ++i)
        awards += fmt::format(",i_{}:{}", 1010 + i % 5, i);
    double longest = 0, frames = 0;
    for (auto _ : state) {
        TipPort::ViewAwardList(awards);
        for (bool isThere = false; !isThere || UIViewManager::FindPanel(UIViewName::TIP_UP);
            isThere |= bool(UIViewManager::FindPanel(UIViewName::TIP_UP))) {
            const auto begun = Clock::now();
            client.world.Frame(0.016);
            ++frames;
            longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - begun).count());
        }
    }
    state.counters["longest frame in ms"] = longest;
    state.counters["frames"] = frames / double(state.iterations());
}
BENCHMARK(FiftyAwards)->Unit(benchmark::kMillisecond);

}
