// How a team's battle begins: with a battle server, or beside robots in a room that exists only on this client.

#include "features/team-boss/screens/teamboss/teambossroomview.h"

#include "battle/flow/gameinfo.h"
#include "battle/modes/room/roombattle.h"
#include "battle/net/comeback.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/rooms/roomplayer.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"

using M::Language;
using M::Battle::GameInfo;
using Const = ConstUtility;

// ---- The start ----

void TeamBossRoomView::B_InTheRoom_ReadyOrCancel()
{
    if (doBattleStart || phase_ != Phase::Gathering || !rooms.IsMaster())
        return;
    if (!rooms.IsOffline() && Present() == 1)
        Go(StartOfflineGame());
    else
        View()->Call(To(To::All).Buffered(), "BattleStart");
}

// Only the first call counts, so that a cheat can't keep the others waiting. A player who is leaving the room stays out of the battle.
void TeamBossRoomView::BattleStart()
{
    if (phase_ != Phase::Gathering)
        return;
    M_Utility::SetNetPlayerProperties({ { Const::NETPLAYERREADYTOBEGINTEAMBOSS, true } });
    TipPort::ViewBlock(*this);
    phase_ = Phase::Beginning;
    mateSeenAt_ = world.clock.RealNow();
    AwaitStart();
}

/// Gives the battle another 45 seconds to begin. Then the start counts as failed.
void TeamBossRoomView::AwaitStart()
{
    constexpr double longest = 45;
    startDue_ = world.clock.RealNow() + longest;
}

namespace {

/// Returns whether all others have left or lost the connection. Nobody should fight a team's boss alone.
bool IsLeftAlone(const std::vector<Ptr<room::Player>>& others) { return std::ranges::all_of(others, &room::Player::isAway); }

}

/// After the master has pressed "Start" and before the battle loads (`doBattleStart`), checks each frame whether it can still begin: the
/// start fails if all others are gone or the time is up. The room's master also requests a battle server here.
void TeamBossRoomView::WatchStart()
{
    if (phase_ != Phase::Beginning || doBattleStart || returning_.Running())
        return;
    const double now = world.clock.RealNow();
    if (!IsLeftAlone(Others()))
        mateSeenAt_ = now;
    if (rooms.IsOffline())
        BattleStartC();
    else if (!rooms.IsInRoom() || Others().empty() || now > mateSeenAt_ + M::Network::comebackLimit || now > startDue_)
        FailStart();
    else if (rooms.IsMaster())
        CallBattleServer(/*blocksAll=*/true);
}

/// Called when the battle server has prepared the room; offline, there is nothing to wait for.
void TeamBossRoomView::BattleStartC()
{
    if (doBattleStart || phase_ == Phase::Listing)
        return;
    doBattleStart = true;
    phase_ = Phase::Beginning; // a player who was away has missed the master's call
    CloseRoom();
    Go(ProcessStartBattle());
}

/// Gets the other players' heroes, and loads the battle. If that fails, the team's page is shown again.
Routine TeamBossRoomView::ProcessStartBattle()
{
    const auto fetched = New<Fetched>();
    const auto begun = New<bool>(false);
    if (!rooms.IsOffline()) // Otherwise, the robots' heroes are there already.
        GameInfo::netUserPet.clear();
    GameInfo::SetNetUserPet(rooms.Me()->number, /*index=*/0, mainRole);
    constexpr float longest = 30;
    if (rooms.IsOffline())
        // sets this player's flag, and waits until everybody in the room has set theirs
        co_await M_Utility::WaitWhileRoomnetPlayer(Const::NETPLAYERGETNETALLINFO, /*ready=*/true, /*notReady=*/false, longest);
    else
        co_await MeetTeam(fetched);
    if (fetched->failed) {
        FailStart();
        co_return;
    }
    co_await RoomBattle::Load(vo->vo, {}, begun);
    if (!*begun) { // The game server has refused the battle. The player has read why, and the connection to the room is closed.
        EndStart();
        Init();
    }
}

/// Gets the other players' heroes, and waits for a team mate if all have lost the connection. Fails if none comes back, or if the room's
/// previous master had chosen another boss.
Routine TeamBossRoomView::MeetTeam(Ptr<Fetched> fetched)
{
    co_await MeetOthers(fetched, /*type=*/2);
    const double due = world.clock.RealNow() + M::Network::comebackLimit;
    while (!fetched->isAlone && IsLeftAlone(Others()) && world.clock.RealNow() < due)
        co_await NextFrame();
    const bool isTheirs = M_Utility::GetNetRoomProperties<std::string>(Const::NETROOMSCENEDATA) == std::to_string(vo->vo->id);
    fetched->failed |= !isTheirs || IsLeftAlone(Others());
}

/// Ends a failed start. The room was closed for it, so nobody can start a battle there again, and the player leaves it.
void TeamBossRoomView::FailStart()
{
    TellFailure();
    EndStart();
}

/// Leaves the room after a failed start, and shows the list of rooms again.
void TeamBossRoomView::EndStart()
{
    doBattleStart = false;
    Enabled(true); // The page is disabled while a tutorial's fight begins.
    CloseLesson();
    ClossRoomInfoView();
}

// ---- Without others ----

/// Opens the same room on this client alone, and starts the battle there.
Routine TeamBossRoomView::StartOfflineGame()
{
    co_await WaitAndChangeToOfflineMode(/*autoAddPlayer=*/false);
    BattleStart();
}

void TeamBossRoomView::OfflineModeModel()
{
    if (doBattleStart || phase_ != Phase::Gathering)
        return;
    const bool isAlone = !rooms.IsOffline() && Present() == 1;
    if (!isAlone && !GlobalData::I()->netGameTeamBoss_OfflineMode)
        return TipPort::ViewSys(Language::DebugGet(24007)); // "There are other players in your room."
    Go(WaitAndChangeToOfflineMode(/*autoAddPlayer=*/true));
}

/// Disconnects from the room server, and opens the same room on this client alone.
Routine TeamBossRoomView::WaitAndChangeToOfflineMode(bool autoAddPlayer)
{
    constexpr double pause = 0.5;
    phase_ = Phase::GoingOffline;
    autoConnect = false;
    ownRoom_.clear();
    rooms.Disconnect(Leaving::ForGood);
    co_await Seconds(pause);
    rooms.PlayOffline();
    OnLobbyJoined();
    CreateRoom();
    if (autoAddPlayer)
        AddRobots();
}

/// Asks the game server for robots that fill an offline team.
void TeamBossRoomView::AddRobots()
{
    const auto join = [stays = StaysInRoom()](TeamBossRoomView& page, const json::object& reply) {
        const json::value* players = reply.if_contains("players");
        if (!players || !players->is_array() || !page.rooms.IsOffline() || !stays() || page.doBattleStart)
            return; // The fight has begun without these robots.
        std::vector<json::object> robots;
        for (const json::value& robot : players->get_array())
            robots.push_back(robot.as_object());
        page.Go(page.AddOfflineModePlayer(std::move(robots)));
    };
    Request("TeamBoss.GetRobotPet", { { "id", vo->vo->id } }).Quietly().Send(*this, join);
}

void TeamBossRoomView::BeginLesson(const std::vector<Ptr<FightPlayerVO>>& robots)
{
    autoConnect = false;
    rooms.PlayOffline();
    CreateRoom();
    GameInfo::netUserPet.clear();
    int32_t number = 1;
    for (const Ptr<FightPlayerVO>& robot : robots)
        AddRobot(++number, *robot);
    phase_ = Phase::Gathering; // The page is disabled, so OnRoomJoined wasn't called.
    BattleStart();
    BattleStartC();
}

bool TeamBossRoomView::AddRobot(int32_t number, const FightPlayerVO& robot)
{
    const Ptr<User_pet>& hero = robot.listUserPets.front();
    hero->isRobot = true;
    hero->fightRobot = robot.fightRobot;
    if (hero->UserName().empty())
        hero->setUserName(robot.name);
    if (!rooms.AddLocal(CreateRoomnetPlayer(number, hero, robot.fightRobot)))
        return false;
    GameInfo::SetNetUserPet(number, /*index=*/0, hero);
    return true;
}

/// Adds the robots one after the other, at the pace of real players who have read an invitation.
Routine TeamBossRoomView::AddOfflineModePlayer(std::vector<json::object> robots)
{
    const auto between = [this](float least, float most) { return least + (most - least) * world.random.Share(); };
    GameInfo::netUserPet.clear();
    int32_t number = 1;
    for (const json::object& each : robots) {
        co_await Seconds(between(0.5f, 2));
        ++number;
        const FightPlayerVO robot(each);
        while (!robot.listUserPets.empty() && rooms.IsInRoom() && !AddRobot(number, robot)) {
            ++number;
            co_await NextFrame();
        }
        if (!rooms.IsInRoom())
            co_return;
        co_await Seconds(between(0.1f, 0.5f));
    }
}

/// Creates a robot as a member of the room. It counts as having loaded the battle already.
Ptr<room::Player> TeamBossRoomView::CreateRoomnetPlayer(int32_t number, const Ptr<User_pet>& hero, int32_t power) const
{
    constexpr float loaded = 100;
    return RoomPlayer::Robot(number, hero->uid, hero->UserName(),
        RoomPlayer::Join({ { { Const::NETPLAYERLOADPROGRESS, loaded }, { Const::NETPLAYERCAMP, 0 }, { Const::NETPLAYERPOSITION, number },
                               { Const::NETPLAYERREADYTOBEGINTEAMBOSS, false } },
            RoomPlayer::Hero(*hero), RoomPlayer::Card(*hero),
            { { Const::NETPLAYERPOWER, std::to_string(power > 0 ? power : hero->FightPower()) } } }));
}
