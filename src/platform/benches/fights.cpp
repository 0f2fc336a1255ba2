#include "platform/machinetime.h"
#include "platform/ui/templates.h"
#include "platform/ui/theme.h"
#include "platform/world.h"
#include "platform/sample/fight.h"

// Measures how many fights of the sample one core can simulate at 30 steps a second. This includes trees, paths, motors, posed bones,
// contacts, shots, and the creation of a new fight whenever one is over.

namespace {

struct Fight {
    explicit Fight(int32_t seed)
    {
        templates.Make("WolfFight", world);
        arena = world.Find<Arena>();
        world.random.Seed(uint32_t(seed));
    }
    World world;
    Ref<Arena> arena;
};

long MemoryInUse()
{
    long pages = 0, resident = 0;
    FILE* file = std::fopen("/proc/self/statm", "r");
    if (std::fscanf(file, "%ld %ld", &pages, &resident) != 2)
        resident = 0;
    std::fclose(file);
    return resident * 4096;
}

}

int main()
{
    constexpr int fights = 200, steps = 30 * 20;
    theme::Current().Load("src/platform/sample/theme.xml");
    templates.LoadFolder("src/platform/sample");
    text::ReadFolder("src/platform/sample");
    std::vector<std::unique_ptr<Fight>> all;
    all.push_back(std::make_unique<Fight>(0));
    all[0]->world.Frame(0.01); // the first fight creates the ground, which all of them share
    const long before = MemoryInUse();
    for (int i = 1; i < fights; ++i)
        all.push_back(std::make_unique<Fight>(i));
    double making = 0;
    int begun = 0;
    const double start = MachineTime();
    for (int i = 0; i < steps; ++i) {
        for (auto& fight : all) {
            fight->world.Frame(1 / 29.99);
            if (fight->arena->Winner().empty())
                continue;
            const double from = MachineTime();
            fight = std::make_unique<Fight>(fights + ++begun);
            making += MachineTime() - from;
        }
    }
    const double each = (MachineTime() - start) / steps / fights * 1e6;
    fmt::print("{:.1f} us a fight and step, {:.0f} fights a core; {} KB a fight; {} began anew, {:.0f} us each\n", each, 1e6 / 30 / each,
        (MemoryInUse() - before) / 1024 / std::max(1, fights - 1), begun, making / std::max(1, begun) * 1e6);
}
