#include "battle/fighter/moves/moveinfo.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/netingameui.h"
#include "battle/modes/room/results.h"
#include "battle/net/utility.h"
#include "core/application.h"
#include "core/constutility.h"
#include "data/dungeons/challengerows.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"
#include "platform/room/rooms.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "ui/common/notices/tipport.h"

REMOTE(M::Battle::NetInGameManager, RumqRPC_ReceiveFightEndImmediate, Anyone, int32_t)
REMOTE(M::Battle::NetInGameManager, RumqRPC_FightEndImmediate, Master, bool, bool, bool, int32_t)
REMOTE(M::Battle::NetInGameManager, RumqRPC_FightEndImmediate, Master)

/// The part of NetInGameManager that ends a battle for all players.
namespace M::Battle {

void NetInGameManager::FightEnd(bool isWin, int32_t camp, int32_t endError)
{
    Numbers winners, losers;
    for (const Info& info : netPlayerInfo)
        (camp >= 0 && (info->m_camp == camp) == isWin ? winners : losers).push_back(info->actorNumber);
    FightEnd(winners, losers, endError);
}

/// Sends the result from the battle server to the game server, for each player. So it counts even for players who have left, and clients
/// can't falsify it.
void NetInGameManager::ReportToGameServer(const Numbers& winners)
{
    const std::string kind = M_Utility::GetNetRoomProperties<std::string>(ConstUtility::NETROOMWAYTYPE);
    const Numbers best = BestOfCamps();
    const Ptr<FightStartTeamBoss> start = GameInfo::fightSType ? GameInfo::fightSType->fightStartTeamBoss() : nullptr;
    const int32_t boss = start ? start->base_Teamboss->id : 0;
    const auto& players = netRoomPlayers.players;
    for (const auto& player : players) {
        int32_t side = 0;
        int64_t power = 0, enemyPower = 0;
        for (const auto& each : players) {
            const bool isOwn = each->camp == player->camp;
            side += isOwn;
            (isOwn ? power : enemyPower) += PowerOfTeam(each->actorNumber);
        }
        const auto isAmong = [&player](const auto& numbers) { return std::ranges::find(numbers, player->actorNumber) != numbers.end(); };
        world.Get<Reports>().Send(
            { { "uid", player->uid }, { "kind", kind }, { "win", int(isAmong(winners)) }, { "best", int(isAmong(best)) },
                { "others", side - 1 }, { "power", power }, { "enemyPower", enemyPower }, { "boss", boss }, { "unique_code", roomName } });
    }
}

void NetInGameManager::FightEnd(const Numbers& winners, const Numbers& losers, int32_t endError)
{
    if (std::exchange(isDoFightEnd_, true))
        return;
    isGameEnd = true;
    win_ = winners;
    loss_ = losers;
    for (const Players* side : { &players, &otherPlayers }) {
        for (const Ref<Player>& hero : *side) {
            if (hero && hero->comboAttack() > 0)
                hero->comboAttack(0); // combos are recorded only when they end
        }
    }
    SendCounters(To::All);
    if (M_Utility::IsOwnServer())
        ReportToGameServer(winners);
    M_Utility::SetNetRoomProperties(
        { { ConstUtility::NETROOMGAMESTATE, -1 }, { ConstUtility::NETROOMWINNER, winners }, { ConstUtility::NETROOMLOSSER, losers } });
    if (!world.Get<Rooms>().IsOffline()) {
        this->endError = endError;
        Start(NetSendFightEnd());
    } else {
        const bool isWinner = std::ranges::find(winners, MyNumber()) != winners.end();
        Start(RumqRPC_FightEndImmediate(isWinner, /*sceneDestroy=*/false, /*doClean=*/false, endError));
    }
    if (!M_Utility::IsOwnServer())
        return;
    StopWaves();
    CleanOtherStageObject(player);
}

/// Sends the end of the battle repeatedly until all players have confirmed it. Doesn't wait for robots and players who have left, and gives
/// up after 20 seconds. Players who return later get the result from the game server.
Routine NetInGameManager::NetSendFightEnd()
{
    constexpr double longest = 20, headStart = 1;
    const double now = world.clock.RealNow(), due = now + longest;
    // When players receive the end, they request their rewards from the game server. So it should know the result by then.
    const Reports& reports = world.Get<Reports>();
    co_await Until([this, &reports, until = now + headStart] { return reports.AreConfirmed() || world.clock.RealNow() > until; });
    while (world.clock.RealNow() < due) {
        const Rooms& rooms = world.Get<Rooms>();
        for (Numbers* waiting : { &win_, &loss_ })
            std::erase_if(*waiting, [&rooms](int32_t number) { return !rooms.Find(number) || M_Utility::IsRobot(rooms.Find(number)); });
        if (win_.empty() && loss_.empty() && reports.AreConfirmed())
            break;
        for (const auto& [waiting, isWin] : { std::pair(win_, true), std::pair(loss_, false) }) {
            for (const int32_t number : waiting) {
                if (const Ptr<room::Player> player = rooms.Find(number); player && !player->isAway)
                    View()->Call(player, "RumqRPC_FightEndImmediate", isWin, /*sceneDestroy=*/false, /*doClean=*/false, endError);
            }
        }
        co_await Seconds(0.5);
    }
    if (M_Utility::IsOwnServer()) {
        spdlog::info("发送游戏结果，所有玩家接收！服务端关闭");
        Application::Quit();
    }
}

void NetInGameManager::RumqRPC_ReceiveFightEndImmediate(int32_t id)
{
    const Ptr<room::Player>& from = world.Get<Rooms>().Caller();
    if (!from || from->number != id || !M_Utility::IsServer())
        return;
    if (!isDoFightEnd_ && !from->isMe) { // the battle isn't over for the master, so this player gives up
        SendCounters(from);
        return world.Get<Rooms>().Remove(*from);
    }
    std::erase(win_, id);
    std::erase(loss_, id);
}

// On the machines of the players

// The call is ignored while this machine is still loading the battle, as the master repeats it.
Routine NetInGameManager::RumqRPC_FightEndImmediate(bool isWin, bool, bool doClean, int32_t error)
{
    if (!isReadyStart)
        co_return;
    endError = error;
    co_await FightEndImmediate(isWin, doClean);
}

/// Detaches the player's hero from the room, so that it can finish its last move on this machine.
Routine NetInGameManager::FreePlayer()
{
    isGameEnd = true;
    if (player)
        player->RumqRPC_SetNetControl(false);
    co_await Until([this] {
        return !player || player->IsDied() || !player->object->Active() || MoveInfo::IsInCancelableFrame(player->currentMove().get());
    });
}

/// Ends the battle on this machine, and shows the player the result. The field is cleared, the hero poses, and the result opens, each in a
/// frame of its own.
Routine NetInGameManager::FightEndImmediate(bool isWin, bool doClean)
{
    if (world.Get<Rooms>().IsInRoom())
        View()->Call(To::Master, "RumqRPC_ReceiveFightEndImmediate", MyNumber());
    if (states.CurrentStateNo() == State::GAME_OVER || M_Utility::IsOwnServer())
        co_return;
    if (GameInfo::gameBattleInfo)
        GameInfo::gameBattleInfo->AddRoleInfo(GameRunTime, GameBattleInfo::Fighters(players.begin(), players.end()));
    isGameEnd = true;
    states.Change(State::GAME_OVER);
    GameInfo::isWin(isWin);
    if (endError == 1) { // all players of a side have left
        const auto isRead = New<bool>(false);
        TipPort::ViewDialog({ .content = isWin ? Language::DebugGet("battle/otherleft") : Language::DebugGet(22012), // "The connection…"
            .isAnswer = true,
            .isHidCancel = true,
            .enterBtnName = Language::DebugGet(1), // "OK"
            .onEnter = [isRead] { *isRead = true; },
            .isClickBackClose = false });
        co_await Until([isRead] { return *isRead; });
    }
    if (!doClean) {
        StopWaves();
        CleanOtherStageObject(player);
    }
    co_await NextFrame();
    co_await FreePlayer();
    ShowOutcome(isWin);
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->FadeOut();
    if (NetInGameUIManager::IsValid())
        NetInGameUIManager::I()->FadeOut();
    co_await NextFrame();
    if (isWin && InGameUIManager::IsValid()) {
        InGameUIManager::I()->FadeTopBgIn();
        co_await Seconds(0.7); // the dark background behind the result fades in
    }
    EndScenes();
    co_await NextFrame();
    if (!ShowResult(isWin))
        GameInfo::NetCloseBattleScene();
}

Routine NetInGameManager::LeaveBattle()
{
    if (states.CurrentStateNo() == State::GAME_OVER)
        co_return;
    states.Change(State::GAME_OVER);
    StopWaves();
    co_await NextFrame();
    co_await FreePlayer();
    EndScenes();
    co_await NextFrame();
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->ActiveMainUI(false);
    CleanOtherStageObject(player);
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->orbitRig()->fixedUserType = true;
    co_await Seconds(1); // the player sees the hero alone on the field for a moment
    if (M_Utility::IsOwnServer())
        Application::Quit();
    else
        GameInfo::NetCloseBattleScene();
}

}
