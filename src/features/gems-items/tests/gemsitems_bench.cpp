#include "data/base/dataport.h"
#include "data/gems-items/bagpages.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "game/uiviewname.h"
#include "testing/client.h"
#include "ui/framework/main/maincontroller.h"

#include <benchmark/benchmark.h>

namespace {

/// Fills the bag with this number of stacks. The sample tables have fewer kinds of items, so some kinds have several stacks.
void FillBag(size_t stacks)
{
    const auto& rows = DataPort::item->ListBaseItem.All();
    for (size_t i = 0; DataPort::item->queue.size() < stacks; ++i)
        DataPort::item->queue.Add(New<User_item>(rows[i % rows.size()]->id, int32_t(i)));
}

/// Measures the sorting of a page in a bag with 2,000 stacks.
void SortsTheBag(benchmark::State& state)
{
    Client client;
    FillBag(2'000);
    for (auto _ : state)
        benchmark::DoNotOptimize(bagpages::RecordsOf(bagpages::Materials));
}
BENCHMARK(SortsTheBag)->Unit(benchmark::kMicrosecond);

/// Measures opening the same bag. Limit: 8 ms.
void OpensTheBag(benchmark::State& state)
{
    Client client;
    FillBag(2'000);
    for (auto _ : state) {
        MainController::OpenUI(UIViewName::BAG);
        while (!UIViewManager::HasPanelActiv(UIViewName::BAG))
            client.world.Frame(0.016);
        state.PauseTiming();
        MainController::CloseUI(UIViewName::BAG);
        client.Pass(1);
        state.ResumeTiming();
    }
}
BENCHMARK(OpensTheBag)->Unit(benchmark::kMillisecond);

}
