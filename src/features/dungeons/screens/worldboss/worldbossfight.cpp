#include "features/dungeons/screens/worldboss/worldbossfight.h"

#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/results/fightend.h"
#include "data/ports/dataport.h"
#include "data/ports/petport.h"
#include "data/ports/user.h"
#include "data/ports/worldboss.h"
#include "data/tables/challenges.h"
#include "data/tables/language.h"

using M::Language;

namespace {

/// Fills in the request after a battle against the boss of the day, whether it is the player's own or that of another player.
void FillWorldBoss(M::Battle::FightEnd& end)
{
    const auto start = end.mode->fightStartType.As<FightStartBossWorld>();
    end.damage = M::Battle::InGameManager::IsValid() ? M::Battle::InGameManager::I()->totalDamage : 0;
    end.request = "WorldBoss.endfight";
    end.parameters = { { "uid", start->uid }, { "fid", start->fid }, { "hurt", end.damage } };
}

const M::Battle::FightEndRequest worldBoss(FightStartTypeEnum::BossWorld, FillWorldBoss);
const M::Battle::FightEndRequest worldBossHelp(FightStartTypeEnum::BossWorldHelp, FillWorldBoss);

}

void StartWorldBoss(int fid)
{
    const auto& boss = DataPort::worldBoss->baseWorldbossToday;
    if (!boss)
        return;
    const bool isOwn = fid == DataPort::user->Uid();
    const Ptr<FightStartBossWorld> start = isOwn ? New<FightStartBossWorld>() : New<FightStartBossWorldHelp>();
    start->uid = DataPort::user->Uid();
    start->fid = fid;
    start->name = Language::DebugGet(boss->name);
    start->conditionInfo = Language::DebugGet(boss->conditionInfo);
    start->pauseTitle = Language::DebugGet(19061); // "World Boss"
    start->time = boss->passTime;
    start->battleData = boss->battleData;
    start->battleLv = DataPort::user->Lv();
    if (isOwn)
        start->bossBuffs = boss->buffs;
    M::Battle::GameInfo::LoadBattleScene(start);
}
