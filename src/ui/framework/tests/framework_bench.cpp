#include "ui/framework/cells/commoncell.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "testing/client.h"
#include "ui/framework/views/uicache.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <benchmark/benchmark.h>

namespace {

/// A client without a display, with the game's content.
struct Screens {
    Client client;
    const Ref<Ui>& ui = client.ui;
};

/// A list of 10,000 items scrolls by three rows in each frame, so that new cells appear all the time.
void ScrollTenThousandItems(benchmark::State& state)
{
    Screens screens;
    std::vector<Any> items;
    for (int i = 0; i < 10'000; ++i)
        items.push_back(New<CommonCellData>(fmt::format("i_{}:{}", 1301 + i % 7, i % 99 + 1)));
    List& list = *screens.ui->AddChild<List>();
    list.w = 800;
    list.h = 600;
    list.cell = "CommonCell";
    list.Rows(items);
    screens.client.world.Frame(0.016);
    float offset = 0;
    for (auto _ : state) {
        offset = offset < list.Longest() ? offset + 240 : 0;
        list.Offset(offset);
        screens.client.world.Frame(0.016);
    }
    state.counters["cells"] = double(list.Kids().size());
}
BENCHMARK(ScrollTenThousandItems)->Unit(benchmark::kMicrosecond);

/// The time from the call to the frame in which a cached screen is visible, and for closing it.
void OpenAKeptScreen(benchmark::State& state)
{
    Screens screens;
    if (!templates.Has("BenchBag"))
        templates.LoadText(
            "kept screen", R"(<UIView name="BenchBag" m_cacheType="Always"><List id="list" cell="CommonCell" at="fill"/></UIView>)");
    UICache::ShowTemplet();
    World& world = screens.client.world;
    const auto open = [&] {
        UIViewSwitcher::LoadToState(UIController::Canvas(), "BenchBag", ViewState::Show, {}, { .instant = true });
        while (!UIViewManager::HasPanelActiv("BenchBag"))
            world.Frame(0.016);
    };
    open();
    dynamic_cast<List&>(*screens.ui->Find("list")).Rows(std::vector<Any>(200, New<CommonCellData>(std::string("i_1301:5"))));
    for (auto _ : state) {
        state.PauseTiming();
        UIViewSwitcher::SetState("BenchBag", ViewState::Hide);
        world.Frame(0.016);
        world.Frame(0.016);
        state.ResumeTiming();
        open();
    }
}
BENCHMARK(OpenAKeptScreen)->Unit(benchmark::kMicrosecond);

void OpenTheMainScreen(benchmark::State& state)
{
    Screens screens;
    for (auto _ : state) {
        const auto made = templates.Make("Main", *screens.ui);
        screens.client.world.Frame(0.016);
        made->Destroy(When::Now);
    }
}
BENCHMARK(OpenTheMainScreen)->Unit(benchmark::kMicrosecond);

}
