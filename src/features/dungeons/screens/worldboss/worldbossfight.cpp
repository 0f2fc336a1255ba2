#include "features/dungeons/screens/worldboss/worldbossfight.h"

#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/results/fightend.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/port.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "features/dungeons/model/worldboss.h"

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
