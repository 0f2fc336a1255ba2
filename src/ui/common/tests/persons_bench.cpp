#include "data/base/build.h"
#include "testing/client.h"
#include "ui/common/persons/personmodel.h"

#include <benchmark/benchmark.h>

/// Creates a figure with four pieces of costume on its mount, whose pack is already loaded. This should take at most 1 ms.
static void DressedFigureWithMount(benchmark::State& state)
{
    Client client;
    tables::UseSource();
    const Ref<GameObject> layer = client.world.Create("layer");
    for (auto _ : state) {
        const Ref<PersonModel> person = PersonModel::CreatePersonModelWalk("Male_2", "Mount3", layer);
        person->ChangeDressModel("Hat1,Coat2,Wings3,Blade1");
        if (!person->isUpRide())
            state.SkipWithError("the mount is late");
        person->object->Destroy(When::Now);
    }
}
BENCHMARK(DressedFigureWithMount)->Unit(benchmark::kMicrosecond);
