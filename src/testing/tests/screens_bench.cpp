#include "battle/flow/ingamemanager.h"
#include "testing/faults.h"
#include "testing/run.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <set>

namespace {

using Clock = std::chrono::steady_clock;

double Milliseconds(Clock::duration time) { return std::chrono::duration<double, std::milli>(time).count(); }

/// How long the frames take in which screens open, and those in which nothing happens. All tours together reach every screen.
class Stopwatch {
public:
    void Watch(Client& client)
    {
        recent_.clear();
        known_.clear();
        client.world.phases.input.Add([this] { begin_ = Clock::now(); });
        client.world.phases.drawing.Add([this, &client] { Note(client, Milliseconds(Clock::now() - begin_)); });
    }

    void Idle(tour::Run& run)
    {
        constexpr int frames = 20;
        const auto begin = Clock::now();
        for (int i = 0; i < frames; ++i)
            run.TheClient().world.Frame(0.016);
        const double each = Milliseconds(Clock::now() - begin) / frames;
        for (const Ref<View>& view : run.TheUi().object->FindAll<View>())
            if (const std::string name = TemplateOf(*view->object); !name.empty())
                idle[name] = idle.contains(name) ? std::min(idle[name], each) : each;
    }

    std::map<std::string, double> opening, idle; // by the names of templates

private:
    /// The slowest of the first frames of a view counts.
    void Note(Client& client, double took)
    {
        for (const Ref<View>& view : client.ui->object->FindAll<View>())
            if (const std::string name = TemplateOf(*view->object); !name.empty() && known_.insert(view->object->Id()).second)
                recent_.push_back({ name, 0, 20 });
        for (auto& [name, slowest, left] : recent_) {
            slowest = std::max(slowest, took);
            if (--left == 0)
                opening[name] = opening.contains(name) ? std::min(opening[name], slowest) : slowest;
        }
        std::erase_if(recent_, [](const Recent& each) { return each.left == 0; });
    }

    struct Recent {
        std::string name;
        double slowest;
        int left;
    };
    Clock::time_point begin_;
    std::vector<Recent> recent_;
    std::set<uint32_t> known_;
};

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

struct BattleBegan { };

/// Plays a tour as far as its first battle: whole fights take long, and frames that are measured in between would let them go on.
void PlayScreens(const std::filesystem::path& tour, Stopwatch& watch)
{
    const auto isFighting = [] { return M::Battle::InGameManager::IsValid(); };
    try {
        Tour::Play(tour,
            { .said = [&](const std::string&) { isFighting() ? throw BattleBegan() : void(); },
                .looked = [&](tour::Run& run) { isFighting() ? void() : watch.Idle(run); },
                .started = [&](Client& client) { watch.Watch(client); } });
    } catch (const BattleBegan&) {
    }
}

/// Prints the five screens that take longest to open, the five that cost most while nothing happens, and the tours that fail.
void OpenEveryScreen(benchmark::State& state)
{
    Stopwatch watch;
    std::string failed;
    for (auto _ : state)
        for (const std::filesystem::path& tour : Tour::All())
            try {
                for (int round = 0; round < 2; ++round) // the first one reads templates and fonts
                    PlayScreens(tour, watch);
            } catch (const std::exception& error) {
                failed += fmt::format("; failed: {}", error.what());
            }
    // The screens of a battle come with it, and the theme's sheet is no screen of the game.
    const auto worst = [](const std::map<std::string, double>& times) {
        double most = 0;
        for (const auto& [name, time] : times)
            if (!name.starts_with("LoadScene") && name != "InGameUI" && name != "ThemeSheet")
                most = std::max(most, time);
        return most;
    };
    state.counters["opens in ms"] = worst(watch.opening);
    state.counters["idles in ms"] = worst(watch.idle);
    state.SetLabel(
        fmt::format("{} screens; to open: {}; idle: {}{}", watch.opening.size(), Slowest(watch.opening), Slowest(watch.idle), failed));
}
BENCHMARK(OpenEveryScreen)->Unit(benchmark::kMillisecond)->Iterations(1);

}
