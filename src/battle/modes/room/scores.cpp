#include "battle/fighter/moves/messages.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/ingamecombomanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/netingameui.h"
#include "battle/net/netcharacter.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "platform/room/rooms.h"

REMOTE(M::Battle::NetInGameManager, RumqRPC_Combo, Master, int32_t, int32_t)
REMOTE(M::Battle::NetInGameManager, RumqRPC_ResetCombo, Master, int32_t, int32_t)
REMOTE(M::Battle::NetInGameManager, RumqRPC_SetKillInfoUI, Master, int32_t)
REMOTE(M::Battle::NetInGameManager, RumqRPC_SetTeamBossUI, Master, std::vector<std::string>)
REMOTE(M::Battle::NetInGameManager, RumqRPC_OnShowKillerInfo, Master, int32_t, int32_t)
REMOTE(M::Battle::NetInGameManager, RumqRPC_BossAppear, Master, int32_t)

using namespace com::Oxbrel::Messages;

/// The part of NetInGameManager that counts hits and damage, and determines the best players.
namespace M::Battle {

void NetInGameManager::InitBattle()
{
    InGameManager::InitBattle();
    world.clock.LongestFrame(0.25f); // seconds; longer than in other battles, as the other machines don't wait for a slow device
    MessageBus::AddListener(ConstUtility::MESSAGERESETCOMBO, *this, &NetInGameManager::OnResetCombo);
}

/// Whether hits and combos still change the scores. After the end all machines show what the master has told them. The battle server leaves
/// then, so a player's machine becomes the master, on which combos run out and last moves hit. `isGameEnd` is true too early for this:
/// `FightEnd` sets it before it ends the running combos, which still count.
bool NetInGameManager::IsCounting() const { return states.CurrentStateNo() != State::GAME_OVER; }

// Combos. The master counts them; only the hero's own player sees them.

/// Records the player's longest combo, and shows the player its present length.
void NetInGameManager::OnCombo(const Message& message)
{
    const auto* told = message.data.Value<ComboMessage>();
    if (!told || !told->character || !M_Utility::IsServer() || !IsCounting())
        return;
    const int32_t owner = told->character->netOwnerID();
    if (const Info info = GetNetPlayerInfo(owner))
        info->maxComboTimes = std::max(info->maxComboTimes, told->combo);
    if (const Ptr<room::Player> player = world.Get<Rooms>().Find(owner))
        View()->Call(player, "RumqRPC_Combo", told->character->View()->Id(), told->combo);
}

/// A finished combo of at least 5 hits earns skill points: its number of hits, doubled from 10 hits and tripled from 15 hits on.
void NetInGameManager::OnResetCombo(const Message& message)
{
    const auto* told = message.data.Value<ComboMessage>();
    if (!told || !told->character || !M_Utility::IsServer() || !IsCounting())
        return;
    const int32_t owner = told->character->netOwnerID(), hits = told->combo;
    if (const Info info = GetNetPlayerInfo(owner))
        info->skillScore += hits >= 15 ? 3 * hits : hits >= 10 ? 2 * hits : hits >= 5 ? hits : 0;
    if (const Ptr<room::Player> player = world.Get<Rooms>().Find(owner))
        View()->Call(player, "RumqRPC_ResetCombo", told->character->View()->Id(), hits);
}

void NetInGameManager::RumqRPC_Combo(int32_t viewId, int32_t combo)
{
    const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId);
    // On the master, the user interface has already received the message. After the loss of the battle server, a player's machine is the
    // master.
    if (view && player && view->object == player->object && !M_Utility::IsServer())
        MessageBus::SendMessage(ConstUtility::MESSAGECOMBO, ComboMessage { player, combo }, player);
}

void NetInGameManager::RumqRPC_ResetCombo(int32_t viewId, int32_t combo)
{
    const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId);
    if (view && player && view->object == player->object && combo >= 2 && !M_Utility::IsServer())
        MessageBus::SendMessage(ConstUtility::MESSAGERESETCOMBO, ComboMessage { player, combo }, player);
}

// Hits

/// Adds the damage to the attacker's statistics, and records who has hit whom. This determines who has helped with a kill.
void NetInGameManager::OnCharacterHit(const Message& message)
{
    const auto* blow = message.data.Value<CharacterOnHitEveneMessage>();
    if (!blow)
        return;
    InGameManager::OnCharacterHit(message); // updates the boss's life and the battle's report
    const Ref<BattleStageObject> attacker = blow->hit ? blow->hit->master() : nullptr, struck = blow->hurt ? blow->hurt->master() : nullptr;
    const int32_t by = attacker ? attacker->netOwnerID() : 0, whom = struck ? struck->netOwnerID() : 0;
    if (by >= 1 && whom >= 1)
        notes_[whom].hitBy[by] = world.clock.RealNow();
    if (const Info info = by >= 1 && blow->hurtValue > 0 && IsCounting() ? GetNetPlayerInfo(by) : nullptr)
        info->hurt += blow->hurtValue;
}

// Scores of the camps

int32_t NetInGameManager::GetSocre(int32_t playerId, bool ofOpponents) const
{
    const int32_t own = netRoomPlayers.GetPlayerCamp(playerId), camp = !ofOpponents ? own : own == 0 ? 1 : 0;
    return camp == 0 || camp == 1
        ? M_Utility::GetNetRoomProperties(camp == 0 ? ConstUtility::NetRoomCampScore1 : ConstUtility::NetRoomCampScore2, 0)
        : 0;
}

void NetInGameManager::SetSocre(int32_t playerId, int32_t score, bool ofOpponents) const
{
    const int32_t own = netRoomPlayers.GetPlayerCamp(playerId), camp = !ofOpponents ? own : own == 0 ? 1 : 0;
    if (camp == 0 || camp == 1)
        M_Utility::SetNetRoomProperties(
            { { camp == 0 ? ConstUtility::NetRoomCampScore1 : ConstUtility::NetRoomCampScore2, std::max(0, score) } });
}

float NetInGameManager::GetHurt(int32_t id) const
{
    const Info one = GetNetPlayerInfo(id);
    float all = 0;
    for (const Info& info : netPlayerInfo)
        all += one && info->m_camp == one->m_camp ? info->hurt : 0;
    return all > 0 ? one->hurt / all : 0;
}

/// Returns the records of the players in the own camp, or in the other one.
std::vector<NetInGameManager::Info> NetInGameManager::Side(bool ofOpponents) const
{
    const int32_t camp = GetNetPlayerInfoCamp(MyNumber());
    std::vector<Info> side;
    std::ranges::copy_if(
        netPlayerInfo, std::back_inserter(side), [camp, ofOpponents](const Info& info) { return (info->m_camp != camp) == ofOpponents; });
    return side;
}

namespace {

/// Returns the player who has dealt the most damage, or -1. Among equal ones, that with the longer combo, then that with the lower number.
/// So all machines get the same result.
int32_t BestOf(const std::vector<NetInGameManager::Info>& side)
{
    const auto best = std::ranges::max_element(
        side, {}, [](const auto& info) { return std::tuple(info->hurt, info->maxComboTimes, -info->actorNumber); });
    return best == side.end() || (*best)->hurt <= 0 ? -1 : (*best)->actorNumber;
}

/// Returns the player with the most kills, or -1. Among equal ones, that with more damage, then that with the lower number.
int32_t MostKillsOf(const std::vector<NetInGameManager::Info>& side)
{
    const auto most
        = std::ranges::max_element(side, {}, [](const auto& info) { return std::tuple(info->killTimes, info->hurt, -info->actorNumber); });
    return most == side.end() ? -1 : (*most)->actorNumber;
}

}

int32_t NetInGameManager::GetMVP(bool ofOpponents) const { return BestOf(Side(ofOpponents)); }

NetInGameManager::Numbers NetInGameManager::BestOfCamps() const
{
    std::vector<Info> camps[2];
    for (const Info& info : netPlayerInfo)
        camps[info->m_camp != 0].push_back(info);
    const auto best = teamBossRankType_ == 1 ? MostKillsOf : BestOf; // in battles against some bosses, the number of kills decides
    return { best(camps[0]), best(camps[1]) };
}

int32_t NetInGameManager::GetMaxKiller(bool ofOpponents) const { return MostKillsOf(Side(ofOpponents)); }

NetInGameManager::Numbers NetInGameManager::GetMaxHelp(bool ofOpponents) const
{
    const std::vector<Info> side = Side(ofOpponents);
    const auto most = std::ranges::max_element(side, {}, [](const Info& info) { return info->helpTimes; });
    Numbers best;
    for (const Info& info : side) {
        if (info->helpTimes == (*most)->helpTimes)
            best.push_back(info->actorNumber);
    }
    return best;
}

// Calls of the master about deaths and bosses

void NetInGameManager::RumqRPC_SetKillInfoUI(int32_t killCount)
{
    if (killCount >= 0 && NetInGameUIManager::IsValid())
        NetInGameUIManager::I()->ShowKillCount(killCount);
}

void NetInGameManager::RumqRPC_SetTeamBossUI(std::vector<std::string> ranking)
{
    if (NetInGameUIManager::IsValid())
        NetInGameUIManager::I()->UpdateRanking(ranking);
}

void NetInGameManager::RumqRPC_OnShowKillerInfo(int32_t killer, int32_t died)
{
    MessageBus::SendMessage(
        ConstUtility::MESSAGESHOWKILLERINFO, KillerInfoMessage { GetNetPlayerInfo(killer), GetNetPlayerInfo(died) }, *this);
}

/// Plays the entrance of a boss on each machine separately. Until it is over, the master doesn't control the boss on the other machines.
void NetInGameManager::OnSpawnItem(const Message& message)
{
    const auto* came = message.data.Value<SpawnItemMessage>();
    if (!came || !came->scenode || came->scenode->tag != ConstUtility::TagBoss || !M_Utility::IsServer())
        return;
    if (world.Get<Rooms>().IsOffline())
        return InGameManager::OnSpawnItem(message);
    const Ref<Character> boss = came->scenode->Find<Character>();
    if (!boss || !boss->View() || boss->View()->Id() <= 0)
        return;
    boss->View()->Call(To::All, "RumqRPC_SetNetControl", false);
    View()->Call(To::All, "RumqRPC_BossAppear", boss->View()->Id());
}

Routine NetInGameManager::RumqRPC_BossAppear(int32_t viewId)
{
    const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId);
    const Ref<Character> boss = view ? view->object->Find<Character>() : nullptr;
    if (!boss)
        co_return;
    boss->KillCurrentMove();
    boss->ControlsScript()->introPlayed = false;
    if (GlobalData::I()->netPvePlayMoveIntro || !Kind().IsTogether())
        co_await BossAppear(boss);
    if (!boss)
        co_return;
    boss->ControlsScript()->introPlayed = true;
    boss->RumqRPC_SetNetControl(true);
    RequestBattleState(); // gets the boss's present position from the master; otherwise the boss would visibly slide there
}

}
