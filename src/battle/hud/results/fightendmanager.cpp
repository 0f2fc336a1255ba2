#include "battle/hud/results/fightendmanager.h"

#include "assets/loading/loadmanager.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/results/fightend.h"
#include "battle/hud/results/fightresult.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "platform/guard.h"

DESCRIBE(M::Battle::FightEndManager)

namespace M::Battle {

void FightEndManager::FightEndOut()
{
    if (hasEnded_)
        return;
    GameInfo::isWin(false);
    FightMission::OnFightEnd(/*win=*/false);
    End(/*win=*/false, /*isOut=*/true);
}

/// Records the battle's result once, shows it, and sends it to the server.
void FightEndManager::End(bool win, bool isOut)
{
    if (!GameInfo::fightSType || std::exchange(hasEnded_, true))
        return;
    LoadManager::UnloadAllEmptyGroupAssetBundle(/*unloadAllLoadedObjects=*/true, /*resourcesUnload=*/true);
    const bool isTold = Guard(nullptr, "the battle's result", [&] {
        const Ptr<M::Battle::FightEnd> end = Record(win, isOut);
        ViewResult(*end);
        Send(end);
    });
    if (!isTold) // an exception was thrown
        SocketServer::ReportErr(lastFailure.cause);
}

/// Collects the result for the panel, and for the request to the server.
Ptr<FightEnd> FightEndManager::Record(bool win, bool isOut)
{
    const auto end = New<M::Battle::FightEnd>();
    end->isWin = win;
    end->isOut = isOut;
    end->stands = !InGameManager::IsValid() || InGameManager::I()->HasHeldOut();
    end->star = FightMission::GetResultNum();
    end->starStr = FightMission::GetResultNumStr();
    end->mode = GameInfo::fightSType;
    end->roles = GameInfo::listRole;
    for (const Ref<Player>& hero : InGameManager::IsValid() ? InGameManager::I()->players : InGameManager::Players()) {
        const Ptr<FightRoleVo> data = hero ? hero->fightRoleVo() : nullptr;
        end->heroIcons.push_back(data ? data->urlPic : "");
        end->heroLives.push_back(hero ? InGameManager::I()->FighterFor(hero)->GetHpPercent() : 0);
    }
    if (const auto* fill = FightEndRequest::Of(end->mode->type()))
        (*fill)(*end);
    if (GameInfo::gameBattleInfo && InGameManager::IsValid())
        end->parameters["gameRunInfo"] = "#" + GameInfo::gameBattleInfo->ToJson(InGameManager::I()->GameRunTime);
    return end;
}

/// Shows the result immediately, with only victory or defeat. So the player always has buttons to leave, even if the request to the server
/// fails.
void FightEndManager::ViewResult(M::Battle::FightEnd& end)
{
    const FightEndKind& kind = FightEndKind::Of(end.mode->fightStartType->winResultVo);
    InGameUIManager::I()->SetFightResultUI(true);
    const Ref<FightResultCommon> frame = FightResultCommon::Make(InGameUIManager::I()->FightResultUI);
    frame->uiWin = kind.uiWin;
    frame->uiLose = kind.uiLose;
    frame->uiBtn = "FRBtnConnent";
    end.frame = frame;
    const auto first = New<FightEndVo>();
    first->win = end.isWin;
    first->stands = end.stands;
    first->starStr = end.starStr;
    frame->Init(first);
}

/// Sends the battle's result, and completes the panel with the answer.
void FightEndManager::Send(const Ptr<M::Battle::FightEnd>& end)
{
    const auto closed = [end](const json::object&) {
        if (end->request.empty())
            return OnAnswer(*end, {}); // this mode needs no answer from the server
        const bool hadHints = DataPort::user->data->lostTips != 0;
        const auto answered = [end, hadHints](const json::object& reply) {
            GameInfo::isFirstLost = GameInfo::isFirstLost || (!hadHints && DataPort::user->data->lostTips != 0);
            OnAnswer(*end, reply);
        };
        SocketController::api(end->request, end->parameters, answered);
    };
    // W.CL is an empty request that comes before the result. Both show the loading curtain, and such requests are repeated until they are
    // answered. So the result can't get lost.
    SocketController::api("W.CL", {}, closed);
}

/// Completes the result panel with the rewards in the server's answer.
void FightEndManager::OnAnswer(const M::Battle::FightEnd& end, const json::object& reply)
{
    if (!end.frame)
        return; // the player has left the result panel; the reply has updated the player's records nevertheless
    const Ptr<FightEndVo> record = FightEndKind::Of(end.mode->fightStartType->winResultVo).record(end, reply);
    record->win = end.isWin;
    record->stands = end.stands;
    record->listRoleVo = end.roles;
    record->allAwards = FightAwards(reply).Without({});
    if (!end.isWin && !record->allAwards.empty())
        record->award = record->allAwards; // the panel of a defeat has only one list of rewards
    end.frame->Reset(record);
}

}
