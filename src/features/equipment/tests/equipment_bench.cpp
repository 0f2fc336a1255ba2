#include "data/base/build.h"
#include "data/base/dataport.h"
#include "data/equipment/order.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/records.h"
#include "data/player/port.h"
#include "features/equipment/model/strengthening.h"
#include "testing/client.h"

#include <benchmark/benchmark.h>

// With 1,000 pieces of equipment, the list and the choice of materials take at most 8 ms each.

namespace {

void AThousandPieces()
{
    tables::UseSource();
    DataPort::user->Load({ { "uid", 7 }, { "lv", 30 }, { "roleId", 1001 } });
    json::array pieces;
    const auto& rows = DataPort::equip->ListBaseEquip.All();
    for (int32_t i = 1; i <= 1000; ++i)
        pieces.push_back({ { "id", i }, { "uid", 7 }, { "eid", rows[size_t(i * 37) % rows.size()]->id }, { "lv", 1 + i % 10 },
            { "energy", 0 }, { "rank", 0 }, { "position", i < 7 ? 1001 : 0 }, { "gem", "1,0,0" }, { "exp", 0 } });
    DataPort::equip->Load(pieces);
}

void EquipmentList(benchmark::State& state)
{
    const Client client;
    AThousandPieces();
    for (auto _ : state)
        benchmark::DoNotOptimize(EquipOrder::SortOwned(EquipOrder::Owned(-1)));
}
BENCHMARK(EquipmentList)->Unit(benchmark::kMillisecond);

void MaterialsForAPiece(benchmark::State& state)
{
    const Client client;
    AThousandPieces();
    const User_equip& piece = *DataPort::equip->GeUserEquipByID(1);
    for (auto _ : state) {
        benchmark::DoNotOptimize(Strengthening::Offers(piece));
        benchmark::DoNotOptimize(Strengthening::Choose(piece, Strengthening::ChipsFor(piece)));
    }
}
BENCHMARK(MaterialsForAPiece)->Unit(benchmark::kMillisecond);

}
