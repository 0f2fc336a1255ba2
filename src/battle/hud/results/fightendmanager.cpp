#include "battle/hud/results/fightendmanager.h"

#include "assets/loading/loadmanager.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/results/fightresult.h"
#include "data/ports/copy.h"
#include "data/ports/dataport.h"
#include "data/records/copy.h"
#include "net/socketcontroller.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

DESCRIBE(M::Battle::FightEndManager)

namespace M::Battle {

namespace {

using Mode = FightStartTypeEnum;

int32_t IsWon(bool win) { return win ? 1 : 0; }

std::string AwardsNum() { return ""; }

json::object OfStage(const FightStartCommon& stage, bool win, bool isOut)
{
    json::object wish { { "realLost", IsWon(!win && !isOut) }, { "cid", stage.id }, { "FT", stage.ft }, { "star", FightMission::GetResult() },
        { "awards", AwardsNum() }, { "win", IsWon(win) } };
    if (const auto record = stage.data.Record<User_copy>())
        wish["pass"] = record->isPass;
    return wish;
}

/// Side stories, famous heroes and campaigns share a request, and tell it what they are.
json::object OfCombat(int32_t cid, int32_t ft, int32_t type, bool win)
{
    return { { "cid", cid }, { "FT", ft }, { "type", type }, { "star", FightMission::GetResult() }, { "win", IsWon(win) } };
}

json::object OfTower(bool win)
{
    json::object wish { { "isWin", win }, { "fightpro", SpawnManager::IsValid() ? SpawnManager::I()->GetJsonStrLastSpawn() : "" } };
    int32_t n = 0;
    for (const Ref<Player>& hero : InGameManager::IsValid() ? InGameManager::I()->players : InGameManager::Players()) {
        ++n;
        const Ptr<FightRoleVo> data = hero ? hero->fightRoleVo() : nullptr;
        wish[fmt::format("pid{}", n)] = data ? data->eid : 0;
        wish[fmt::format("blood{}", n)] = hero ? hero->GetHpPercent() : 0;
    }
    return wish;
}

void Ask(FightEnd& end, bool isOut)
{
    const Ptr<FightStartType> mode = GameInfo::fightSType;
    const bool win = end.isWin;
    if (const auto stage = mode->fightStartCommon()) {
        end.request = stage->isAct ? "CopyActivity.endFight" : "Copy.endFight";
        end.parameters = OfStage(*stage, win, isOut);
    } else if (const auto story = mode->fightStartGaiden()) {
        end.request = "CopyActivityCombat.end";
        end.parameters = OfCombat(story->id, story->ft, 0, win);
    } else if (const auto campaign = mode->fightStartCampaign()) {
        end.request = "CopyActivityCombat.end";
        end.parameters = OfCombat(campaign->id, campaign->ft, 2, win);
    } else if (mode->isTower()) {
        end.request = "Tower.EndFight";
        end.parameters = OfTower(win);
    }
    if (!end.request.empty() && GameInfo::gameBattleInfo && InGameManager::IsValid())
        end.parameters["gameRunInfo"] = "#" + GameInfo::gameBattleInfo->ToJson(InGameManager::I()->GameRunTime);
}

/// What all records of won battles hold.
template <class T>
Ptr<T> WonRecord(const FightAwards& awards, int32_t gold)
{
    const auto made = New<T>();
    made->star = FightMission::GetResultNum();
    made->starStr = FightMission::GetResultNumStr();
    made->expPet = awards.expPet;
    made->expRole = awards.expRole;
    made->gold = awards.isEmpty ? 0 : gold;
    made->goldextra = std::max(0, awards.gold - gold);
    made->awards = awards.others;
    return made;
}

}

FightAwards::FightAwards(const json::object& reply)
{
    const json::value* sent = reply.if_contains("addWards");
    if (!sent)
        sent = reply.if_contains("addAwards");
    if (!sent || !sent->is_string())
        return;
    all = json::value_to<std::string>(*sent);
    std::vector<std::string> rest;
    for (const std::string& entry : ::values::Split(all)) {
        isEmpty = false;
        const size_t colon = entry.find(':');
        const int32_t number = colon == entry.npos ? 0 : int32_t(::values::ParseInt(entry.substr(colon + 1)));
        if (entry.find("pexp") != entry.npos)
            expPet = number;
        else if (entry.find("exp") != entry.npos)
            expRole = number;
        else if (entry.find("gold") != entry.npos)
            gold = number;
        else
            rest.push_back(entry);
    }
    others = fmt::format("{}", fmt::join(rest, ","));
}

void FightEndManager::FightEnd(bool win)
{
    if (!std::exchange(hasEnded_, true))
        AppearResult(win);
}

void FightEndManager::FightEndOut()
{
    if (hasEnded_)
        return;
    outOption_ = true;
    GameInfo::isWin(false);
    FightMission::OnFightEnd(false);
    FightEnd(false);
}

Ref<FightResultCommon> FightEndManager::ViewResult(const Ptr<const FightEndVo>& first)
{
    const Ref<FightResultCommon> frame = FightResultCommon::Make(InGameUIManager::I()->FightResultUI);
    frame->uiWin = "FEVictoryCommon";
    frame->uiLose = "FEFailureCommon";
    frame->uiBtn = "FRBtnConnent";
    frame->Init(first);
    return frame;
}

void FightEndManager::AppearResult(bool win)
{
    LoadManager::UnloadAllEmptyGroupAssetBundle(true, true);
    const auto end = New<M::Battle::FightEnd>();
    end->isWin = win;
    Ask(*end, outOption_);
    const auto first = New<FightEndCommonVo>();
    first->win = win;
    end->frame = ViewResult(first);

    SocketController::api("W.CL", {}, [end](const json::object&) {
        if (end->request.empty())
            return;
        SocketController::api(end->request, end->parameters, [end](const json::object& reply) {
            if (!end->frame)
                return; // the player has left; the reply has changed the records all the same
            Ptr<FightEndVo> last = New<FightEndVo>();
            if (end->isWin) {
                const auto common = WonRecord<FightEndCommonVo>(FightAwards(reply), GameInfo::Started().gold);
                if (const auto stage = GameInfo::fightSType ? GameInfo::fightSType->fightStartCommon() : nullptr)
                    common->ucp = DataPort::copy->GetSection(stage->id);
                last = common;
            }
            last->win = end->isWin;
            last->listRoleVo = GameInfo::listRole;
            end->frame->Reset(last);
        });
    });
}

}
