#include "battle/hud/results/fightend.h"

#include "battle/actors/waves/spawnmanager.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/fightrolevo.h"
#include "battle/flow/ingamemanager.h"
#include "data/records/copy.h"

/// What the server is told at the end of each kind of battle.
namespace M::Battle {

namespace {

std::map<FightStartTypeEnum, FightEndRequest::Fill>& Known()
{
    static std::map<FightStartTypeEnum, FightEndRequest::Fill> known;
    return known;
}

const FightEndRequest stage(FightStartTypeEnum::Common, [](FightEnd& end) {
    const FightStartCommon& start = *end.mode->fightStartCommon();
    end.request = start.isAct ? "CopyActivity.endFight" : "Copy.endFight";
    end.parameters = { { "realLost", !end.isWin && !end.isOut ? 1 : 0 }, { "cid", start.id }, { "FT", start.ft },
        { "star", FightMission::GetResult() }, { "awards", "" }, { "win", end.isWin ? 1 : 0 } };
    if (const auto record = start.data.Record<User_copy>())
        end.parameters["pass"] = record->isPass;
});

const FightEndRequest sideStory(FightStartTypeEnum::Gaiden, [](FightEnd& end) {
    const FightStartGaiden& start = *end.mode->fightStartGaiden();
    end.request = "CopyActivityCombat.end";
    end.parameters
        = { { "cid", start.id }, { "FT", start.ft }, { "type", 0 }, { "star", FightMission::GetResult() }, { "win", end.isWin ? 1 : 0 } };
});

const FightEndRequest campaign(FightStartTypeEnum::Campaign, [](FightEnd& end) {
    const FightStartCampaign& start = *end.mode->fightStartCampaign();
    end.request = "CopyActivityCombat.end";
    end.parameters = { { "cid", start.id }, { "FT", start.ft }, { "type", 2 }, { "star", FightMission::GetResult() }, { "awards", 0 },
        { "win", end.isWin ? 1 : 0 } };
});

const FightEndRequest tower(FightStartTypeEnum::Tower, [](FightEnd& end) {
    end.request = "Tower.EndFight";
    end.parameters = { { "isWin", end.isWin }, { "fightpro", SpawnManager::IsValid() ? SpawnManager::I()->GetJsonStrLastSpawn() : "" } };
    for (size_t i = 0; i < end.heroLives.size(); ++i) {
        const Ptr<FightRoleVo> hero = InGameManager::I()->players[i]->fightRoleVo();
        end.parameters[fmt::format("pid{}", i + 1)] = hero ? hero->eid : 0;
        end.parameters[fmt::format("blood{}", i + 1)] = end.heroLives[i];
    }
});

}

FightEndRequest::FightEndRequest(FightStartTypeEnum mode, Fill fill)
{
    if (!Known().emplace(mode, std::move(fill)).second)
        throw std::logic_error(fmt::format("the end of battles of mode {} is registered twice", int32_t(mode)));
}

const FightEndRequest::Fill* FightEndRequest::Of(FightStartTypeEnum mode)
{
    const auto found = Known().find(mode);
    return found == Known().end() ? nullptr : &found->second;
}

}
