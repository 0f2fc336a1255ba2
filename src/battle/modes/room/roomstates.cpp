#include "battle/modes/room/roomstates.h"

#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/modes/room/netingameui.h"
#include "battle/net/utility.h"
#include "core/application.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"
#include "platform/room/rooms.h"
#include "platform/values/convert.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(M::Battle::State_InGame_Countdown)
DESCRIBE(M::Battle::State_InGame_PVE)
DESCRIBE(M::Battle::State_InGame_PVP)
DESCRIBE(M::Battle::State_InGame_Net_WaitingResurrection)
DESCRIBE(M::Battle::State_InGame_NetGameOver)
REMOTE(M::Battle::State_InGame_Net_WaitingResurrection, RumqRPC_ShowResurrectionTime, Master, int32_t, int32_t, int32_t)

namespace M::Battle {

namespace {

// Ids of texts
constexpr int32_t lostMatch = 22060; // shown if the battle server was lost
constexpr int32_t connectionLost = 22005, asksToRejoin = 22008, fightIsOver = 22004;

}

void RoomState::EnterNext()
{
    Ostrel::StartFight();
    auto& states = Owner()->states;
    states.Change(nextState ? states.GetState(nextState) : InGameManager::State::INBATTLE);
}

// The countdown

void State_InGame_Countdown::OnEnter()
{
    RoomState::OnEnter();
    counting_ = Start(StartCountdown());
}

void State_InGame_Countdown::OnExit()
{
    RoomState::OnExit();
    counting_.Stop();
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->ActiveMainUI(true);
}

/// Waits for all players, counts down and starts the fight.
Routine State_InGame_Countdown::StartCountdown()
{
    Ostrel::config->lockInputs = Ostrel::config->lockMovements = true;
    co_await Owner()->AwaitPlayers(ConstUtility::NETPLAYERISINCOUNTDOWN, /*longest=*/30);
    constexpr float underWay = 1; // seconds; somebody who joins later skips the countdown
    for (; countdown >= 1 && Owner()->GameRunTime < underWay; --countdown) {
        spdlog::info("倒计时：{}", countdown);
        if (NetInGameUIManager::IsValid())
            NetInGameUIManager::I()->UpdateBeginCD(countdown);
        co_await Seconds(1);
    }
    EnterNext();
}

// The fight

void State_InGame_Net::Ask(int32_t text, std::function<void()> onEnter)
{
    if (std::exchange(asked_, text) == text)
        return;
    TipPort::ViewDialog({ .content = Language::DebugGet(text),
        .isAnswer = true,
        .isHidCancel = true,
        .enterBtnName = Language::DebugGet(1), // "OK"
        .onEnter = std::move(onEnter),
        .isClickBackClose = false });
}

void State_InGame_Net::Leave()
{
    if (const Ref<NetInGameManager> battle = Owner())
        battle->object->Start(battle->LeaveBattle());
}

void State_InGame_Net::OnEnter()
{
    RoomState::OnEnter();
    Owner()->RequestBattleState();
}

/// Tests in each frame whether the connection, the room and its master are still there.
void State_InGame_Net::OnUpdate()
{
    RoomState::OnUpdate();
    const Rooms& rooms = world.Get<Rooms>();
    if (!rooms.IsConnected())
        return OnDisconnected();
    if (reconnecting_.Running())
        return;
    if (!rooms.IsInRoom())
        return AskToLeave(connectionLost);
    if (CheckEnd())
        return;
    if (rooms.Current()->master != Owner()->masterClient)
        OnMasterLost();
}

/// Checks the room's properties for the end of the battle, in case the master's call has been lost. Players who aren't in the list of
/// winners have lost.
bool State_InGame_Net::CheckEnd()
{
    if (M_Utility::GetNetRoomProperties(ConstUtility::NETROOMGAMESTATE, 0) != -1) // -1: the battle is over
        return false;
    Owner()->isGameEnd = true; // prevents players from giving up now
    if (endGameTime_ < 0)
        endGameTime_ = world.clock.Now();
    if (world.clock.Now() - endGameTime_ <= 2 || M_Utility::IsOwnServer()) // for two seconds, the master's call may still arrive
        return true;
    const auto winners = M_Utility::GetNetRoomProperties<std::vector<int32_t>>(ConstUtility::NETROOMWINNER);
    const bool isWin = std::ranges::find(winners, NetInGameManager::MyNumber()) != winners.end();
    Owner()->object->Start(Owner()->RumqRPC_FightEndImmediate(isWin, /*sceneDestroy=*/false, /*doClean=*/false, /*endError=*/-1));
    return true;
}

void State_InGame_Net::OnMasterLost() { AskToLeave(lostMatch); }

/// Shows a notice. When the player has confirmed it, the battle is closed on this machine.
void State_InGame_Net::AskToLeave(int32_t text)
{
    Ask(text, [self = Ref<State_InGame_Net>(*this)] {
        if (self)
            self->Leave();
    });
}

/// Reconnects at once after the first loss of the connection. Before further attempts it asks the player. Time is short, as a player who is
/// away for some seconds loses a duel.
void State_InGame_Net::OnDisconnected()
{
    constexpr int32_t tryTimes = 4;
    if (M_Utility::IsOwnServer())
        return Application::Quit();
    if (reconnecting_.Running())
        return;
    if (Owner()->isRoomOver)
        return AskHowItEnded();
    if (Owner()->failedReturns >= tryTimes || Owner()->roomName.empty())
        return AskToLeave(connectionLost);
    if (Owner()->failedReturns == 0)
        return ComeBack();
    Ask(asksToRejoin, [self = Ref<State_InGame_Net>(*this)] {
        if (self)
            self->ComeBack();
    });
}

/// Requests the result of a match from the game server, if the match has continued without this player.
void State_InGame_Net::AskHowItEnded()
{
    if (std::exchange(isAskingEnd_, true))
        return;
    enum End : int32_t { Unknown, Lost, Won, Gone };
    const Ref<State_InGame_Net> self = *this;
    SocketController::api(
        "PK.howEnded", { { "kind", NetInGameManager::Kind().text } },
        [self](const json::object& reply) {
            const int32_t end = values::ParsedInt(reply.at("end"));
            if (!self || !self->Owner())
                return;
            if (end == Lost || end == Won)
                self->Owner()->object->Start(
                    self->Owner()->RumqRPC_FightEndImmediate(end == Won, /*sceneDestroy=*/false, /*doClean=*/false, /*endError=*/-1));
            else
                self->AskToLeave(end == Gone ? lostMatch : fightIsOver);
        },
        [self](const json::object&, const std::string&) {
            if (self)
                self->AskToLeave(fightIsOver);
        });
}

/// Reconnects to the room. Afterwards, the same notice may be shown again.
void State_InGame_Net::ComeBack()
{
    asked_ = 0;
    reconnecting_ = Start(Owner()->ReturnToRoom());
}

/// If the battle server is lost, the only remaining player of a duel wins. If both players are there, the match has no result.
void State_InGame_PVP::OnMasterLost()
{
    const auto& members = world.Get<Rooms>().Members();
    const auto here = std::ranges::count_if(members, [](const Ptr<room::Player>& player) { return !player->isAway; });
    if (NetInGameManager::netBattleType == NetBattleType::PVP1 && here <= 1)
        Owner()->object->Start(
            Owner()->RumqRPC_FightEndImmediate(/*isWin=*/true, /*sceneDestroy=*/false, /*doClean=*/false, /*endError=*/-1));
    else
        State_InGame_Net::OnMasterLost();
}

// Revival of dead heroes

void State_InGame_Net_WaitingResurrection::Add(int32_t player, int32_t viewId)
{
    if (std::ranges::find(resurrectionInfoList_, player, &ResurrectionInfo::player) != resurrectionInfoList_.end())
        return;
    resurrectionInfoList_.push_back({ player, viewId, world.Get<Rooms>().Time() });
    const auto info = Owner()->GetNetPlayerInfo(player);
    if (const Ref<Player> hero = info ? info->GetPlayer(viewId) : nullptr)
        hero->IsDied(true);
}

/// Updates the waiting heroes, and removes those who live again or have left.
void State_InGame_Net_WaitingResurrection::OnUpdate()
{
    RoomState::OnUpdate();
    if (!M_Utility::IsServer())
        return; // the player has left an offline room, and the battle is about to be closed
    std::vector<ResurrectionInfo> waiting = std::exchange(resurrectionInfoList_, {});
    std::erase_if(waiting, [this](ResurrectionInfo& info) { return !Update(info); });
    std::ranges::copy(resurrectionInfoList_, std::back_inserter(waiting)); // heroes who have died during the updates
    resurrectionInfoList_ = std::move(waiting);
}

bool State_InGame_Net_WaitingResurrection::Update(ResurrectionInfo& info)
{
    const Rooms& rooms = world.Get<Rooms>();
    const Ref<NetInGameManager> battle = Owner();
    const Ref<RoomView> view = battle->View();
    const auto player = battle->GetNetPlayerInfo(info.player);
    const Ref<Player> hero = player ? player->GetPlayer(info.viewId) : nullptr;
    if (!hero || !hero->IsDied()) {
        view->Call(To::All, "RumqRPC_ShowResurrectionTime", info.player, 0, 0);
        return false;
    }
    const double passed = rooms.Time() - info.enterTime, left = waitTimes - passed;
    const bool isNewSecond = int32_t(left) != int32_t(info.countdown);
    const bool isPve = NetInGameManager::Kind().IsTogether();
    // If the player has left, the hero isn't revived. Nobody would control it, and it would give the other camp one point after another.
    if (const Ptr<room::Player> owner = rooms.Find(info.player); left <= 0 && !isPve && (!owner || owner->isAway))
        return bool(owner);
    // Offline, heroes may be revived early by chance. Their countdown ends then.
    const bool isLucky = left > 0 && rooms.IsOffline() && !isPve && isNewSecond && world.random.Below(10) < 3;
    if (left < 0 || isNewSecond)
        view->Call(To::All, "RumqRPC_ShowResurrectionTime", info.player, isLucky ? 0 : int32_t(std::max(left, 0.)), int32_t(passed));
    info.countdown = left;
    if (isLucky || (left <= 0 && (!isPve || rooms.IsOffline() || (hero && battle->SteersHero(*hero)))))
        view->Call(To(To::All).Buffered(), "RumqRPC_ResurrectionPlayer", info.player, info.viewId, /*hp=*/100.f);
    return left > 0;
}

void State_InGame_Net_WaitingResurrection::RumqRPC_ShowResurrectionTime(int32_t player, int32_t countdown, int32_t diedTime)
{
    const Ref<Player> hero = player == NetInGameManager::MyNumber() ? Owner()->player : nullptr;
    if (hero && hero->IsDied() && countdown > 0 && InGameCameraManager::IsValid())
        InGameCameraManager::I()->orbitRig()->fixedUserType = true; // the camera stays where the hero has died
    MessageBus::SendMessage(ConstUtility::MESSAGESHOWRESURRECTIONTIME, ResurrectionTimeMessage { player, diedTime, countdown });
}

void State_InGame_NetGameOver::OnEnter()
{
    RoomState::OnEnter();
    if (Ostrel::config)
        Ostrel::config->lockInputs = Ostrel::config->lockMovements = true;
}

}
