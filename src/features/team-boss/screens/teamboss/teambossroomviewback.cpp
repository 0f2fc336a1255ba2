#include "features/team-boss/screens/teamboss/teambossroomviewback.h"

#include "battle/flow/gameinfo.h"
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
#include "features/team-boss/screens/teamboss/invitation.h"
#include "features/team-boss/screens/teamboss/roomcell.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/playericons.h"

DESCRIBE(TeamBossRoomView_Back, tbView, btnRefresh, btnCreate, btnTellAll, btnBegin, btnKickOut, noListObj, _PlayerInfoPanel,
    onClickRefresh, onClickCreate, SendWorld, B_InTheRoom_ReadyOrCancel, B_RumqRPC_KictOut, updateTime)
REMOTE(TeamBossRoomView_Back, RefreshPlayerInfo, Master)
REMOTE(TeamBossRoomView_Back, BattleStart, Master)
REMOTE(TeamBossRoomView_Back, RumqRPC_DisRoom, Master)
REMOTE(TeamBossRoomView_Back, RumqRPC_KictOut, Master)

using M::Language;
using M::Battle::GameInfo;
using Const = ConstUtility;

namespace {

const User& Me() { return *DataPort::user->data; }

/// Describes a member for the public list of rooms: face, level, the hero's row, user id and name.
std::string LineOf(const Ptr<room::Player>& player)
{
    const auto text = [&](const char* key) { return M_Utility::GetNetPlayerProperties<std::string>(player, key); };
    const auto heroes = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERHEROID, std::vector<int32_t>());
    return fmt::format("{},{},{},{},{}", text(Const::NETPLAYERICON), text(Const::NETPLAYERLV), heroes.empty() ? 0 : heroes.front(),
        M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERUID, 0), RoomPlayer::WithoutCommas(text(Const::NETPLAYERNAME)));
}

}

room::Lobby TeamBossRoomView_Back::typedLobby() const { return { "TeamBoss" + GlobalData::I()->roomnetPVELobby(), 0 }; }

void TeamBossRoomView_Back::SetNetRoomViewID()
{
    BaseNetConnection::SetNetRoomViewID();
    RoomBattle::ListenToServer();
}

/// Describes the player to the other members of the room.
void TeamBossRoomView_Back::SetRoomnetPlayerInfo()
{
    room::Keys hero = RoomPlayer::Hero(*mainRole);
    for (const char* unused : { Const::NETPLAYERPID, Const::NETPLAYERGROW, Const::NETPLAYERUPGRADE })
        hero.Remove(unused);
    RoomPlayer::SetOwn(rooms, Me().name,
        RoomPlayer::Join(
            { { { Const::NETPLAYERCAMP, 0 }, { Const::NETPLAYERPOSITION, 1 }, { Const::NETPLAYERREADYTOBEGINTEAMBOSS, false },
                  { Const::NETPLAYERICON, DataPort::pet->getMainRoleHeadIconName() }, { Const::NETPLAYERLV, std::to_string(Me().lv) } },
                hero, RoomPlayer::Flags(/*isReady=*/false), RoomPlayer::Person(Me().uid, Me().name) }));
}

// ---- The page is shown and hidden ----

void TeamBossRoomView_Back::OnEnable()
{
    mainRole = DataPort::pet->GetRoleMain();
    SetNetRoomViewID();
}

void TeamBossRoomView_Back::OnStart()
{
    if (!vo)
        setData(New<TeamBossSelectCellVO>(TeamBosses::OfType(1))); // the easiest boss
    RoomBattle::OnServerCall().Add(*this, &TeamBossRoomView_Back::BattleStartC);
    rooms.Me()->user = std::to_string(Me().uid);
    Repeat(0, 1, "updateTime");
    Init();
    if (rooms.IsConnected())
        rooms.Disconnect(Leaving::ForGood); // OnAfterFrame connects again.
}

void TeamBossRoomView_Back::Init()
{
    TipPort::ViewUnblock(*this);
    _PlayerInfoPanel->Closs();
    btnTellAll->Shown(false);
    IsBattleStart = false;
    ShowCreate(14027, /*canCreate=*/false); // "Open a room"
    ShowRooms();
}

void TeamBossRoomView_Back::OnDestroy()
{
    RoomBattle::OnServerCall().Remove(*this, &TeamBossRoomView_Back::BattleStartC);
    CancelLater();
    if (!GameInfo::isLoadFight())
        rooms.Disconnect(Leaving::ForGood);
    BaseNetConnection::OnDestroy();
}

void TeamBossRoomView_Back::setData(Ptr<TeamBossSelectCellVO> choice)
{
    vo = std::move(choice);
    if (vo && vo->vo)
        SelecMapName = vo->vo->scene;
}

void TeamBossRoomView_Back::Closs(int32_t staysConnected)
{
    IsBattleStart = false;
    ShowCreate(14027, /*canCreate=*/false); // "Open a room"
    if (staysConnected == 0 && rooms.IsConnected())
        rooms.Disconnect(Leaving::ForGood);
    _PlayerInfoPanel->Closs();
}

/// Sets the text of the button that opens a room, and enables or disables the button.
void TeamBossRoomView_Back::ShowCreate(int32_t text, bool canCreate)
{
    btnCreate->text = Language::DebugGet(text);
    btnCreate->touch = canCreate ? Touchable::On : Touchable::Off;
    btnCreate->grey = !canCreate;
}

// ---- The list ----

void TeamBossRoomView_Back::OnServerReached()
{
    dataList.clear();
    _PlayerCount = 0;
    BaseNetConnection::OnServerReached();
}

void TeamBossRoomView_Back::OnLobbyJoined()
{
    IsBattleStart = false;
    ShowCreate(14027, /*canCreate=*/true); // "Open a room"
}

/// Updates the list with the rooms that have changed, and joins the room to which the player was invited, if any.
void TeamBossRoomView_Back::OnRoomList(const std::vector<room::Listing>& changed)
{
    BaseNetConnection::OnRoomList(changed);
    for (const room::Listing& room : changed)
        std::erase_if(dataList, [&](const auto& listed) {
            return listed.name == room.name && std::ranges::find(roomList, room.name, &room::Listing::name) == roomList.end();
        });
    for (const room::Listing& room : roomList) {
        const auto listed = std::ranges::find(dataList, room.name, &room::Listing::name);
        const room::Value* scene = room.keys.Find(Const::NETROOMBATTLESCENE);
        if (listed != dataList.end())
            *listed = room;
        else if (scene && scene->As(std::string()) == SelecMapName)
            dataList.push_back(room);
    }
    ShowRooms();
    if (!AutoJoin || !rooms.IsInLobby() || !TeamBosses::HasAttempt(*vo->vo))
        return;
    AutoJoin = false;
    rooms.Join(autoJoinPk::TagetRoomName);
}

/// Shows the list of rooms, with the player's own room first.
void TeamBossRoomView_Back::ShowRooms()
{
    std::vector<Ptr<RoomCellVO>> rows;
    if (const room::Room* own = rooms.Current()) {
        std::erase_if(dataList, [own](const auto& listed) { return listed.name == own->name; });
        room::Listing listing { .name = own->name, .members = uint8_t(rooms.Members().size()), .places = own->options.places };
        listing.isOpen = listing.isVisible = true;
        listing.keys = own->keys;
        dataList.insert(dataList.begin(), listing);
    }
    for (const room::Listing& room : dataList)
        rows.push_back(New<RoomCellVO>(RoomCellVO { room, vo }));
    tbView->Rows(rows);
    noListObj->Shown(rows.empty());
    const bool leads = rooms.IsInRoom() && rooms.IsMaster();
    btnBegin->Shown(leads);
    btnKickOut->Shown(leads && rooms.Members().size() > 1);
}

void TeamBossRoomView_Back::onClickRefresh()
{
    if (rooms.IsInRoom())
        return TipPort::ViewSys(Language::DebugGet(14032)); // "Leave your room first."
    if (rooms.IsConnected())
        rooms.JoinLobby(typedLobby()); // joining the lobby again makes the room server send the whole list
}

// ---- In and out of rooms ----

void TeamBossRoomView_Back::onClickCreate()
{
    if (!TeamBosses::HasAttempt(*vo->vo))
        return;
    if (!rooms.IsInRoom()) {
        if (!CreateRoom(SelecMapName))
            return;
    } else if (rooms.IsMaster()) {
        View()->Call(To::All, "RumqRPC_DisRoom");
    } else {
        rooms.Leave(Leaving::ForGood);
    }
    dataList.clear();
    ShowCreate(14034, /*canCreate=*/false); // "One moment…"
}

/// Requests a room for a fight in this scene. Returns false if the player isn't in the lobby.
bool TeamBossRoomView_Back::CreateRoom(const std::string& scene)
{
    if (rooms.IsOffline() || !rooms.IsInLobby())
        return false;
    const std::vector<int32_t> numbers;
    room::Plan plan;
    plan.options = { .places = TeamBosses::Places + 1,
        .keepsAway = M::Network::absenceLimit,
        .listed = { Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMBATTLESCENE } };
    // NetRoomCampScore: how many more deaths each side can have before it loses
    plan.keys = { { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_PVE }, { Const::NETROOMINGAMEVIEWID, numbers },
        { Const::NETROOMPLAYERS, "" }, { Const::NETROOMSCENEDATA, "Chapter_" + scene }, { Const::NETROOMBATTLESCENE, scene },
        { Const::NETROOMTYPE, scene }, { Const::NETROOMPLAYERINFO, std::vector<std::string>() }, { Const::NetRoomCampScore1, 100 },
        { Const::NetRoomCampScore2, 100 }, { "C0", vo->vo->id }, { Const::NETROOMGAMESTATE, 0 }, { Const::NETROOMWINNER, numbers },
        { Const::NETROOMLOSSER, numbers }, { Const::NETROOMMASTERUID, 0 } };
    plan.lobby = typedLobby();
    plan.expected = { Const::MASTERUID };
    DropOthers();
    rooms.Create(fmt::format("{}{}_{}", scene, RoomPlayer::WithoutCommas(Me().name), rooms.Stamp()), plan);
    return true;
}

void TeamBossRoomView_Back::OnRoomCreated()
{
    btnTellAll->Shown(true);
    ShowCreate(14028, /*canCreate=*/true); // "Your room is open"
    _PlayerCount = 1;
}

void TeamBossRoomView_Back::OnRoomJoined() { RefreshPlayerInfo(); }

void TeamBossRoomView_Back::OnJoinFailed(room::Refusal)
{
    TipPort::ViewSys(Language::DebugGet(14030)); // "Nobody can join that room any more."
    ShowCreate(14027, /*canCreate=*/true); // "Open a room"
    ShowRooms();
}

void TeamBossRoomView_Back::OnRoomLeft()
{
    BaseNetConnection::OnRoomLeft();
    btnTellAll->Shown(false);
    IsBattleStart = false;
    ShowCreate(14027, /*canCreate=*/true); // "Open a room"
    ShowRooms();
}

void TeamBossRoomView_Back::RefreshPlayerInfo()
{
    const bool isInside = rooms.IsInRoom(), leads = isInside && rooms.IsMaster();
    if (leads) {
        std::vector<std::string> roster;
        for (const Ptr<room::Player>& player : rooms.Members())
            if (player->user != room::BattleServerUser)
                roster.push_back(LineOf(player));
        M_Utility::SetNetRoomProperties({ { Const::NETROOMPLAYERINFO, roster } });
    }
    // "Your room is open", "Leave", "Open a room"
    ShowCreate(leads ? 14028 : isInside ? 14511 : 14027, /*canCreate=*/true); // "Your room is open", "Leave", "Open a room"
    btnTellAll->Shown(leads && rooms.Members().size() < TeamBosses::Places);
    M_Utility::SetNetPlayerProperties({ { Const::NETPLAYERPOSITION, leads ? 1 : 2 } });
    ShowRooms();
}

void TeamBossRoomView_Back::RumqRPC_DisRoom()
{
    rooms.Leave(Leaving::ForGood);
    btnTellAll->Shown(false);
}

void TeamBossRoomView_Back::B_RumqRPC_KictOut()
{
    if (rooms.IsInRoom() && rooms.IsMaster())
        View()->Call(To::All, "RumqRPC_KictOut");
}

void TeamBossRoomView_Back::RumqRPC_KictOut()
{
    if (rooms.IsMaster())
        return;
    dataList.clear();
    rooms.Leave(Leaving::ForGood);
    TipPort::ViewSys(Language::DebugGet(14512)); // "You were removed from the room."
    btnTellAll->Shown(false);
}

void TeamBossRoomView_Back::updateTime() { TeamBossInvitation::ShowWait(*btnTellAll); }

void TeamBossRoomView_Back::SendWorld() { TeamBossInvitation::Send(*btnTellAll, *vo->vo, /*canJoin=*/true); }

// ---- The battle ----

/// Called each frame. The room's master requests a battle server when all are ready; before that, the members' pages are updated when
/// somebody comes or goes.
void TeamBossRoomView_Back::OnAfterFrame()
{
    BaseNetConnection::OnAfterFrame();
    if (!rooms.IsInRoom() || !rooms.IsMaster() || !rooms.Current()->options.isOpen)
        return;
    if (IsBattleStart)
        return CallBattleServer(/*blocksAll=*/false);
    if (std::exchange(_PlayerCount, rooms.Members().size()) != rooms.Members().size())
        View()->Call(To::All, "RefreshPlayerInfo");
}

void TeamBossRoomView_Back::B_InTheRoom_ReadyOrCancel()
{
    if (rooms.IsInRoom() && rooms.IsMaster())
        View()->Call(To(To::All).Buffered(), "BattleStart");
}

void TeamBossRoomView_Back::BattleStart()
{
    ShowCreate(14031, /*canCreate=*/false); // "It begins…"
    M_Utility::SetNetPlayerProperties({ { Const::NETPLAYERREADYTOBEGINTEAMBOSS, true } });
    TipPort::ViewBlock(*this);
    if (rooms.IsMaster())
        Start(BattleStartB());
}

/// Waits until all members are ready. OnAfterFrame() then requests a battle server.
Routine TeamBossRoomView_Back::BattleStartB()
{
    constexpr float longest = 30;
    // sets this player's flag, and waits until everybody in the room has set theirs
    co_await M_Utility::WaitWhileRoomnetPlayer(Const::NETPLAYERREADYTOBEGINTEAMBOSS, /*ready=*/true, /*notReady=*/false, longest);
    IsBattleStart = true;
}

/// Called when the battle server has prepared the room.
void TeamBossRoomView_Back::BattleStartC()
{
    if (starting_.Running())
        return;
    CloseRoom();
    starting_ = Start(ProcessStartBattle());
}

/// Gets the other players' heroes and loads the battle. If that fails, the player leaves the room.
Routine TeamBossRoomView_Back::ProcessStartBattle()
{
    const auto fetched = New<Fetched>();
    const auto begun = New<bool>(false);
    GameInfo::netUserPet.clear();
    GameInfo::SetNetUserPet(rooms.Me()->number, /*index=*/0, mainRole);
    co_await FetchHeroes(fetched, Others(), /*type=*/0);
    if (!fetched->failed) {
        constexpr float longest = 30;
        // sets this player's flag, and waits until everybody in the room has set theirs
        co_await M_Utility::WaitWhileRoomnetPlayer(Const::NETPLAYERGETNETALLINFO, /*ready=*/true, /*notReady=*/false, longest);
        co_await RoomBattle::Load(vo->vo, {}, begun);
    }
    if (*begun)
        co_return;
    TellFailure();
    rooms.Leave(Leaving::ForGood);
}
