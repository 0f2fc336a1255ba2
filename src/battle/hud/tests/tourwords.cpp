#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"

#include "data/ports/copy.h"
#include "data/ports/dataport.h"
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
            const bool isSpared = args.Number(1) != 0 && enemy && enemy->object->tag == ConstUtility::TagBoss;
            if (enemy && !enemy->IsDied() && !isSpared)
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

void Enter(tour::Run& run, const tour::Args& args)
{
    const auto id = int32_t(args.Number(0));
    DataPort::copy->GoFightApi(id, 0, {}, [](const json::object& reply, int32_t cid) { DataPort::copy->ToFightCB(reply, cid); });
    run.Until([&run] { return bool(run.TheUi().Find("startInfo")); }, 60, [] { return std::string("the battle hasn't begun"); });
}

const tour::Words words {
    { "enter STAGE", "begins a fight and waits for the banner with its name", Enter },
    { "fall [TIMES]", "the hero that the player steers dies, and the next one after it", Fall },
    { "slay [SECONDS] [1]", "the hero kills every enemy that comes, until the battle ends; with 1 it spares bosses", Slay },
};

}
