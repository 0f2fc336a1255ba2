#include "platform/ui/templates.h"
#include "testing/players.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ranges>
#include <set>

namespace {

using Clock = std::chrono::steady_clock;

double Milliseconds(Clock::duration time) { return std::chrono::duration<double, std::milli>(time).count(); }

/// Returns whether a screen is measured. The town's own screens, notices, and screens that the game never opens are left out.
bool IsTried(const std::string& name)
{
    static const std::set<std::string> others { "Main", "GulfTreasure", "TipAwardsDrop", "TipSys", "TipUp", "ThemeSheet" };
    return !others.contains(name) && !name.starts_with("Test");
}

/// Opens a screen and measures its slowest frame while it opens, and the average frame afterwards. Of several calls, the shortest times
/// count.
void Open(tour::Run& run, const std::string& name, std::map<std::string, double>& opening, std::map<std::string, double>& idle)
{
    constexpr int frames = 20;
    const auto frame = [&] {
        const auto begin = Clock::now();
        run.TheClient().world.Frame(0.016);
        return Milliseconds(Clock::now() - begin);
    };
    double slowest = 0, all = 0;
    MainController::Reopen(name, { .data = name == "TipExplain" ? Any(1) : Any() });
    for (int i = 0; i < frames; ++i)
        slowest = std::max(slowest, frame());
    run.TheClient().Pass(1); // until the screen is in its place, and all replies have come
    if (const auto panel = UIViewManager::FindPanel(name); panel && panel->object->ActiveInScene()) {
        for (int i = 0; i < frames; ++i)
            all += frame();
        const auto note = [&](std::map<std::string, double>& times, double time) {
            times[name] = std::min(time, times.contains(name) ? times[name] : time);
        };
        note(opening, slowest);
        note(idle, all / frames);
    }
    MainController::CloseUI(name);
    run.TheClient().Pass(0.2);
}

std::string Slowest(const std::map<std::string, double>& times)
{
    std::vector<std::pair<double, std::string>> all;
    for (const auto& [name, time] : times)
        all.emplace_back(time, name);
    std::ranges::sort(all, std::greater());
    std::string text;
    for (size_t i = 0; i < std::min<size_t>(5, all.size()); ++i)
        text += fmt::format("{}{} {:.2f} ms", i == 0 ? "" : ", ", all[i].second, all[i].first);
    return text;
}

/// Prints the five screens that take longest to open, and the five with the longest frames while nothing happens.
void OpenEveryScreen(benchmark::State& state)
{
    std::map<std::string, double> opening, idle;
    for (auto _ : state) {
        const Tour::Settings settings;
        tour::Run run(settings);
        tour::Enter(run, "known");
        for (int round = 0; round < 3; ++round) // the first one reads templates and fonts
            for (const std::string& name : templates.NamesOf<UIView>())
                if (IsTried(name))
                    Open(run, name, opening, idle);
    }
    const auto worst = [](const std::map<std::string, double>& times) { return std::ranges::max(times | std::views::values); };
    state.counters["opens in ms"] = worst(opening);
    state.counters["idles in ms"] = worst(idle);
    state.SetLabel(fmt::format("{} screens; to open: {}; idle: {}", opening.size(), Slowest(opening), Slowest(idle)));
}
BENCHMARK(OpenEveryScreen)->Unit(benchmark::kMillisecond)->Iterations(1);

}
