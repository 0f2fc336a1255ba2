#include "features/pvp/screens/seasons/matchingflow.h"

#include "battle/flow/gameinfo.h"
#include "battle/modes/room/roombattle.h"
#include "battle/net/comeback.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/base/dataport.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/rooms/roomplayer.h"
#include "data/texts/language.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/guid.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(MatchingFlow, PVPType, matchingTime, cancel, OnClickCancel)

using M::Battle::GameInfo;
using Const = ConstUtility;

namespace {

constexpr int32_t robotsCamp = 1;

int32_t Now() { return Singleton::Instance()->curServerTime(); }
const User& Me() { return *DataPort::user->data; }

}

room::Lobby MatchingFlow::typedLobby() const { return { Kind().lobby + GlobalData::I()->roomnetMatchingLobby(), room::Lobby::Filtered }; }

/// Returns the number of places in the room. Online, the battle server needs one more.
int32_t MatchingFlow::Places() const { return 2 * type + (rooms.IsOffline() ? 0 : 1); }

void MatchingFlow::OnCreate() { autoConnect = false; }

// ---- The panel is shown and hidden ----

/// Begins a search as soon as the panel is shown.
void MatchingFlow::OnEnable()
{
    RoomBattle::OnServerCall().Remove(*this, &MatchingFlow::BattleStart);
    RoomBattle::OnServerCall().Add(*this, &MatchingFlow::BattleStart);
    rooms.Me()->user = std::to_string(Me().uid);
    DisconnectedSpawner();
    TakeTeam();
    team.resize(std::min(team.size(), size_t(Kind().heroes)));
    ChooseType(PVPType);
    autoConnect = doBattleStart = false;
    fullSince_ = -1;
    currTime = Now();
    Go(IEWaiteDisconnect());
}

void MatchingFlow::OnDisable() { RoomBattle::OnServerCall().Remove(*this, &MatchingFlow::BattleStart); }

void MatchingFlow::ChooseType(const std::string& mode)
{
    constexpr std::array modes { "1v1", "2v2", "3v3" };
    if (const auto found = std::ranges::find(modes, mode); found != modes.end())
        type = int32_t(found - modes.begin()) + 1;
}

/// Prepares the panel for calls from the members of the room and from the battle server.
void MatchingFlow::SetNetRoomViewID()
{
    BaseNetConnection::SetNetRoomViewID();
    RoomBattle::ListenToServer();
}

/// Describes the player and the team to the other members of the room.
void MatchingFlow::SetRoomnetPlayerInfo()
{
    RoomPlayer::SetOwn(rooms, Me().name,
        RoomPlayer::Join({ { { Const::NETPLAYERISCOMPUTER, false }, { Const::NETPLAYERCAMP, 0 }, { Const::NETPLAYERPOSITION, 1 } },
            TeamKeys(team), RoomPlayer::Flags(/*isReady=*/false), RoomPlayer::Person(Me().uid, Me().name) }));
}

// ---- The search ----

/// Searches for other players over a new connection to the room server, unless this kind of match is always offline. If nobody is found,
/// robots take the places.
Routine MatchingFlow::IEWaiteDisconnect()
{
    constexpr double pause = 0.1;
    while (!rooms.CanConnect()) {
        rooms.Disconnect(Leaving::ForGood);
        co_await Seconds(pause);
    }
    SetNetRoomViewID();
    autoConnect = !IsAlwaysOffline();
    const Hold looking(*this, [routine = Start(LookForPlayers())] { routine.Stop(); });
    co_await WaitAndChangeToOfflineMode();
}

/// Returns whether all players are in the room and connected. One place is reserved for the battle server.
bool MatchingFlow::IsFull() const
{
    return rooms.IsInRoom() && rooms.Members().size() + 1 >= rooms.Current()->options.places
        && std::ranges::none_of(rooms.Members(), &room::Player::isAway);
}

/// Waits for other players, and adds robots if none has been found for a while. In a full room the player waits for the battle server, but
/// only for a limited time, as the room's master may be a cheat who never requests one. Once the battle server leads the room, no robots
/// are added any more.
Routine MatchingFlow::WaitAndChangeToOfflineMode()
{
    // in seconds: how long the player may be alone, such as between two rooms, and how long a search or a full room may last
    constexpr double betweenRooms = 2, longest = 30;
    const std::vector<int32_t> wait = GlobalData::I()->offlineModeWaiteTime;
    const int32_t least = wait.empty() ? 0 : wait.front(), below = wait.size() < 2 ? least : wait[1];
    const double began = world.clock.RealNow();
    const double earliest = began + (below > least ? world.random.Between(least, below - 1) : least);
    double companyAt = -1;
    for (bool mayRobotCome = false; !mayRobotCome; co_await NextFrame()) {
        const double now = world.clock.RealNow();
        if (rooms.IsInRoom() && rooms.Members().size() > 1)
            companyAt = now;
        fullSince_ = !IsFull() && !IsBeginning() ? -1 : fullSince_ < 0 ? now : fullSince_;
        const bool isInVain = fullSince_ >= 0 ? now - fullSince_ > longest : now - companyAt > betweenRooms || now - began > longest;
        mayRobotCome = isInVain && now >= earliest && !IsBeginning() && !returning_.Running();
    }
    if (autoConnect && !rooms.IsConnected())
        TipPort::ViewSys(M::Language::DebugGet("pvp/unreachable"));
    Go(ChangeToOfflineMode());
}

/// Opens a room that exists only on this client, and fills its free places with robots.
Routine MatchingFlow::ChangeToOfflineMode()
{
    autoConnect = false;
    if (!rooms.CanConnect()) { // PlayOffline would end the connection as well, so this only delays the robots a little
        constexpr double pause = 0.5;
        rooms.Disconnect(Leaving::ForGood);
        co_await Seconds(pause);
    }
    rooms.PlayOffline();
    toMatching();
    co_await Over(CreateRoom());
    AskForRobot();
    co_await Until([this] { return rooms.IsInRoom() && rooms.Members().size() >= rooms.Current()->options.places; });
    BattleStart();
}

/// Shows that the search has begun.
void MatchingFlow::toMatching() { ShowSearch(true); }

/// Joins or opens one room after the other until the battle begins.
Routine MatchingFlow::LookForPlayers()
{
    using room::Refusal;
    constexpr std::array openOne { Refusal::NoSuchRoom, Refusal::NoMatch, Refusal::Closed, Refusal::Full, Refusal::NameTaken };
    const auto isInLobby = [this] { return rooms.IsInLobby(); }; // The base class joins the lobby.
    co_await Until(isInLobby);
    toMatching();
    while (true) {
        const room::Request any = DoMatching();
        co_await Over(any);
        if (std::ranges::find(openOne, any->why) != openOne.end())
            co_await Over(CreateRoom());
        if (!rooms.IsInRoom())
            co_await Seconds(1); // before the next attempt
        co_await StayInRoom();
        co_await Until(isInLobby);
    }
}

/// Joins any open room for teams of the chosen size, which the room's key "C1" contains.
room::Request MatchingFlow::DoMatching()
{
    return rooms.JoinAny({ fmt::format("{} = {}", "C1", type), uint8_t(Places()), { Const::MASTERUID }, typedLobby() });
}

/// Opens a room. Online, one of its places is reserved for the battle server.
room::Request MatchingFlow::CreateRoom()
{
    room::Plan plan;
    plan.options = { .places = uint8_t(Places()), .keepsAway = M::Network::absenceLimit, .listed = { Const::NETROOMTYPE, "C1" } };
    plan.keys = RoomKeys();
    plan.lobby = typedLobby();
    if (!rooms.IsOffline())
        plan.expected = { Const::MASTERUID };
    return rooms.JoinOrCreate(NewGuid(), plan);
}

// ---- In a room ----

/// Runs as long as the player is in the room. When the room is full, its master requests a battle server. If nobody joins, the player
/// leaves after a random time, which is shorter for a player who is alone: if all players left their rooms at the same time, they would
/// never meet.
Routine MatchingFlow::StayInRoom()
{
    bool hasCalledResidents = false;
    size_t known = 0;
    for (double until = 0; rooms.IsInRoom() || returning_.Running(); co_await NextFrame()) {
        if (!rooms.IsInRoom() || !rooms.IsMaster() || !rooms.Current()->options.isOpen)
            continue;
        for (const Ptr<room::Player>& player : std::vector(rooms.Members())) {
            if (player->isAway)
                rooms.Remove(*player); // The other players need the place, and this player can search again.
        }
        const size_t members = rooms.Members().size();
        if (members > std::exchange(known, members)) // Somebody has joined, so more players may follow: the waiting time begins anew.
            until = rooms.Time() + matchingTime * (members > 1 ? 2 + 2 * world.random.Share() : 1 + world.random.Share());
        if (IsFull()) {
            CallBattleServer(/*blocksAll=*/true);
        } else if (rooms.Time() > until && members > 1 && !std::exchange(hasCalledResidents, true)) {
            CallResidents();
            known = 0;
        } else if (rooms.Time() > until) {
            rooms.Leave(Leaving::ForGood);
        }
    }
}

/// Unblocks the screen, so that the player can cancel the search while the room waits for another member.
void MatchingFlow::OnPlayerLeft(const Ptr<room::Player>& player)
{
    BaseNetConnection::OnPlayerLeft(player);
    if (!IsBeginning())
        UnblockScreen();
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

/// Requests residents (players simulated by the server) for the free places, since there are rarely enough players for a match between
/// teams.
void MatchingFlow::CallResidents()
{
    const size_t missing = rooms.Current()->options.places - 1 - rooms.Members().size();
    const auto ignore = [](MatchingFlow&) { };
    Request("Matching.callResidents", { { "room_id", rooms.Current()->name }, { "num", missing } }).Quietly().Send(*this, ignore, ignore);
}

/// Requests one robot. AddRobot calls this function again until both teams are complete. Replies to an earlier search are ignored, as they
/// would add one opponent too many.
void MatchingFlow::AskForRobot()
{
    json::object parameters;
    const std::string request = RobotRequest(parameters);
    json::array& known = parameters["known"].emplace_array(); // the members whom the server must not send again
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
                robot.listUserPets.resize(std::min(robot.listUserPets.size(), size_t(panel.Kind().heroes)));
                panel.AddRobot(robot.listUserPets, leader->UserName(), leader->uid);
            },
            [stays = StaysInRoom()](MatchingFlow& panel) {
                if (stays())
                    panel.Fail();
            });
}

/// Adds a robot to the room. The player's own team is filled first.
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

// ---- The start of the battle ----

void MatchingFlow::BattleStart()
{
    if (!std::exchange(doBattleStart, true))
        Go(ProcessStartBattle());
}

/// Loads the heroes of both sides, shows them, and starts the battle. If the opponent has left, a robot takes his place.
Routine MatchingFlow::ProcessStartBattle()
{
    const auto fetched = New<Fetched>();
    const auto stays = StaysInRoom();
    const bool isOnline = !rooms.IsOffline();
    if (isOnline)
        GameInfo::netUserPet.clear();
    co_await TakeOwnHeroes(fetched);
    if (isOnline && !fetched->failed)
        co_await MeetOthers(fetched, Kind().heroesFor);
    if (!fetched->failed && !fetched->isAlone)
        co_await ShowWhoFights();
    if (isOnline && (fetched->failed || fetched->isAlone || !stays())) {
        doBattleStart = false; // The opponent has left, or the connection couldn't be restored. A robot takes the opponent's place.
        TipPort::ViewUnblock(*this);
        co_return Go(ChangeToOfflineMode());
    }
    if (fetched->failed) {
        doBattleStart = false;
        Fail();
        co_return;
    }
    const auto begun = New<bool>(false);
    co_await RoomBattle::Load(nullptr, {}, begun);
    if (*begun)
        co_return;
    doBattleStart = false; // The game server has refused the match, and the player has read why.
    TipPort::ViewUnblock(*this);
    Cancel();
    onFailed();
}

/// Shows both teams for a second. If the connection is lost meanwhile, waits until the player has returned to the room.
Routine MatchingFlow::ShowWhoFights()
{
    if (rooms.IsOffline())
        M_Utility::SetNetRoomProperties(OfflineKeys());
    world.Get<audio::Mixer>().Play("PlayerCalls"); // whoever waits may look elsewhere
    const int32_t readySince = Now();
    while (Now() - readySince < 1) {
        TipPort::ViewBlock(*this);
        ShowWaiting();
        co_await NextFrame();
    }
    co_await returning_;
}

// ---- The end of a search without a battle ----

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
    way_.Stop();
    returning_.Stop();
    ShowSearch(false);
    LeaveRoom();
}

/// Ends the search because of an error, and tells the player.
void MatchingFlow::Fail()
{
    if (doBattleStart)
        return;
    TellFailure();
    Cancel();
    onFailed();
}
