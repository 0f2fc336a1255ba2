#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/netingameui.h"
#include "battle/modes/room/roomstates.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/dungeons/challengerows.h"
#include "platform/room/rooms.h"

REMOTE(M::Battle::NetInGameManager, RumqRPC_NextRound, Master, int32_t)

/// The part of NetInGameManager with the clock of a battle in a room, and what happens when the time is up.
namespace M::Battle {

void NetInGameManager::SetGameTime(int32_t seconds)
{
    isRoundEnd_ = false;
    InGameManager::SetGameTime(seconds);
}

// With several players, the clock follows that of the room, so that a machine that was blocked for a while isn't behind the others
// afterwards. After a longer sleep, the machine requests the state from the master, as the battle server may have been asleep, too.
void NetInGameManager::GameTimeProcess()
{
    constexpr double asleep = 10; // seconds
    const Rooms& rooms = world.Get<Rooms>();
    const double before = std::exchange(clockAt_, rooms.Time());
    if (IsDecided() || isTimeEnd || isRoundEnd_ || !Ostrel::gameRunning) {
        clockAt_ = -1;
        return;
    }
    const double passed = before < 0 || rooms.IsOffline() ? world.clock.StepLength() : std::max(clockAt_ - before, 0.0);
    if (passed > asleep && !M_Utility::IsServer())
        return RequestBattleState();
    GameRunTime += float(passed);
    if (GameCountDown <= 0) {
        GameShowTime = GameRunTime;
        return;
    }
    if (GameShowTime <= 0)
        return;
    GameShowTime = GameCountDown - GameRunTime;
    if (GameShowTime > 0)
        return;
    GameShowTime = 0;
    isTimeEnd = isRoundEnd_ = true;
    if (M_Utility::IsServer())
        OnTimeUp();
}

namespace {

/// Returns a hero's life in whole points. 0 if the hero is dead, or null because its player has given up.
int32_t WholeLife(const Ref<Player>& hero) { return hero && !hero->IsDied() ? int32_t(hero->CurrentLifePoints()) : 0; }

}

/// Decides the battle or the round when its time is over. Between players, the camp with more life or points left wins.
void NetInGameManager::OnTimeUp()
{
    int32_t left[2] {}; // life or points of each camp
    switch (netBattleType) {
    case NetBattleType::PVP1:
        for (const Info& info : netPlayerInfo)
            left[info->m_camp != 0] += info->roles.empty() ? 0 : WholeLife(info->roles.front()->player());
        break;
    case NetBattleType::PVP1_3P: return EndRoundByTime();
    case NetBattleType::PVP3:
    case NetBattleType::PVP5:
        left[0] = M_Utility::GetNetRoomProperties(ConstUtility::NetRoomCampScore1, 0);
        left[1] = M_Utility::GetNetRoomProperties(ConstUtility::NetRoomCampScore2, 0);
        break;
    default: return FightEnd(/*isWin=*/false, /*camp=*/0, /*endError=*/-1); // the players, who are camp 0, have lost against the boss
    }
    if (left[0] == left[1])
        FightEnd(/*isWin=*/false, /*camp=*/-1, /*endError=*/-1); // nobody wins
    else
        FightEnd(/*isWin=*/true, left[0] > left[1] ? 0 : 1, /*endError=*/-1);
}

/// Returns the hero of each side who is on the field, dead or alive, or null.
std::array<Ref<Player>, 2> NetInGameManager::Fighting() const
{
    std::array<Ref<Player>, 2> fighting;
    for (const Info& info : netPlayerInfo) {
        const auto role
            = std::ranges::find_if(info->roles, [](const auto& each) { return each->player() && each->player()->object->Active(); });
        if (role != info->roles.end())
            fighting[info->m_camp != 0] = (*role)->player();
    }
    return fighting;
}

/// Ends a round of a duel as soon as a side has no hero on the field who lives or is still falling. Looks at the heroes instead of waiting
/// for a message, because poison may have killed one before the round began. If the battle server was lost, a player's machine leads the
/// room, but the duel has no result.
void NetInGameManager::WatchRound()
{
    const bool isJudge = M_Utility::IsServer() && M_Utility::IsLedByServer();
    const bool isFought = !isGameEnd && !isRoundEnd_ && states.CurrentStateNo() == State::INBATTLE;
    if (netBattleType != NetBattleType::PVP1_3P || !isJudge || !isFought)
        return;
    const auto fighting = Fighting();
    const auto isBeaten
        = [](const Ref<Player>& hero) { return !hero || (hero->IsDied() && !hero->ControlsScript()->diedDestoryRoutine.Running()); };
    if (isBeaten(fighting[0]))
        EndRound(fighting[1]);
    else if (isBeaten(fighting[1]))
        EndRound(fighting[0]);
}

/// Called when the time of a round is up. The hero with less life loses; with equal life, both lose.
void NetInGameManager::EndRoundByTime()
{
    const auto fighting = Fighting();
    const int32_t left[] { WholeLife(fighting[0]), WholeLife(fighting[1]) };
    for (const int side : { 0, 1 }) {
        if (fighting[side] && left[side] <= left[1 - side])
            fighting[side]->IsDied(true);
    }
    EndRound(left[0] == left[1] ? nullptr : fighting[left[0] > left[1] ? 0 : 1]);
}

/// Starts the next round, or ends the battle if at most one player has living heroes. `best` is the hero who has won the round, or null.
void NetInGameManager::EndRound(const Ref<Player>& best)
{
    isRoundEnd_ = true;
    const int32_t winner = Get1V1_3P_Winner();
    if (winner > 0)
        FightEnd(/*isWin=*/true, netRoomPlayers.GetPlayerCamp(winner), /*endError=*/-1);
    else if (winner == 0)
        FightEnd(/*isWin=*/false, /*camp=*/-1, /*endError=*/-1); // nobody wins
    else
        CallNextRound(best ? best->netOwnerID() : -1);
}

int32_t NetInGameManager::Get1V1_3P_Winner() const
{
    Ref<Player> alive[2];
    for (const Info& info : netPlayerInfo) {
        const auto role = std::ranges::find_if(info->roles, [](const auto& each) { return each->player() && !each->player()->IsDied(); });
        alive[info->m_camp != 0] = role == info->roles.end() ? nullptr : (*role)->player();
    }
    return alive[0] && alive[1] ? -1 : alive[0] ? alive[0]->netOwnerID() : alive[1] ? alive[1]->netOwnerID() : 0;
}

/// Starts the next round on all machines. First resets the players' flags of the last round. Usually that has happened already, unless a
/// player has prevented it.
void NetInGameManager::CallNextRound(int32_t winner)
{
    for (const Ptr<room::Player>& player : std::vector(world.Get<Rooms>().Members()))
        M_Utility::SetNetPlayerProperties(
            player, { { ConstUtility::NETPLAYERISPLAYERENDMOVE, false }, { ConstUtility::NETPLAYERISINCOUNTDOWN, false } });
    Numbers fallen;
    for (const Info& info : netPlayerInfo) {
        for (const auto& role : info->roles) {
            if (const Ref<Player> hero = role->player(); hero && hero->IsDied())
                fallen.push_back(role->viewId);
        }
    }
    M_Utility::SetNetRoomProperties({ { CalledRound, battleRound + 1 }, { FallenHeroes, fallen } });
    View()->Call(To(To::AllViaServer).Buffered(), "RumqRPC_NextRound", winner);
}

// Machines that are still loading the battle read the round from the room's properties later.
void NetInGameManager::RumqRPC_NextRound(int32_t winner)
{
    const Ref<State_InGame_RoundCountdown> countdown
        = dynamic_cast<State_InGame_RoundCountdown*>(states.GetState(State::STARTGAMECOUNTDOWN).Get());
    if (!countdown || isGameEnd || !isReadyStart)
        return;
    countdown->winner = winner;
    if (states.CurrentStateNo() != State::STARTGAMECOUNTDOWN) // if it is counting down already, it continues with this round afterwards
        states.Change(State::STARTGAMECOUNTDOWN);
}

// Scoreboards of battles against a boss

/// Shows the ranking of a battle against a boss, as soon as the players and the enemies are known.
void NetInGameManager::InitTeamBossUI()
{
    const Ptr<FightStartTeamBoss> start = GameInfo::fightSType ? GameInfo::fightSType->fightStartTeamBoss() : nullptr;
    const bool areEnemiesKnown = SpawnManager::IsValid() && SpawnManager::I()->GetTotalEnemyNum() > 0;
    if (hasTeamBossUI_ || !isReadyStart || !start || !areEnemiesKnown || !(M_Utility::IsOwnServer() || NetInGameUIManager::IsValid()))
        return;
    hasTeamBossUI_ = true;
    teamBossRankType_ = start->base_Teamboss->rankType;
    if (NetInGameUIManager::IsValid())
        NetInGameUIManager::I()->ShowRanking(*start->base_Teamboss);
}

/// Sends everybody the ranking of the players, by damage or by kills.
void NetInGameManager::UpdateTeamBossUI()
{
    const bool isJudge = world.Get<Rooms>().IsOffline() || M_Utility::IsOwnServer();
    const double now = world.clock.StepNow();
    if (teamBossRankType_ < 0 || !isJudge || teamBossUITime_ > now || netPlayerInfo.empty())
        return;
    teamBossUITime_ = now + teamBossUIUpdateInterval;
    std::vector<std::string> ranking;
    for (const Info& info : netPlayerInfo) {
        // ranked by kills (1) or by damage (0)
        ranking.push_back(teamBossRankType_ == 1 ? fmt::format("{},{}", info->actorNumber, info->killTimes)
                : teamBossRankType_ == 0         ? fmt::format("{},{}", info->actorNumber, info->hurt)
                                                 : "");
    }
    View()->Call(To::All, "RumqRPC_SetTeamBossUI", ranking);
}

}
