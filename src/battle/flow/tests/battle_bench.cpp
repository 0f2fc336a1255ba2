#include "battle/actors/waves/spawner.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/fighter/player.h"
#include "core/globaldata.h"
#include "platform/audio/mixer.h"
#include "testing/players.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>

using namespace M::Battle;

namespace {

/// A strong player's battle, without graphics.
class Fight {
public:
    explicit Fight(const Tour::Settings& settings = {})
        : settings_(settings)
        , run_(settings_)
    {
        tour::Enter(run_, "known");
        run_.Do({ "seed", "7" }); // a fixed seed, as the battles of different runs would differ too much otherwise
    }
    void Begin(const std::string& stage = "101") { run_.Do({ "battle", "stage", stage }); }
    /// Adds enemies until there are `fighters` fighters in the battle.
    void Bring(int32_t fighters)
    {
        const Ref<GameObject> place = TheClient().world.Create("more enemies", {}, Born::Inactive);
        place->transform->position = InGameManager::I()->player->transform->WorldPosition();
        const auto spawner = place->Add<Tidewell::TidewellScript>();
        spawner->InitFormationJson({ { { "id", 2003 }, { "amount", fighters - Standing() } } });
        spawner->spawnCount = fighters;
        spawner->spawnIndex = 99;
        spawner->autoActive = spawner->useRandomPoint = true;
        spawner->resetSpawnPointTime = 0;
        for (int32_t i = 0; i < 2 * fighters; ++i) {
            const Ref<GameObject> point = TheClient().world.Create("point", place);
            point->transform->position = glm::vec3(float(i % 5) - 2, 0, float(i / 5) - 2);
            point->Add<Tidewell::TidewellPointCheck>();
        }
        place->Active(true);
        TheClient().Pass(0.1);
        spawner->InitFormation();
        spawner->Set(Tidewell::TidewellScript::State::Open, true);
        for (int32_t i = 0; i < 60 && Standing() < fighters; ++i) {
            TheClient().Pass(0.1);
            Heal();
        }
        if (Standing() < fighters)
            throw std::runtime_error(fmt::format("only {} fighters came", Standing()));
    }
    void Heal()
    {
        for (const Ref<Character>& fighter : InGameManager::I()->allList)
            if (fighter && !fighter->IsDied())
                fighter->CurrentLifePoints(fighter->LifePoints());
    }
    static int32_t Standing()
    {
        return int32_t(
            std::ranges::count_if(InGameManager::I()->allList, [](const Ref<Character>& one) { return one && one->isActivated(); }));
    }
    Client& TheClient() { return run_.TheClient(); }
    tour::Run& TheRun() { return run_; }

private:
    const Tour::Settings settings_;
    tour::Run run_;
};

/// Measures a physics step with so many fighters and all rules: how much longer a frame with a step takes than one without.
void FightersStep(benchmark::State& state)
{
    Fight fight;
    fight.Begin();
    fight.Bring(int32_t(state.range(0)));
    World& world = fight.TheClient().world;
    const auto frame = [&world](double seconds) {
        const auto begun = std::chrono::steady_clock::now();
        world.Frame(seconds);
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
    };
    for (auto _ : state) {
        fight.Heal();
        const double step = frame(world.clock.StepLength()), rest = frame(0);
        state.SetIterationTime(std::max(step - rest, 0.0));
    }
}
BENCHMARK(FightersStep)->Arg(10)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(2000);

/// Measures a frame with so many fighters, all rules, and the buttons and bars of the battle, but without drawing.
void FightersFight(benchmark::State& state)
{
    Fight fight;
    fight.Begin();
    fight.Bring(int32_t(state.range(0)));
    int32_t frame = 0;
    for (auto _ : state) {
        if (++frame % 20 == 0) {
            state.PauseTiming();
            fight.Heal();
            state.ResumeTiming();
        }
        fight.TheClient().world.Frame(1 / 50.0);
    }
    state.counters["fighters"] = Fight::Standing();
}
BENCHMARK(FightersFight)->Arg(10)->Arg(20)->Unit(benchmark::kMicrosecond);

/// Measures a minute of the first stage.
void MinuteOfAStage(benchmark::State& state)
{
    Fight fight;
    for (auto _ : state) {
        state.PauseTiming();
        fight.Begin();
        state.ResumeTiming();
        for (int32_t frame = 0; frame < 60 * 30; ++frame) {
            if (frame % 30 == 0)
                fight.Heal();
            fight.TheClient().world.Frame(1 / 30.0);
        }
    }
}
BENCHMARK(MinuteOfAStage)->Unit(benchmark::kMillisecond)->Iterations(1);

Ref<Player> Hero() { return InGameManager::IsValid() ? InGameManager::I()->player : nullptr; }

/// A point in time in milliseconds. `worked` is the CPU time of this thread, which doesn't depend on other programs.
struct FrameTime {
    static FrameTime Now()
    {
        const auto read = [](clockid_t clock) {
            timespec now {};
            clock_gettime(clock, &now);
            return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
        };
        return { read(CLOCK_MONOTONIC), read(CLOCK_THREAD_CPUTIME_ID) };
    }
    double passed = 0, worked = 0;
};

/// Measures the first half minute after the loading screen, in a window with sound. SDL draws into memory, and its sound device plays
/// nothing.
void FirstHalfMinuteInAWindow(benchmark::State& state)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    FrameTime longest;
    for (auto _ : state) {
        state.PauseTiming();
        auto fight = std::make_unique<Fight>(Tour::Settings { .isWatched = true });
        Client& client = fight->TheClient();
        client.world.Get<audio::Mixer>().Open();
        if (getenv("COLD"))
            GlobalData::I()->UsePreLoad(false);
        fight->TheRun().Do({ "begin", "stage", std::to_string(state.range(0)) });
        client.PassUntil([] { return Hero() && Hero()->object->ActiveInScene(); });
        state.ResumeTiming();
        for (int32_t frame = 0; frame < 30 * 30; ++frame) {
            const FrameTime begun = FrameTime::Now();
            client.Pass(1 / 30.0, 1 / 30.0);
            const FrameTime now = FrameTime::Now();
            if (getenv("FRAMES"))
                fmt::print("{} {:.1f} {:.1f}\n", frame, now.passed - begun.passed, now.worked - begun.worked);
            longest.passed = std::max(longest.passed, now.passed - begun.passed);
            longest.worked = std::max(longest.worked, now.worked - begun.worked);
            if (frame == 8 * 30) // the introduction of the stage is over
                Hero()->OpenAutoAI(true);
        }
        state.PauseTiming();
        fight.reset();
        state.ResumeTiming();
    }
    state.counters["longest ms"] = longest.passed;
    state.counters["longest work ms"] = longest.worked;
}
BENCHMARK(FirstHalfMinuteInAWindow)->Arg(101)->Arg(401)->Unit(benchmark::kMillisecond)->Iterations(1);

/// Measures the time from the button on the stage map to the first step of the fight.
void ButtonToFight(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        auto fight = std::make_unique<Fight>();
        state.ResumeTiming();
        fight->Begin();
        state.PauseTiming();
        fight.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(ButtonToFight)->Unit(benchmark::kMillisecond)->Iterations(3);

}
