#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"

#include "testing/run.h"

// Words that bring a battle to its end.

using namespace M::Battle;

namespace {

void Slay(tour::Run& run, const tour::Args& args)
{
    const double until = run.TheClient().world.clock.Now() + args.Number(0, 60);
    while (InGameManager::IsValid() && !GameInfo::isFightEnd() && run.TheClient().world.clock.Now() < until) {
        const InGameManager& battle = *InGameManager::I();
        for (const Ref<Character>& enemy : InGameManager::Fighters(battle.enemyList)) {
            if (enemy && !enemy->IsDied())
                enemy->DoKill(Ref<BattleStageObject>(battle.player));
        }
        run.TheClient().Pass(0.5);
    }
    run.CheckFailures();
}

void Fall(tour::Run& run, const tour::Args& args)
{
    for (int32_t i = 0; i < int32_t(args.Number(0, 1)) && InGameManager::IsValid() && InGameManager::I()->player; ++i) {
        InGameManager::I()->player->DoKill({});
        run.TheClient().Pass(6);
    }
    run.CheckFailures();
}

const tour::Words words {
    { "fall [TIMES]", "the hero that the player steers dies, and the next one after it", Fall },
    { "slay [SECONDS]", "the hero kills every enemy that comes, until the battle ends", Slay },
};

}
