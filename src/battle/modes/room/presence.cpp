#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/netingameui.h"
#include "battle/net/comeback.h"
#include "battle/net/networkmanager.h"
#include "battle/net/utility.h"
#include "core/above/room.h"
#include "core/constutility.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "presentation/effects/effectmanager.h"
#include "ui/common/notices/tipport.h"

REMOTE(M::Battle::NetInGameManager, RumqRPC_TellMissed, Anyone)
REMOTE(M::Battle::NetInGameManager, RumqRPC_TakeClock, Master, int32_t)

/// The part of NetInGameManager that handles players who leave, reconnect or join late.
namespace M::Battle {

namespace {

/// What the layer below asks of a room's battle.
class PresentRoom : public above::Room {
public:
    bool IsFighting() override { return NetInGameManager::IsValid(); }
    bool IsTogether() override { return NetInGameManager::Kind().IsTogether(); }
    bool IsDuel() override
    {
        return IsFighting() && NetInGameManager::I()->netPlayerInfo.size() == 2 && !NetInGameManager::Kind().hasReturns;
    }
    int32_t OwnNumber() override { return NetInGameManager::MyNumber(); }
    const std::string* NameOf(int32_t player) override
    {
        const auto info = IsFighting() ? NetInGameManager::I()->GetNetPlayerInfo(player) : nullptr;
        return info ? &info->playerName : nullptr; // the battle keeps the record
    }
    int32_t CampOf(int32_t player) override { return IsFighting() ? NetInGameManager::I()->netRoomPlayers.GetPlayerCamp(player) : 0; }
    Signal<Ptr<room::Player>>* Missed() override { return IsFighting() ? &NetInGameManager::I()->missed : nullptr; }
};

const bool registered = above::room.Provide<PresentRoom>();

}

int32_t NetInGameManager::MyNumber()
{
    const int32_t number = TheWorld().Get<Rooms>().Me()->number;
    const Ref<NetInGameManager> battle = number < 0 ? I() : nullptr;
    return battle ? battle->ownNumber_ : number;
}

// Players who leave

namespace {

/// Shows a notice that another player has left or come back. At most ten notices per player are shown, as somebody could otherwise cover
/// the fight with them.
void ShowNotice(const Ptr<room::Player>& player, const char* text, int32_t& times)
{
    constexpr int32_t most = 10;
    if (M_Utility::IsNoOwnServer() && player->user != room::BattleServerUser && !player->isMe && ++times <= most)
        TipPort::ViewSys(
            Language::DebugGet(text, { Escaped(M_Utility::GetNetPlayerProperties<std::string>(player, ConstUtility::NETPLAYERNAME)) }));
}

}

/// Removes the heroes of a player who has left for good. If only the connection was lost, the heroes stay.
void NetInGameManager::OnPlayerLeft(const Ptr<room::Player>& player)
{
    spdlog::info("{}玩家断线啦！！！", player->number);
    if (isGameEnd)
        return;
    ShowNotice(player, player->isAway ? "battle/away" : "battle/left", notes_[player->number].notices);
    if (player->isAway)
        return;
    for (const Ref<Player>& hero : HeroesOf(player->number)) {
        if (hero)
            hero->IsDied(true);
        if (hero)
            hero->object->Active(false);
    }
    const int32_t camp = netRoomPlayers.GetPlayerCamp(player->number);
    if (netBattleType == NetBattleType::PVP1 && isReadyStart && M_Utility::IsServer() && !IsDeserted(camp))
        EndIfFallen(camp); // the heroes of the remaining players may already be dead
}

/// Returns whether a player is in the room. A player whose connection is lost still counts for `comebackLimit` seconds. Against a boss,
/// where nobody waits for a victory, such a player counts as long as the place is kept, because the host's broken line may have cut off the
/// whole team.
bool NetInGameManager::IsHere(int32_t actorNumber)
{
    const Ptr<room::Player> player = world.Get<Rooms>().Find(actorNumber);
    double& since = notes_[actorNumber].awaySince;
    if (!player || !player->isAway || Kind().IsTogether()) {
        since = -1;
        return bool(player);
    }
    if (since < 0)
        since = world.clock.RealNow();
    return world.clock.RealNow() - since < M::Network::comebackLimit;
}

/// Returns whether all players of a camp have left. Robots count only if the camp never had a human player.
bool NetInGameManager::IsDeserted(int32_t camp)
{
    bool hadPlayers = false, hasPlayers = false, hasAnybody = false;
    for (const auto& owner : netRoomPlayers.players) {
        if (owner->camp != camp)
            continue;
        const Players heroes = HeroesOf(owner->actorNumber);
        const bool isPlayer = heroes.empty() || !heroes.front() || heroes.front()->isSteered, isHere = IsHere(owner->actorNumber);
        hadPlayers |= isPlayer;
        hasPlayers |= isPlayer && isHere;
        hasAnybody |= isHere;
    }
    return hadPlayers ? !hasPlayers : !hasAnybody;
}

/// Ends the battle if all players of a camp have left. That camp loses.
void NetInGameManager::WatchSides()
{
    if (isGameEnd || !isReadyStart || !M_Utility::IsOwnServer())
        return;
    const bool isFirstGone = IsDeserted(0);
    if (Kind().IsTogether()) {
        if (isFirstGone)
            FightEnd(/*isWin=*/false, /*camp=*/0, /*endError=*/-1); // the players lose against the boss
    } else if (const bool isSecondGone = IsDeserted(1); isFirstGone && isSecondGone) {
        FightEnd(/*isWin=*/false, /*camp=*/-1, /*endError=*/1); // nobody wins
    } else if (isFirstGone || isSecondGone) {
        FightEnd(/*isWin=*/true, isFirstGone ? 1 : 0, /*endError=*/1);
    }
}

Routine NetInGameManager::ReturnToRoom()
{
    if (!returning_.Running())
        returning_ = Start(Dial());
    co_await returning_;
}

/// Performs one attempt to return to the room, and stores its result.
Routine NetInGameManager::Dial()
{
    const auto result = New<M::Network::Comeback>();
    co_await M::Network::ComeBack(roomName, result);
    failedReturns = result->isBack ? 0 : failedReturns + 1;
    isRoomOver = result->isRoomOver;
}

Routine NetInGameManager::AwaitPlayers(std::string flag, float longest)
{
    const Rooms& rooms = world.Get<Rooms>();
    for (;;) {
        co_await M_Utility::WaitWhileRoomnetPlayer(flag, /*ready=*/true, /*notReady=*/false, longest);
        if (rooms.IsInRoom() || roomName.empty())
            co_return;
        co_await ReturnToRoom();
        if (!rooms.IsInRoom())
            co_return; // the return has failed; the battle's current state notices that, and asks the player what to do
    }
}

/// Closes the connection when the master has removed this player, because the battle has ended or the player has given up.
void NetInGameManager::OnRoomLeft()
{
    if (isGameEnd)
        world.Get<Rooms>().Disconnect(Leaving::ForGood);
}

void NetInGameManager::OnMasterSwitched(const Ptr<room::Player>& newMaster)
{
    spdlog::info("主机断线啦！新主机{}", newMaster ? newMaster->number : -1);
}

// Players who join late or reconnect

/// Delivers the room's messages to this machine while it loads, as they also tell how far the others have loaded. But once the fight
/// against a boss has begun, they create its enemies, so they wait for the stage.
void NetInGameManager::HearRoom() const
{
    if (hasStage_)
        return;
    if (M_Utility::GetNetPlayerProperties(world.Get<Rooms>().Master(), ConstUtility::NETPLAYERALLREADYLOAD, false))
        M::Common::NetworkManager::BeginLoading();
    else
        M::Common::NetworkManager::EndLoading();
}

void NetInGameManager::StageMade()
{
    hasStage_ = true;
    M::Common::NetworkManager::EndLoading();
}

void NetInGameManager::OnPlayerEntered(const Ptr<room::Player>& player)
{
    if (!isGameEnd)
        ShowNotice(player, "battle/back", notes_[player->number].notices);
}

/// Called after reconnecting. If the player has given up while the connection was lost, tells the master now, as the others would wait for
/// the hero otherwise.
void NetInGameManager::OnRoomJoined()
{
    if (isGameEnd)
        View()->Call(To::Master, "RumqRPC_ReceiveFightEndImmediate", MyNumber());
    else
        RequestBattleState();
}

void NetInGameManager::RequestBattleState()
{
    if (world.Get<Rooms>().IsInRoom() && !M_Utility::IsServer())
        View()->Call(To::Master, "RumqRPC_TellMissed");
}

void NetInGameManager::RumqRPC_TellMissed()
{
    if (const Ptr<room::Player>& from = world.Get<Rooms>().Caller(); from && M_Utility::IsServer())
        notes_[from->number].isLate = true;
}

/// Sends the state of the battle to players who have requested it, at most once per second to each.
void NetInGameManager::SendToLatecomers()
{
    constexpr double pause = 1;
    const double now = world.clock.RealNow();
    for (auto& [number, notes] : notes_) {
        if (!notes.isLate || now - notes.toldAt < pause)
            continue;
        notes.isLate = false;
        notes.toldAt = now;
        if (const Ptr<room::Player> player = world.Get<Rooms>().Find(number); player && !player->isAway)
            missed(player);
    }
}

/// Sends which heroes are on the field, and the heroes of each player for the panels. Without this, heroes of players who have left
/// meanwhile would still be visible.
void NetInGameManager::SendField(const Ptr<room::Player>& late)
{
    const Ref<RoomView> hud = M_Utility::FindRoomnetView(NetInGameUIManager::ViewId);
    for (const auto& owner : netRoomPlayers.players) {
        std::vector<int32_t> ids;
        for (const Ref<Player>& hero : HeroesOf(owner->actorNumber)) {
            ids.push_back(hero->View()->Id());
            View()->Call(late, "RumqRPC_SetPlayerScenodeActive", ids.back(), hero->object->Active());
        }
        if (const Ptr<room::Player> player = world.Get<Rooms>().Find(owner->actorNumber); player && hud && !ids.empty())
            hud->Call(late, "RumqRPC_SetPlayerUIInfo", player, ids);
    }
}

/// Sends the time at which the battle began, from which the player's machine calculates its clock.
void NetInGameManager::SendClock(const Ptr<room::Player>& late)
{
    if (!isRoundEnd_)
        View()->Call(late, "RumqRPC_TakeClock", world.Get<Rooms>().Stamp() - int32_t(GameRunTime * 1000));
}

void NetInGameManager::RumqRPC_TakeClock(int32_t begun)
{
    if (!isGameEnd && !isTimeEnd && !isRoundEnd_)
        GameRunTime = std::max(0.f, float(world.Get<Rooms>().Stamp() - begun) / 1000);
}

/// Sends the statistics of all players.
void NetInGameManager::SendCounters(const room::To& whom)
{
    using Type = NetPlayerInfo::ValueType;
    const auto tell = [&](const Info& info, Type type, const room::Value& value) {
        View()->Call(whom, "RumqRPC_SetNetPlayerInfo", info->actorNumber, int32_t(type), value);
    };
    for (const Info& info : std::vector(netPlayerInfo)) {
        tell(info, Type::DiedTimes, info->diedTimes);
        tell(info, Type::HelpTimes, info->helpTimes);
        tell(info, Type::Hurt, info->hurt);
        tell(info, Type::KillTimes, info->killTimes);
        tell(info, Type::MaxComboTimes, info->maxComboTimes);
        tell(info, Type::SkillScore, info->skillScore);
        tell(info, Type::TakeTimes, info->takeTimes);
    }
    if (Kind().IsTogether())
        View()->Call(whom, "RumqRPC_SetKillInfoUI", curKillCount);
}

/// Sends the effects that exist at the moment.
void NetInGameManager::SendEffects(const Ptr<room::Player>& late)
{
    if (Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->ShowTo(late);
}

}
