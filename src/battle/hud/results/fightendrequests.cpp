#include "battle/hud/results/fightend.h"

#include "battle/actors/waves/spawnmanager.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "data/base/dataport.h"
#include "data/dungeons/records.h"
#include "data/fights/fightrolevo.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "platform/values/lists.h"

/// The requests at the end of those battles that GameInfo starts by itself. The other modes register theirs in files of their own.
namespace M::Battle {

namespace {

/// Returns the requests that the modes have registered.
std::map<FightStartTypeEnum, FightEndRequest::Fill>& Known()
{
    static std::map<FightStartTypeEnum, FightEndRequest::Fill> known;
    return known;
}

/// A stage of the main dungeon, or one of a temporary event (`isAct`).
const FightEndRequest stage(FightStartTypeEnum::Common, [](FightEnd& end) {
    const FightStartCommon& start = *end.mode->fightStartCommon();
    end.request = start.isAct ? "CopyActivity.endFight" : "Copy.endFight";
    end.parameters = { { "realLost", !end.isWin && !end.isOut ? 1 : 0 }, { "cid", start.id }, { "FT", start.ft },
        { "star", FightMission::GetResult() }, { "awards", values::Join(GameInfo::awardsNum) }, { "win", end.isWin ? 1 : 0 } };
    if (const auto record = start.data.Record<User_copy>())
        end.parameters["pass"] = record->isPass;
});

/// Side stories, the campaign and battles with famous heroes use the same request. Its `type` tells them apart: 0, 2 and 1.
const FightEndRequest sideStory(FightStartTypeEnum::Gaiden, [](FightEnd& end) {
    const FightStartGaiden& start = *end.mode->fightStartGaiden();
    end.request = "CopyActivityCombat.end";
    end.parameters
        = { { "cid", start.id }, { "FT", start.ft }, { "type", 0 }, { "star", FightMission::GetResult() }, { "win", end.isWin ? 1 : 0 } };
    // The stage's own hero gets no experience. The heroes of the player's usual line-up get it instead.
    end.roles.clear();
    for (const Ptr<User_pet>& hero : DataPort::pet->GetUserPetsInPosition(FormationType::NORMAL))
        end.roles.push_back(GameInfo::GetRoleFightData(hero, "Role", /*firstMainRole=*/false));
});

/// Returns the gold that the player has found. If every enemy has given its gold, that is all gold of the stage.
int32_t FoundGold(const FightStartCampaign& start)
{
    if (start.chapter != 1) // only enemies of the first chapter drop gold
        return 0;
    const bool hasAll = start.enemiesTotal > 0 && GameInfo::GetTotalAwardNum() >= start.enemiesTotal;
    return hasAll ? start.goldTotal : GameInfo::GetTotalAward();
}

const FightEndRequest campaign(FightStartTypeEnum::Campaign, [](FightEnd& end) {
    const FightStartCampaign& start = *end.mode->fightStartCampaign();
    end.request = "CopyActivityCombat.end";
    end.parameters = { { "cid", start.id }, { "FT", start.ft }, { "type", 2 }, { "star", FightMission::GetResult() },
        { "awards", FoundGold(start) }, { "win", end.isWin ? 1 : 0 } };
});

/// There is one wave for each bounty. A bounty is won if its wave is over.
const FightEndRequest bounty(FightStartTypeEnum::Reward, [](FightEnd& end) {
    const FightStartReward& start = *end.mode->fightStartReward();
    std::vector<std::string> won;
    const auto& waves = InGameManager::I()->GetWavesAtEnd().status;
    for (size_t i = 0; i < ::values::Split(start.indexStr).size(); ++i) {
        const auto wave = waves.find(int32_t(i) + 1);
        won.emplace_back(wave == waves.end() || wave->second == 2 ? "1" : "0"); // 2: the wave has ended
    }
    end.iconUrl = start.iconUrl;
    end.request = "RewardOrder.endFight";
    end.parameters = { { "FT", start.ft }, { "isWin", ::values::Join(won) }, { "formation", start.indexStr } };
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
