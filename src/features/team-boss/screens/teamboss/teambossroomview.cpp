#include "features/team-boss/screens/teamboss/teambossroomview.h"

#include "battle/modes/room/roombattle.h"
#include "battle/net/comeback.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/rooms/roomplayer.h"
#include "data/team-boss/autojoinpk.h"
#include "data/team-boss/teambossteams.h"
#include "data/texts/language.h"
#include "features/team-boss/screens/teaching/teambossteach.h"
#include "features/team-boss/screens/teamboss/invitation.h"
#include "features/team-boss/screens/teamboss/roomcell.h"
#include "features/team-boss/screens/teamboss/teambosscallfriend.h"
#include "features/team-boss/screens/teamboss/teambossroominfo.h"
#include "features/team-boss/screens/teamboss/teambossv2.h"
#include "net/request.h"
#include "platform/guid.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/playericons.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(TeamBossRoomView, tbView, btnRefresh, btnCreate, btnTellAll, btnRobots, _roomHardInfo, txt_info, noListObj, _MainRoomViewObj,
    _RoomInfoView, callFriend, _PlayerInfoPanel, lesson, pipeiTeach, templetCell, onClickRefresh, onClickCreate, SendWorld,
    B_InTheRoom_ReadyOrCancel, OfflineModeModel, ClossRoomInfoView, updateTime, back, OnClickBack, OnClickHelp)
REMOTE(TeamBossRoomView, BattleStart, Master)

using M::Language;
using Const = ConstUtility;

namespace {

const User& Me() { return *DataPort::user->data; }

/// Detects when somebody floods the player's rooms. With a dozen accounts, a cheat can take each free place in all listed rooms, so that
/// friends can't play together. A player who had to remove several others within a minute therefore opens hidden rooms for some time, which
/// only invited players can enter.
struct Crowd {
    /// Stores that this user was removed, and returns whether too many were removed lately. The same user counts only once.
    bool Grows(const std::string& user, double now)
    {
        constexpr size_t several = 3;
        constexpr double soon = 60, hiding = 600;
        std::erase_if(removed, [now](const auto& each) { return now - each.second > soon; });
        removed[user] = now;
        if (removed.size() >= several)
            until = now + hiding;
        return removed.size() >= several;
    }

    std::map<std::string, double> removed; // when each user was removed, by user id
    double until = 0;
};
Crowd crowd;
const bool forgets = DataPort::OfAccount([] { crowd = {}; });

}

void TeamBossRoomView::setData(Ptr<TeamBossSelectCellVO> choice)
{
    const bool isOther = vo && choice && vo->vo->id != choice->vo->id;
    vo = std::move(choice);
    SetRoomPitcure(vo);
    if (!isOther || !object->Active())
        return;
    dataList.clear(); // The old rows are rooms of another boss.
    if (rooms.IsInLobby())
        rooms.JoinLobby(typedLobby());
    RefreshRoomList();
}

void TeamBossRoomView::SetRoomPitcure(const Ptr<TeamBossSelectCellVO>& choice) { templetCell->Data(choice); }

void TeamBossRoomView::OnClickHelp() { TipPort::ViewExplain(43); } // 43 is the explanation of team bosses

/// A lobby of type 0 sends the list of its rooms.
room::Lobby TeamBossRoomView::typedLobby() const { return { "TeamBoss" + GlobalData::I()->roomnetPVELobby(), 0 }; }

void TeamBossRoomView::SetNetRoomViewID()
{
    BaseNetConnection::SetNetRoomViewID();
    RoomBattle::ListenToServer();
}

/// Describes the player to the other members of the room.
void TeamBossRoomView::SetRoomnetPlayerInfo()
{
    RoomPlayer::SetOwn(rooms, Me().name,
        RoomPlayer::Join(
            { { { Const::NETPLAYERCAMP, 0 }, { Const::NETPLAYERPOSITION, 1 }, { Const::NETPLAYERREADYTOBEGINTEAMBOSS, false } },
                RoomPlayer::Hero(*mainRole), RoomPlayer::Card(*mainRole), RoomPlayer::Flags(/*isReady=*/false),
                RoomPlayer::Person(Me().uid, Me().name) }));
}

// ---- The page is shown and hidden ----

void TeamBossRoomView::OnEnable()
{
    const auto placed = DataPort::pet->GetUserPetsInPosition(FormationType::TEAM_BOSS);
    mainRole = placed.empty() ? DataPort::pet->GetRoleMain() : placed.front();
    SetNetRoomViewID();
    RoomBattle::OnServerCall().Remove(*this, &TeamBossRoomView::BattleStartC);
    RoomBattle::OnServerCall().Add(*this, &TeamBossRoomView::BattleStartC);
    rooms.Me()->user = std::to_string(Me().uid);
    CancelLater();
    Repeat(0, 1, "updateTime");
    Init();
}

void TeamBossRoomView::OnDisable()
{
    CancelLater();
    returning_.Stop();
    RoomBattle::OnServerCall().Remove(*this, &TeamBossRoomView::BattleStartC);
}

void TeamBossRoomView::OnDestroy()
{
    if (!doBattleStart)
        rooms.Disconnect(Leaving::ForGood);
    BaseNetConnection::OnDestroy();
}

/// Returns whether the player meets other players. Beginners fight beside robots instead, and so does everybody while the settings force
/// offline mode. An invitation always leads to other players.
bool TeamBossRoomView::PlaysOnline() const
{
    return (autoJoin_ || MainController::TeamBossRobotLV < Me().lv) && !GlobalData::I()->netGameTeamBoss_OfflineMode;
}

bool TeamBossRoomView::IsUnreachable() const
{
    constexpr double patience = 10;
    return PlaysOnline() && world.clock.RealNow() - lobbySeenAt_ > patience;
}

/// Resets the page and connects to the room server, or plays offline if there is none.
void TeamBossRoomView::Init()
{
    lobbySeenAt_ = world.clock.RealNow();
    ownRoom_.clear();
    TipPort::ViewUnblock(*this);
    _PlayerInfoPanel->Closs();
    doBattleStart = false;
    phase_ = Phase::Listing;
    autoConnect = true;
    dataList.clear();
    RefreshRoomList();
    ShowPhase();
    DisconnectedSpawner();
    if (!PlaysOnline()) {
        rooms.PlayOffline();
        OnLobbyJoined();
    } else if (rooms.IsOffline()) {
        rooms.Disconnect(Leaving::ForGood); // OnAfterFrame connects to the room server again.
    } else if (rooms.IsConnected()) {
        OnServerReached();
    }
}

void TeamBossRoomView::ShowLesson()
{
    lesson->Shown(true);
    pipeiTeach->tbrv = *this;
    pipeiTeach->SetData(vo);
}

void TeamBossRoomView::Closs(bool staysConnected)
{
    CloseLesson();
    autoJoin_ = false;
    if (!staysConnected && !doBattleStart) {
        Quit();
        rooms.Disconnect(Leaving::ForGood);
    }
    _PlayerInfoPanel->Closs();
}

/// Shows the list of rooms or the inside of the player's room, and the buttons that can be used there. Called each frame, since these also
/// depend on the team and the connection: without the room server, the player can still open a room on this client and fight beside robots,
/// even while another one waits for the server.
void TeamBossRoomView::ShowPhase()
{
    const bool isListing = phase_ == Phase::Listing, begins = phase_ == Phase::Beginning;
    const bool isOpening = isListing && way_.Running() && !IsUnreachable();
    const bool canOpen = isListing && !isOpening && (rooms.IsConnected() || IsUnreachable());
    _MainRoomViewObj->Shown(isListing);
    _RoomInfoView->object->Active(!isListing);
    // The list is empty until the lobby has answered. So "No team is waiting" is shown only after that, or without the room server.
    const bool isListKnown = rooms.IsInLobby() || rooms.IsOffline() || IsUnreachable();
    noListObj->Shown(isListKnown && tbView->Rows().empty());
    txt_info->text = Language::DebugGet(begins ? 25001 : 24013); // "The team sets out.", "Join a team, or open a room of your own."
    // "It begins…", "Your room is open", "One moment…", "Open a room"
    btnCreate->text = Language::DebugGet(begins ? 14031 : !isListing ? 14028 : isOpening ? 14034 : 14027);
    btnCreate->touch = canOpen ? Touchable::On : Touchable::Off;
    btnCreate->grey = !canOpen;
    constexpr size_t servers = 1; // one place is reserved for the battle server
    const bool isGathering = phase_ == Phase::Gathering;
    btnTellAll->Shown(isGathering && rooms.IsMaster() && rooms.HasPlaceFor("", servers));
    btnRobots->Shown(isGathering && !rooms.IsOffline() && Present() == 1);
}

// ---- Events of the room service ----

/// If the lobby has rooms, OnRoomList is called next. Does nothing in a room, which the player may have entered just after pressing
/// "Refresh".
void TeamBossRoomView::OnLobbyJoined()
{
    if (rooms.IsInRoom())
        return;
    phase_ = Phase::Listing;
    if (!ownRoom_.empty()) // The room server keeps the player's place there for a minute.
        rooms.Join(ownRoom_);
    dataList.clear();
    RefreshRoomList();
}

/// Updates the changed rooms. Rooms that can't be joined any more disappear from the list.
void TeamBossRoomView::OnRoomList(const std::vector<room::Listing>& changed)
{
    BaseNetConnection::OnRoomList(changed);
    for (const room::Listing& room : changed)
        if (std::ranges::none_of(roomList, [&](const auto& open) { return open.name == room.name; }))
            std::erase_if(dataList, [&](const auto& listed) { return listed.name == room.name; });
    for (const room::Listing& room : roomList) {
        const auto listed = std::ranges::find(dataList, room.name, &room::Listing::name);
        const room::Value* boss = room.keys.Find(Const::NETROOMSCENEDATA);
        if (listed != dataList.end())
            *listed = room;
        else if (boss && boss->As(std::string()) == std::to_string(vo->vo->id))
            dataList.push_back(room);
    }
    RefreshRoomList();
}

/// Fills the list of rooms. A player who has accepted an invitation joins that room.
void TeamBossRoomView::RefreshRoomList()
{
    std::vector<Ptr<RoomCellVO>> rows;
    for (const room::Listing& room : dataList)
        rows.push_back(New<RoomCellVO>(RoomCellVO { room, vo }));
    tbView->Rows(rows);
    if (!rooms.IsInLobby() || !std::exchange(autoJoin_, false))
        return;
    JoinInvited();
}

/// Joins the room of an accepted invitation. A player without an attempt left may buy one first.
void TeamBossRoomView::JoinInvited()
{
    const auto join = [self = Ref<TeamBossRoomView>(*this), room = autoJoinPk::TagetRoomName] {
        if (self && self->object->Active() && !self->rooms.IsInRoom())
            self->rooms.Join(room);
    };
    if (TeamBosses::HasAttempt(*vo->vo, join))
        join();
    else
        autoJoinPk::End();
}

void TeamBossRoomView::AutoJoinRoom(const std::string& room, Ptr<TeamBossSelectCellVO> choice)
{
    setData(std::move(choice));
    autoJoinPk::TagetRoomName = room;
    JoinInvited();
}

/// Shows the inside of the room, unless its team's battle is over already. If the battle has only begun while the connection was lost, the
/// room server repeats the calls that lead there.
void TeamBossRoomView::OnRoomJoined()
{
    BaseNetConnection::OnRoomJoined();
    _PlayerCount = 0;
    if (returning_.Running()) // The client has returned to a team whose battle is beginning.
        return;
    constexpr int32_t over = -1;
    if (M_Utility::GetNetRoomProperties(Const::NETROOMGAMESTATE, 0) == over) {
        TipPort::ViewSys(Language::DebugGet(14030)); // "Nobody can join that room any more."
        return ClossRoomInfoView();
    }
    ownRoom_ = rooms.IsOffline() ? "" : rooms.Current()->name;
    phase_ = Phase::Gathering;
    ShowPhase(); // At the end of the frame, the room's inside would be drawn before its parts have started, with the small chat unfolded.
    Request("TeamBoss.readyFight").Quietly().Send(*this, [](TeamBossRoomView& page, const json::object& reply) {
        page.callFriend->SetData(page.vo->vo, reply);
    });
}

void TeamBossRoomView::OnJoinFailed(room::Refusal)
{
    ownRoom_.clear();
    autoJoinPk::End();
    TipPort::ViewSys(Language::DebugGet(14030)); // "Nobody can join that room any more."
    RefreshRoomList();
}

/// Shows the list of rooms again. A player who leaves on purpose sees it already; any other one was removed.
void TeamBossRoomView::OnRoomLeft()
{
    BaseNetConnection::OnRoomLeft();
    if (std::exchange(phase_, Phase::Listing) != Phase::Listing)
        TipPort::ViewSys(Language::DebugGet("rooms/removed"));
    ownRoom_.clear();
    _PlayerCount = 0;
    DisconnectedSpawner();
}

/// Called when the connection is lost. `ownRoom_` is kept, so that the next connection leads back there, or one after it.
void TeamBossRoomView::OnDisconnected(const std::string& why)
{
    BaseNetConnection::OnDisconnected(why);
    if (!returning_.Running() && phase_ != Phase::GoingOffline)
        phase_ = Phase::Listing;
    DisconnectedSpawner();
}

/// Called each frame: watches the connection and the start of a battle, and shows what has changed.
void TeamBossRoomView::OnAfterFrame()
{
    BaseNetConnection::OnAfterFrame();
    if (rooms.IsInLobby() || rooms.IsInRoom())
        lobbySeenAt_ = world.clock.RealNow();
    WatchStart();
    ShowPhase();
    if (rooms.IsInRoom() && !IsBeginning() && MustRenewMembers(Present(), _PlayerCount, Changetime))
        _RoomInfoView->UpdataMatchPanel();
}

// ---- A new room ----

void TeamBossRoomView::onClickRefresh()
{
    if (rooms.IsInRoom())
        return TipPort::ViewSys(Language::DebugGet(14032)); // "Leave your room first."
    if (rooms.IsConnected() && !rooms.IsOffline())
        rooms.JoinLobby(typedLobby()); // joining the lobby again makes the room server send the whole list
    RefreshRoomList();
}

void TeamBossRoomView::onClickCreate()
{
    if (!TeamBosses::IsOpen(*vo->vo))
        return;
    if (PlaysOnline() && !IsUnreachable()) {
        autoConnect = true;
        if (rooms.IsOffline())
            rooms.Disconnect(Leaving::ForGood);
        return ClickCreateRoom();
    }
    autoConnect = false;
    Go(IEOfflineModeWaiteDisconnectCreateRoom());
}

/// Opens a room that exists only on this client, once the connection to the room server is closed.
Routine TeamBossRoomView::IEOfflineModeWaiteDisconnectCreateRoom()
{
    constexpr double pause = 0.1;
    ownRoom_.clear();
    while (!rooms.IsOffline() && !rooms.CanConnect()) {
        rooms.Disconnect(Leaving::ForGood);
        co_await Seconds(pause);
    }
    rooms.PlayOffline();
    OnLobbyJoined();
    ClickCreateRoom();
}

/// Opens a room as soon as the client is in the lobby, if the player has an attempt left.
void TeamBossRoomView::ClickCreateRoom()
{
    if (!TeamBosses::HasAttempt(*vo->vo))
        return;
    dataList.clear();
    Go(IEWaiteCreateRoom());
}

/// Opens a room as soon as the client is in the lobby, and waits for it. A room that exists only on this client is filled with robots.
Routine TeamBossRoomView::IEWaiteCreateRoom()
{
    while (!(rooms.IsOffline() || rooms.IsInLobby()))
        co_await NextFrame();
    co_await Over(CreateRoom());
    if (rooms.IsOffline())
        AddRobots();
}

/// Requests a room for the chosen boss. One more place than players is needed online, for the battle server.
room::Request TeamBossRoomView::CreateRoom()
{
    const std::vector<int32_t> numbers;
    const std::string boss = std::to_string(vo->vo->id);
    room::Plan plan;
    plan.options = { .places = uint8_t(TeamBosses::Places + (rooms.IsOffline() ? 0 : 1)),
        .isVisible = crowd.until < world.clock.RealNow(),
        .keepsAway = M::Network::absenceLimit,
        .listed = { Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMSCENEDATA } };
    // NetRoomCampScore: how many more deaths each side can have before it loses
    plan.keys = { { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_PVE }, { Const::NETROOMINGAMEVIEWID, numbers },
        { Const::NETROOMPLAYERS, "" }, { Const::NETROOMSCENEDATA, boss }, { Const::NETROOMPLAYERINFO, std::vector<std::string>() },
        { Const::NetRoomCampScore1, 100 }, { Const::NetRoomCampScore2, 100 }, { Const::NETROOMGAMESTATE, 0 },
        { Const::NETROOMWINNER, numbers }, { Const::NETROOMLOSSER, numbers }, { Const::NETROOMMASTERUID, 0 } };
    plan.lobby = typedLobby();
    if (!rooms.IsOffline())
        plan.expected = { Const::MASTERUID };
    DropOthers();
    // A random part, since others could guess a name that consists only of boss, player and time.
    const std::string secret = NewGuid().substr(0, 8);
    return rooms.Create(fmt::format("{}_{}_{}{}", boss, RoomPlayer::WithoutCommas(Me().name), rooms.Stamp(), secret), plan);
}

// ---- In a room ----

// Whoever removes many players within a short time gets a room that isn't listed. Otherwise strangers would only join it again.
void TeamBossRoomView::KictOut(int32_t uid)
{
    for (const Ptr<room::Player>& player : Others()) {
        if (player->user != std::to_string(uid) || !rooms.IsMaster() || rooms.IsOffline())
            continue;
        rooms.Remove(*player);
        if (crowd.Grows(player->user, world.clock.RealNow()))
            TipPort::ViewSys(Language::DebugGet("rooms/hidden"));
    }
}

/// Stops what leads the player into a room or a battle, and back there after a lost connection. To be called before the client leaves the
/// room, as OnRoomLeft would otherwise tell the player of a removal.
void TeamBossRoomView::Quit()
{
    way_.Stop();
    returning_.Stop();
    phase_ = Phase::Listing;
    ownRoom_.clear();
}

void TeamBossRoomView::ClossRoomInfoView()
{
    if (doBattleStart)
        return;
    Quit();
    if (rooms.IsOffline() && PlaysOnline()) {
        autoConnect = true; // connects to the room server, where other players are
        rooms.Disconnect(Leaving::ForGood);
    } else {
        autoConnect |= PlaysOnline(); // false if the page was just changing to a team of robots
        rooms.Leave(Leaving::ForGood);
    }
}

void TeamBossRoomView::updateRoomInfo()
{
    // "Difficulty: {0}"
    _roomHardInfo->text = fmt::format("<color=yellow>{}</color>", Language::DebugGet(14033, { TeamBosses::DifficultyName(vo->vo->type) }));
}

void TeamBossRoomView::updateTime() { TeamBossInvitation::ShowWait(*btnTellAll); }

void TeamBossRoomView::SendWorld()
{
    const bool canJoin = !GlobalData::I()->netGameTeamBoss_OfflineMode && !rooms.IsOffline();
    TeamBossInvitation::Send(*btnTellAll, *vo->vo, canJoin);
}
