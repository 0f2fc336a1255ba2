#include "battle/net/basenetconnection.h"

#include "battle/flow/gameinfo.h"
#include "battle/net/comeback.h"
#include "battle/net/connectiontomaster.h"
#include "battle/net/kelfargs.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/device/zephykutil.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/rooms/roomplayer.h"
#include "data/texts/language.h"
#include "net/socketserver.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(M::Network::BaseNetConnection, autoConnect)
REMOTE(M::Network::BaseNetConnection, RumqRPC_OnEventCall, Master, int16_t)

using Keelhall::MasterServer::ConnectionToMaster;
using Keelhall::MasterServer::KelfDictKeys;
using M::Battle::GameInfo;

namespace M::Network {

namespace {

// All times are in seconds.
constexpr double firstPause = 1, longestPause = 8; // between two attempts to connect, or to get a battle server
constexpr double comingLimit = 30; // for a started battle server to enter the room
constexpr double heroLimit = 10; // for the game server's answer about a player's hero
constexpr double longestBlock = 45; // for which a room's master can block the other players' screens

}

BaseNetConnection::BaseNetConnection()
    : rooms(world.Get<Rooms>())
{
}

void BaseNetConnection::OnDestroy() { TipPort::ViewUnblock(*this); }

void BaseNetConnection::Go(Routine way)
{
    way_.Stop();
    way_ = {};
    const RoutineHandle begun = Start(std::move(way));
    if (!way_.Running()) // The routine may have called Go itself, which has stored its successor in `way_` already.
        way_ = begun;
}

// ---- The connection ----

/// Connects to the room server, and after a failure tries again at growing intervals. Without a connection to the game server it doesn't
/// try: the account may be in use on another device, which would lose its rooms. While a battle is loaded, other code reconnects.
void BaseNetConnection::OnAfterFrame()
{
    const double now = world.clock.RealNow();
    if (isBlocked_ && !IsBeginning() && now > blockedUntil_)
        UnblockScreen();
    isCalled_ &= IsAwaited();
    if (GameInfo::isLoadFight() || !isCalled_)
        untilLoaded_ = {};
    if (rooms.IsInRoom() && room_ != rooms.Current()->name)
        room_ = rooms.Current()->name;
    if (!autoConnect || returning_.Running() || GameInfo::isLoadFight() || !SocketServer::connected() || rooms.IsOffline()
        || !M_Utility::isReadyToConnect() || now < nextConnect_)
        return;
    nextConnect_ = now + connectPause_;
    connectPause_ = std::min(2 * connectPause_, longestPause);
    DialRooms();
}

/// Called when the room server has been reached: sets the keys that describe this player, and joins the screen's lobby.
void BaseNetConnection::OnServerReached()
{
    connectPause_ = firstPause;
    if (returning_.Running())
        return;
    DropOthers();
    SetRoomnetPlayerInfo();
    if (!rooms.IsOffline())
        rooms.JoinLobby(typedLobby());
}

/// Tells the player why the room server refuses this client, such as an outdated version. Since the client goes on trying, the message
/// appears once a minute at most.
void BaseNetConnection::OnRefused(const std::string& why)
{
    constexpr double pause = 60;
    const double now = world.clock.RealNow();
    if (now < nextWarning_)
        return;
    nextWarning_ = now + pause;
    spdlog::error("the room server refuses this game: {}", why);
    TipPort::ViewSys(M::Language::DebugGet("rooms/refused"));
}

/// Called when the connection is lost. If a battle with others was about to begin, tries to return to the room.
void BaseNetConnection::OnDisconnected(const std::string&)
{
    if (returning_.Running()) // ReturnToRoom connects again.
        return;
    const std::string room = std::exchange(room_, "");
    BaseNetConnection::OnRoomLeft();
    if (!room.empty() && IsAwaited())
        returning_ = Start(ReturnToRoom(room));
}

/// Blocks the screen and tries to return to the room after the connection was lost. If that fails, the next connection leads to the lobby.
Routine BaseNetConnection::ReturnToRoom(std::string room)
{
    BlockScreen();
    const auto result = New<Comeback>();
    co_await ComeBack(std::move(room), result);
    if (!result->isBack)
        UnblockScreen();
}

void BaseNetConnection::HearLater()
{
    if (IsBeginning() && isCalled_ && M_Utility::GetNetPlayerProperties(rooms.Master(), ConstUtility::NETPLAYERGETNETALLINFO, false))
        // The battle server has stopped waiting for players, so the battle's messages may arrive before its scene is loaded here.
        untilLoaded_ = rooms.Pause(*this);
}

void BaseNetConnection::OnRoomLeft()
{
    room_.clear();
    isRequestSpawn = false;
    ++spawnRequest_;
    nextSpawn_ = 0;
    spawnPause_ = firstPause;
    blockedUntil_ = -1;
    UnblockScreen();
}

/// Stores the rooms that can be joined.
void BaseNetConnection::OnRoomList(const std::vector<room::Listing>& changed)
{
    roomList.clear();
    std::ranges::copy_if(changed, std::back_inserter(roomList),
        [](const room::Listing& room) { return room.members > 0 && room.isVisible && room.isOpen && !room.isGone; });
}

void BaseNetConnection::SetNetRoomViewID() { M_Utility::SetRoomnetViewId(*View(), ConstUtility::NETROOMMASTERVIEWID); }

void BaseNetConnection::SetRoomnetPlayerInfo()
{
    const std::vector<std::string> nothing;
    RoomPlayer::SetOwn(rooms, "",
        RoomPlayer::Join({ { { ConstUtility::NETPLAYERCAMP, 0 }, { ConstUtility::NETPLAYERPLAYERS, nothing },
                               { ConstUtility::NETPLAYERDRESS, nothing } },
            RoomPlayer::Flags(/*isReady=*/false),
            { { ConstUtility::NETPLAYERHEROID, std::vector { -1 } }, { ConstUtility::NETPLAYERHERONAME, std::vector { std::string() } } },
            RoomPlayer::Person(/*uid=*/0, "") }));
}

std::vector<Ptr<room::Player>> BaseNetConnection::Others() const
{
    std::vector<Ptr<room::Player>> others;
    std::ranges::copy_if(rooms.Members(), std::back_inserter(others),
        [](const Ptr<room::Player>& player) { return !player->isMe && player->user != room::BattleServerUser; });
    return others;
}

size_t BaseNetConnection::Present() const
{
    return size_t(std::ranges::count_if(rooms.Members(), [](const Ptr<room::Player>& player) { return !player->isAway; }));
}

bool BaseNetConnection::IsBeginning() const { return rooms.Master() && rooms.Master()->user == room::BattleServerUser; }

void BaseNetConnection::DropOthers()
{
    for (const Ptr<room::Player>& player : std::vector(rooms.Members())) {
        if (!player->isMe)
            rooms.DropLocal(player->number);
    }
}

void BaseNetConnection::OnPlayerProperties(const Ptr<room::Player>&, const room::Keys& changed)
{
    hasNewHeroes_ |= changed.Has(ConstUtility::NETPLAYERHEROID);
}

/// Returns a function that tells whether the player is still in the present room.
std::function<bool()> BaseNetConnection::StaysInRoom() const
{
    const auto name = [&rooms = rooms] { return rooms.IsInRoom() ? rooms.Current()->name : std::string(); };
    return [name, before = name()] { return name() == before; };
}

// A member who has changed the hero notifies the room's master. The master then sets a new time stamp in the room's keys, and all clients
// redraw their page.
bool BaseNetConnection::MustRenewMembers(size_t present, size_t& shown, std::string& shownTime)
{
    constexpr double pause = 0.5;
    const double now = world.clock.RealNow();
    if (now < nextRenewal_)
        return false;
    if (std::exchange(hasNewHeroes_, false) && rooms.IsMaster())
        M_Utility::SetNetRoomProperties({ { ConstUtility::TEAMBOSSCHANGEHEROTIME, fmt::format("{:.3f}", rooms.Time()) } });
    const auto changed = M_Utility::GetNetRoomProperties<std::string>(ConstUtility::TEAMBOSSCHANGEHEROTIME);
    if (!std::exchange(hasNewMembers_, false) && present == shown && changed == shownTime)
        return false;
    shown = present;
    shownTime = changed;
    nextRenewal_ = now + pause;
    return true;
}

// ---- The battle server ----

void BaseNetConnection::DisconnectedSpawner()
{
    if (const Ref<ConnectionToMaster> connection = ConnectionToMaster::I())
        connection->Disconnect();
}

void BaseNetConnection::RequestSpawn(
    std::map<std::string, std::string> options, std::string region, MasterConnection::Spawned callback, int32_t timeOut)
{
    Start(IERequestSpawn(std::move(options), std::move(region), std::move(callback), timeOut));
}

/// Connects to the master server, and requests a battle server there.
Routine BaseNetConnection::IERequestSpawn(
    std::map<std::string, std::string> options, std::string region, MasterConnection::Spawned callback, int32_t timeOut)
{
    constexpr int32_t usual = 60;
    const double start = world.clock.RealNow();
    const int32_t limit = timeOut < 1 ? usual : timeOut;
    Ref<ConnectionToMaster> connection = ConnectionToMaster::I();
    if (!connection)
        connection = world.Create("ConnectionToMaster")->Add<ConnectionToMaster>(); // never destroyed
    connection->ServerIp = GlobalData::I()->masterIP();
    connection->ServerPort = GlobalData::I()->masterPort();
    connection->ConnectToServer();
    MasterConnection& line = connection->GetConnection();
    while (!line.IsConnected() && world.clock.RealNow() - start < limit)
        co_await NextFrame();
    if (line.IsConnected())
        line.RequestSpawn(options, region, callback, limit);
    else
        callback(nullptr, "ConnectionToMaster is Time Out");
}

void BaseNetConnection::CallBattleServer(bool blocksAll)
{
    const double now = world.clock.RealNow();
    if (isRequestSpawn) {
        if (now > spawnDue_)
            SpawnFailed("the battle server didn't come");
        return;
    }
    if (now < nextSpawn_)
        return;
    isRequestSpawn = true;
    spawnDue_ = now + comingLimit;
    if (blocksAll)
        PageView()->Call(To::All, "RumqRPC_OnEventCall", int16_t(1)); // 1 blocks the members' screens
    const GlobalData& settings = *GlobalData::I();
    const std::map<std::string, std::string> options {
        { std::string(KelfDictKeys::RoomnetMasterIP), settings.roomnetLocalIP() },
        { std::string(KelfDictKeys::RoomnetMasterPort), std::to_string(settings.roomnetPort()) },
        { std::string(KelfDictKeys::RoomnetAppId), settings.roomnetAppId() },
        { std::string(KelfDictKeys::RoomnetGameVersion), ZephykUtil::GetVersionCode() },
        { std::string(KelfDictKeys::LobbyName), rooms.Lobby().name },
        { std::string(KelfDictKeys::RoomnetLobbyTyped), std::to_string(rooms.Lobby().type) },
        { std::string(KelfDictKeys::RoomnetRoomName), rooms.Current()->name },
        { std::string(KelfDictKeys::ApiIP), settings.appLocalIp() },
        { std::string(KelfDictKeys::ApiPort), std::to_string(settings.appPort()) },
    };
    constexpr int32_t timeOut = 5;
    RequestSpawn(
        options, "",
        [self = Ref<BaseNetConnection>(*this), number = ++spawnRequest_](const auto& controller, const std::string& error) {
            if (!self || self->spawnRequest_ != number)
                return;
            if (controller && error.empty())
                spdlog::info("服务器开房成功！！！"); // "the server has opened the room"
            else
                self->SpawnFailed(error);
        },
        timeOut);
}

/// Called when no battle server comes. The next request follows after a pause, which grows with each failure.
void BaseNetConnection::SpawnFailed(const std::string& why)
{
    spdlog::error("请求服务器开房返回 :requestController:::      errorMsg:::{} (no battle server came)", why);
    ++spawnRequest_;
    isRequestSpawn = false;
    nextSpawn_ = world.clock.RealNow() + spawnPause_;
    spawnPause_ = std::min(2 * spawnPause_, longestPause);
    if (rooms.IsInRoom() && rooms.IsMaster())
        PageView()->Call(To::All, "RumqRPC_OnEventCall", int16_t(2)); // 2 unblocks the screens again
}

/// Blocks the screen while a battle server is requested. In one room that lasts `longestBlock` seconds at most, since a cheat who leads the
/// room may never unblock the others. Once a battle server leads the room, there is no limit.
void BaseNetConnection::BlockScreen()
{
    const double now = world.clock.RealNow();
    if (blockedUntil_ < 0)
        blockedUntil_ = now + longestBlock;
    if (now > blockedUntil_ || !object->ActiveInScene())
        return;
    isBlocked_ = true;
    TipPort::ViewBlock(*this);
}

void BaseNetConnection::UnblockScreen()
{
    isBlocked_ = false;
    TipPort::ViewUnblock(*this);
}

void BaseNetConnection::RumqRPC_OnEventCall(int16_t code)
{
    if (code == 1)
        BlockScreen();
    else if (code == 2) {
        UnblockScreen();
        // `true`: the same message isn't shown again within two seconds.
        TipPort::ViewSys(M::Language::DebugGet("rooms/noserver"), /*isWait=*/true);
        OnServersBusy();
    }
}

// ---- The start of the battle ----

void BaseNetConnection::CloseRoom()
{
    if (!rooms.IsMaster())
        return;
    room::Options closed = rooms.Current()->options;
    closed.isOpen = false;
    rooms.SetOptions(closed);
}

Routine BaseNetConnection::FetchHeroes(Ptr<Fetched> result, std::vector<Ptr<room::Player>> players, int32_t type)
{
    constexpr size_t most = 3;
    for (const Ptr<room::Player>& player : players) {
        // The room server has verified this user id. The player's keys may contain anything.
        const int32_t uid = values::ParseInt(player->user);
        auto heroes = M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERHEROID, std::vector<int32_t>());
        heroes.resize(std::min(heroes.size(), most));
        for (size_t i = 0; i < heroes.size(); ++i) {
            const auto isThere = New<bool>(false), isRefused = New<bool>(false);
            OtherHeroes::GetFighertUserPets(
                uid, heroes[i],
                [self = Ref<BaseNetConnection>(*this), player, i, isThere, stays = StaysInRoom()](const Ptr<User_pet>& hero) {
                    if (!self || *isThere || !stays())
                        return;
                    hero->setUserName(M_Utility::GetNetPlayerProperties<std::string>(player, ConstUtility::NETPLAYERNAME));
                    GameInfo::SetNetUserPet(player->number, int32_t(i), hero);
                    self->OnHeroFetched(hero, player);
                    *isThere = true;
                },
                [isRefused](const std::string&) { *isRefused = true; }, type);
            // The battle server removes each player whose hero is missing, and the others fight without that player.
            const auto hasLeft = [this, player] { return !player->isMe && !rooms.Find(player->number); };
            const double due = world.clock.RealNow() + heroLimit;
            while (!*isThere && !hasLeft() && !(*isRefused && player->isMe) && world.clock.RealNow() < due)
                co_await NextFrame();
            if (!*isThere && hasLeft())
                break;
            if (!*isThere) {
                result->failed = true;
                co_return;
            }
        }
    }
}

Routine BaseNetConnection::MeetOthers(Ptr<Fetched> result, int32_t type)
{
    constexpr size_t needed = 3; // two players and the battle server
    constexpr float longest = 30;
    const double due = world.clock.RealNow() + longest;
    const auto stays = StaysInRoom();
    isCalled_ = true;
    HearLater();
    do {
        *result = {};
        co_await FetchHeroes(result, Others(), type);
        result->isAlone = rooms.Members().size() < needed;
        if (!result->failed && !result->isAlone) // From now on, a player who leaves has lost the match.
            // sets this player's flag, and waits until everybody in the room has set theirs
            co_await M_Utility::WaitWhileRoomnetPlayer(ConstUtility::NETPLAYERGETNETALLINFO, /*ready=*/true, /*notReady=*/false, longest);
        // A failure may only mean that the game server is slow, so the loop tries again until `due`.
        if (stays() && (!result->failed || world.clock.RealNow() > due))
            co_return;
        co_await returning_;
    } while (stays());
    result->failed = true;
}

void BaseNetConnection::TellFailure()
{
    TipPort::ViewUnblock(*this);
    TipPort::ViewSys(M::Language::DebugGet(22012)); // "The connection to the other players was lost."
}

}
