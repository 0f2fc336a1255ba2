#include "features/pvp/screens/seasons/matchingflow.h"

#include "battle/flow/gameinfo.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/game/singleton.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "features/heroes/model/otherheroes.h"
#include "features/rooms/model/roombattle.h"
#include "features/rooms/model/roomplayer.h"
#include "features/town/model/localrolecreater.h"
#include "net/request.h"
#include "platform/guid.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(MatchingFlow, PVPType, matchingTime, cancel, OnClickCancel)

using M::Battle::GameInfo;
using Const = ConstUtility;

namespace {

constexpr uint8_t filtered = 2; // the type of a lobby whose rooms are found by filters
constexpr int32_t robotsCamp = 1;

int32_t Now() { return Singleton::Instance()->curServerTime(); }
const User& Me() { return *DataPort::user->data; }

}

room::Lobby MatchingFlow::typedLobby() const { return { LobbyName() + GlobalData::I()->roomnetMatchingLobby(), filtered }; }

/// Online a place more is kept for the battle server.
int32_t MatchingFlow::Places() const { return 2 * type + (rooms.IsOffline() ? 0 : 1); }

void MatchingFlow::OnCreate() { autoConnect = false; }

// ---- The panel is shown and hidden ----

void MatchingFlow::OnEnable()
{
    RoomBattle::OnServerCall().Remove(*this, &MatchingFlow::BattleStart);
    RoomBattle::OnServerCall().Add(*this, &MatchingFlow::BattleStart);
    rooms.Me()->user = std::to_string(Me().uid);
    DisconnectedSpawner();
    TakeTeam();
    ChooseType(PVPType);
    currentMatchingTime_ = -1;
    autoTryMatching_ = autoConnect = doBattleStart = false;
    disconnecting_ = Start(IEWaiteDisconnect());
}

void MatchingFlow::OnDisable()
{
    RoomBattle::OnServerCall().Remove(*this, &MatchingFlow::BattleStart);
    CancelLater();
    starting_.Stop();
    returning_.Stop();
}

void MatchingFlow::OnDestroy()
{
    BaseNetConnection::OnDestroy();
    CancelLater();
}

void MatchingFlow::ChooseType(const std::string& mode)
{
    CancelLater();
    isMatching = false;
    constexpr std::array modes { "1v1", "2v2", "3v3" };
    if (const auto found = std::ranges::find(modes, mode); found != modes.end())
        type = int32_t(found - modes.begin()) + 1;
}

void MatchingFlow::SetNetRoomViewID()
{
    BaseNetConnection::SetNetRoomViewID();
    RoomBattle::ListenToServer();
}

void MatchingFlow::SetRoomnetPlayerInfo()
{
    RoomPlayer::SetOwn(rooms, Me().name,
        RoomPlayer::Join({ { { Const::NETPLAYERISCOMPUTER, false }, { Const::NETPLAYERCAMP, 0 }, { Const::NETPLAYERPOSITION, 1 } },
            TeamKeys(team), RoomPlayer::Flags(false), RoomPlayer::Person(Me().uid, Me().name) }));
}

// ---- The search ----

/// A fresh connection, or none if players are not to meet here.
Routine MatchingFlow::IEWaiteDisconnect()
{
    constexpr double pause = 0.1;
    while (!rooms.CanConnect()) {
        rooms.Disconnect(Leaving::ForGood);
        co_await Seconds(pause);
    }
    SetNetRoomViewID();
    autoConnect = !IsAlwaysOffline();
    fallBack_.Stop();
    fallBack_ = Start(WaitAndChangeToOfflineMode());
}

/// Nobody begins beside or against somebody who has just lost the connection.
bool MatchingFlow::IsFull() const
{
    return rooms.IsInRoom() && rooms.Members().size() + 1 >= rooms.Current()->options.places
        && std::ranges::none_of(rooms.Members(), &room::Player::isAway);
}

/// While others are there, more may come, and to a full room the battle server does. But nobody waits for ever, as a partner may be one
/// who never calls it. Once it leads the room, the match has been found, even if the other one loses the line just then.
bool MatchingFlow::MayRobotCome() const
{
    if (IsBeginning())
        return false;
    constexpr double betweenRooms = 2, longest = 30;
    const double now = world.clock.RealNow();
    return fullSince_ >= 0 ? now - fullSince_ > longest : now - companyAt_ > betweenRooms || now - searchBegan_ > longest;
}

/// Waits for other players. If nobody comes for a while, robots take their places.
Routine MatchingFlow::WaitAndChangeToOfflineMode()
{
    searchBegan_ = world.clock.RealNow();
    companyAt_ = fullSince_ = -1;
    const std::vector<int32_t> wait = GlobalData::I()->offlineModeWaiteTime;
    const int32_t least = wait.empty() ? 0 : wait.front(), below = wait.size() < 2 ? least : wait[1];
    co_await Seconds(below > least ? world.random.Between(least, below - 1) : least);
    co_await Until([this] { return doBattleStart || (!returning_.Running() && MayRobotCome()); });
    co_await ChangeToOfflineMode();
}

Routine MatchingFlow::ChangeToOfflineMode()
{
    if (doBattleStart)
        co_return;
    autoConnect = false;
    if (!rooms.CanConnect()) {
        constexpr double pause = 0.5;
        rooms.Disconnect(Leaving::ForGood);
        co_await Seconds(pause);
    }
    if (doBattleStart)
        co_return;
    rooms.PlayOffline();
    OnLobbyJoined();
}

void MatchingFlow::OnLobbyJoined()
{
    isMatching = false;
    if (!autoTryMatching_ || rooms.IsOffline())
        return toMatching();
    currentMatchingTime_ = -1;
    autoTryMatching_ = false;
    isMatching = true;
    DoMatching();
}

void MatchingFlow::toMatching()
{
    if (isMatching)
        return Cancel();
    currTime = Now();
    ShowSearch(true);
    DropOthers();
    if (rooms.IsOffline())
        CreateRoom();
    else
        DoMatching();
    isMatching = true;
}

void MatchingFlow::DoMatching()
{
    rooms.JoinAny({ fmt::format("{} = {}", "C1", type), uint8_t(Places()), { Const::MASTERUID }, typedLobby() });
}

void MatchingFlow::OnJoinAnyFailed(room::Refusal why)
{
    using room::Refusal;
    constexpr std::array openOne { Refusal::NoSuchRoom, Refusal::NoMatch, Refusal::Closed, Refusal::Full, Refusal::NameTaken };
    if (std::ranges::find(openOne, why) != openOne.end())
        CreateRoom();
}

void MatchingFlow::CreateRoom()
{
    constexpr int32_t keeps = 60'000;
    room::Plan plan;
    plan.options = { .places = uint8_t(Places()), .keepsAway = keeps, .listed = { Const::NETROOMTYPE, "C1" } };
    plan.keys = RoomKeys();
    plan.lobby = typedLobby();
    if (!rooms.IsOffline())
        plan.expected = { Const::MASTERUID };
    rooms.JoinOrCreate(NewGuid(), plan);
}

// ---- In a room ----

void MatchingFlow::OnRoomJoined()
{
    BaseNetConnection::OnRoomJoined();
    currentMatchingTime_ = -1;
    hasCalledResidents_ = false;
    if (rooms.IsOffline())
        AskForRobot();
}

/// The room is worth waiting in again.
void MatchingFlow::OnPlayerEntered(const Ptr<room::Player>&) { currentMatchingTime_ = -1; }

/// The battle server waits for the next one, and the search can be stopped meanwhile.
void MatchingFlow::OnPlayerLeft(const Ptr<room::Player>& player)
{
    BaseNetConnection::OnPlayerLeft(player);
    if (!IsBeginning())
        EndHold();
}

void MatchingFlow::OnRoomLeft()
{
    BaseNetConnection::OnRoomLeft();
    DisconnectedSpawner();
}

void MatchingFlow::OnDisconnected(const std::string& why)
{
    BaseNetConnection::OnDisconnected(why);
    DisconnectedSpawner();
}

void MatchingFlow::OnAfterFrame()
{
    BaseNetConnection::OnAfterFrame();
    const double now = world.clock.RealNow();
    if (rooms.IsInRoom() && rooms.Members().size() > 1)
        companyAt_ = now;
    fullSince_ = !IsFull() && !IsBeginning() ? -1 : fullSince_ < 0 ? now : fullSince_;
    if (rooms.IsInRoom() && rooms.IsMaster() && rooms.Current()->options.isOpen && !doBattleStart)
        WatchRoom();
}

/// The master's work: it calls a battle server to a full room, and leaves one to which nobody comes. Chance decides when, and who is alone
/// goes first: if all left at the same time, they would never meet.
void MatchingFlow::WatchRoom()
{
    for (const Ptr<room::Player>& player : std::vector(rooms.Members())) {
        if (player->isAway)
            rooms.Remove(*player); // the others need the place, and the player finds one again
    }
    const size_t places = rooms.Current()->options.places, members = rooms.Members().size();
    if (currentMatchingTime_ < 0) {
        currentMatchingTime_ = rooms.Time();
        patience_ = matchingTime * (members > 1 ? 2 + 2 * world.random.Share() : 1 + world.random.Share());
    }
    if (rooms.IsOffline()) {
        if (members >= places)
            BattleStart();
    } else if (IsFull()) {
        CallBattleServer(true);
    } else if (rooms.Time() - currentMatchingTime_ > patience_) {
        currentMatchingTime_ = -1;
        if (members > 1 && !std::exchange(hasCalledResidents_, true))
            return CallResidents();
        autoTryMatching_ = true;
        rooms.Leave(Leaving::ForGood);
    }
}

/// Friends who look for a match of teams are rarely enough for it. Residents take the other places, so that they fight together.
void MatchingFlow::CallResidents()
{
    const size_t missing = rooms.Current()->options.places - 1 - rooms.Members().size();
    const auto ignore = [](MatchingFlow&) { };
    Request("Matching.callResidents", { { "room_id", rooms.Current()->name }, { "num", missing } }).Quietly().Send(*this, ignore, ignore);
}

/// Asks for one robot. This is repeated until both teams are complete. What is answered to an earlier search doesn't count, or there would
/// be one opponent too many.
void MatchingFlow::AskForRobot()
{
    json::object parameters;
    const std::string request = RobotRequest(parameters);
    json::array& known = parameters["known"].emplace_array(); // nobody comes twice
    for (const Ptr<room::Player>& player : rooms.Members())
        known.emplace_back(player->user);
    Request(request, std::move(parameters))
        .Quietly()
        .Send(
            *this,
            [stays = StaysInRoom()](MatchingFlow& panel, const json::object& reply) {
                if (!stays())
                    return;
                const json::value* player = reply.if_contains("player");
                FightPlayerVO robot;
                if (player)
                    robot.SetData(player->as_object());
                if (robot.listUserPets.empty())
                    return panel.Fail();
                const Ptr<User_pet>& leader = robot.listUserPets.front();
                leader->isRobot = true;
                leader->fightRobot = robot.fightRobot;
                if (leader->UserName().empty())
                    leader->setUserName(robot.name);
                robot.listUserPets.resize(std::min(robot.listUserPets.size(), panel.TeamSize()));
                panel.AddRobot(robot.listUserPets, leader->UserName(), leader->uid);
            },
            [stays = StaysInRoom()](MatchingFlow& panel) {
                if (stays())
                    panel.Fail();
            });
}

/// The player's own team is filled first.
void MatchingFlow::AddRobot(const PetPort::Heroes& heroes, const std::string& name, int32_t uid)
{
    if (!rooms.IsInRoom() || !rooms.IsOffline())
        return;
    constexpr float loaded = 100;
    const auto before = int32_t(rooms.Members().size());
    if (before == 1)
        GameInfo::netUserPet.clear();
    const bool isMate = before < type;
    const room::Keys keys
        = RoomPlayer::Join({ { { Const::NETPLAYERLOADPROGRESS, loaded }, { Const::NETPLAYERCAMP, isMate ? 0 : robotsCamp },
                                 { Const::NETPLAYERPOSITION, (isMate ? before : before - type) + 1 } },
            TeamKeys(heroes) });
    const int32_t number = before + 1;
    if (!rooms.AddLocal(RoomPlayer::Robot(number, uid, name, keys)))
        return;
    for (size_t i = 0; i < heroes.size(); ++i)
        GameInfo::SetNetUserPet(number, int32_t(i), heroes[i]);
    if (number < rooms.Current()->options.places)
        AskForRobot();
}

// ---- The battle begins ----

void MatchingFlow::BattleStart()
{
    if (doBattleStart)
        return;
    doBattleStart = true;
    starting_.Stop();
    starting_ = Start(ProcessStartBattle());
}

Routine MatchingFlow::ProcessStartBattle()
{
    const auto fetched = New<Fetched>();
    const auto stays = StaysInRoom();
    const bool isOnline = !rooms.IsOffline();
    if (isOnline)
        GameInfo::netUserPet.clear();
    co_await TakeOwnHeroes(fetched);
    if (isOnline && !fetched->failed)
        co_await MeetOthers(fetched, FetchType());
    if (!fetched->failed && !fetched->isAlone)
        co_await ShowWhoFights();
    if (isOnline && (fetched->failed || fetched->isAlone || !stays())) {
        doBattleStart = false; // the opponent has gone, or the line stays broken; a robot comes
        TipPort::ViewUnblock(*this);
        fallBack_.Stop(); // it may still wait, and would begin the search again later
        fallBack_ = Start(ChangeToOfflineMode());
        co_return;
    }
    if (fetched->failed) {
        doBattleStart = false;
        Fail();
        co_return;
    }
    Quorl2::Walk::LocalRoleCreater::SavePos(false);
    const auto begun = New<bool>(false);
    co_await RoomBattle::Load(nullptr, {}, begun);
    if (*begun)
        co_return;
    doBattleStart = false;
    Fail();
}

/// That takes a second. Whoever loses the line meanwhile is awaited, too.
Routine MatchingFlow::ShowWhoFights()
{
    if (rooms.IsOffline())
        M_Utility::SetNetRoomProperties(OfflineKeys());
    const int32_t readySince = Now();
    while (Now() - readySince < 1) {
        TipPort::ViewBlock(*this);
        ShowWaiting();
        co_await NextFrame();
    }
    co_await returning_;
}

// ---- It ends without one ----

void MatchingFlow::LeaveRoom()
{
    autoConnect = false;
    if (rooms.IsInRoom())
        rooms.Leave(Leaving::ForGood);
    else
        rooms.Disconnect(Leaving::ForGood);
}

void MatchingFlow::Cancel()
{
    if (doBattleStart)
        return;
    CancelLater();
    for (const RoutineHandle& routine : { disconnecting_, fallBack_, starting_, returning_ })
        routine.Stop();
    ShowSearch(false);
    isMatching = false;
    LeaveRoom();
}

void MatchingFlow::Fail()
{
    if (doBattleStart)
        return;
    TellFailure();
    Cancel();
    onFailed();
}
