#include "battle/fighter/character.h"
#include "battle/flow/ingamemanager.h"
#include "testing/run.h"

// Words for what fighters do.

namespace {

int32_t Summoned()
{
    using M::Battle::InGameManager;
    return !InGameManager::IsValid() ? 0 : int32_t(std::ranges::count_if(InGameManager::I()->allList, [](const auto& fighter) {
        return fighter && fighter->hasMaster() && !fighter->IsDied();
    }));
}

const tour::Words words { { "seed NUMBER", "what fights draw by chance goes on from there; the same number gives the same fight",
                              [](tour::Run& run, const tour::Args& args) { run.TheClient().world.random.Seed(uint32_t(args.Number(0))); } },
    { "summoned NUMBER [SECONDS]", "until so many fight for whoever has called them", [](tour::Run& run, const tour::Args& args) {
         run.Until([&] { return Summoned() >= args.Number(0); }, args.Number(1, 60),
             [] { return fmt::format("only {} were summoned", Summoned()); });
     } } };

}
