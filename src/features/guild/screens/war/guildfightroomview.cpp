#include "features/guild/screens/war/guildfightroomview.h"

#include "battle/modes/room/roombattle.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/base/dataport.h"
#include "data/base/loads.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/guild/warport.h"
#include "data/guild/warrecords.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/rooms/roomplayer.h"
#include "data/texts/language.h"
#include "features/guild/screens/war/guildfightmatching.h"
#include "features/guild/screens/war/guildfightroom.h"
#include "net/request.h"
#include "platform/guid.h"
#include "platform/ui/list.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(GuildFightRoomView, tbView, noListObj, txtNum, onClickCreate, LookAgain)
REMOTE(GuildFightRoomView, BackPiPei, Anyone, std::string)

using M::Language;
using Const = ConstUtility;

namespace {

const User& Me() { return *DataPort::user->data; }

}

/// The guild has a lobby of its own, which reports changes of its rooms.
room::Lobby GuildFightRoomView::typedLobby() const { return { fmt::format("Guild{}{}", GlobalData::I()->roomnetLobby(), Me().gid), 0 }; }

void GuildFightRoomView::SetNetRoomViewID()
{
    BaseNetConnection::SetNetRoomViewID();
    RoomBattle::ListenToServer();
}

/// Describes the player to the other members of the room.
void GuildFightRoomView::SetRoomnetPlayerInfo()
{
    const User_guild& guild = *DataPort::guild->userGuild;
    const std::string banner = fmt::format("{},{},{},{}", RoomPlayer::WithoutCommas(guild.name), guild.iconid, guild.border, guild.bg);
    RoomPlayer::SetOwn(rooms, Me().name,
        RoomPlayer::Join(
            { { { Const::NETPLAYERGUILDINFO, banner }, { Const::NETOLDROOMNAME, "" }, { Const::NETPLAYERGUILDID, guild.id },
                  { Const::NETPLAYERCAMP, 0 }, { Const::NETPLAYERPOSITION, 1 }, { Const::NETPLAYERREADYTOBEGINTEAMBOSS, false } },
                RoomPlayer::Hero(*mainRole), RoomPlayer::Card(*mainRole), RoomPlayer::Flags(/*isReady=*/false),
                RoomPlayer::Person(Me().uid, Me().name) }));
}

// ---- The list ----

void GuildFightRoomView::OnCreate()
{
    constexpr float pause = 15;
    tbView->cell = "GuildFightRoomCellV2";
    Repeat(pause, pause, "LookAgain");
    team_ = templates.Make("GuildFightMatching", world, transform->Parent(), Born::Inactive)->Find<GuildFightMatching>();
    team_->List(Ref<GuildFightRoomView>(*this));
}

void GuildFightRoomView::OnEnable()
{
    rooms.Me()->user = std::to_string(Me().uid);
    const auto placed = DataPort::pet->GetUserPetsInPosition(FormationType::GUILDFIGHT);
    mainRole = placed.empty() ? DataPort::pet->GetRoleMain() : placed.front();
    isOpening_ = false;
    rooms.Disconnect(Leaving::ForGood); // BaseNetConnection then connects again
    SetNetRoomViewID();
}

/// Shows the guild's rooms for a city.
void GuildFightRoomView::SetData(Ptr<GuildFightMapCell_VO> city)
{
    spdlog::debug("设定城市信息"); // "the city is set"
    IfCanCreate = isListKnown_ = isOpening_ = false;
    vo = std::move(city);
    SetNetRoomViewID();
    ShowCount(0);
    GetListToAPI();
    if (rooms.IsInLobby() && !autoJoinName.empty()) // already connected, as the window was open
        OnLobbyJoined();
}

/// Requests the list from the game server again, once a second at most. Called whenever the lobby reports a change, which may be often.
/// Also called at intervals, as the lobby doesn't report rooms whose battle has ended.
void GuildFightRoomView::LookAgain()
{
    constexpr double pause = 1;
    if (!vo || !object->ActiveInScene() || rooms.IsInRoom())
        return;
    const double now = world.clock.RealNow();
    if (now < nextLook_) {
        isLookDue_ = true;
        return;
    }
    nextLook_ = now + pause;
    GetListToAPI();
}

void GuildFightRoomView::OnAfterFrame()
{
    BaseNetConnection::OnAfterFrame();
    if (isLookDue_ && world.clock.RealNow() >= nextLook_) {
        isLookDue_ = false;
        LookAgain();
    }
}

void GuildFightRoomView::ShowCount(size_t rooms)
{
    txtNum->text = Language::DebugGet(18510, { fmt::format("{}/{}", rooms, vo->dataBase->room) }); // "Rooms: {0}"
}

/// Gets the guild's rooms for this city from the game server.
void GuildFightRoomView::GetListToAPI()
{
    Request("GuildFight.getRoom", { { "city", vo->dataBase->id }, { "gid", Me().gid } })
        .Quietly()
        .Send(*this, [city = vo->dataBase->id](GuildFightRoomView& list, const json::object& reply) {
            if (list.vo->dataBase->id != city)
                return; // the player has switched to another city meanwhile
            if (const json::value* rooms = reply.if_contains("user_guild_fight_room_list")) {
                list.GuildRoomList = NewList<User_guild_fight_room>(*rooms);
                // The first room is always possible, even if the table allows none.
                list.IfCanCreate = list.GuildRoomList.size() < size_t(list.vo->dataBase->room) || list.GuildRoomList.empty();
            }
            list.isListKnown_ = true;
            list.noListObj->Shown(list.GuildRoomList.empty());
            list.ShowCount(list.GuildRoomList.size());
            std::vector<Ptr<GuildFightRoomRow>> rows;
            for (const auto& room : list.GuildRoomList)
                rows.push_back(New<GuildFightRoomRow>(GuildFightRoomRow { room, list.vo, Ref<GuildFightRoomView>(list) }));
            list.tbView->Rows(rows);
            if (list.isOpening_)
                list.onClickCreate();
        });
}

void GuildFightRoomView::OnRoomList(const std::vector<room::Listing>& changed)
{
    BaseNetConnection::OnRoomList(changed);
    LookAgain();
}

/// Called when the lobby has been entered: joins or opens the room that the player wanted before.
void GuildFightRoomView::OnLobbyJoined()
{
    if (autoJoinName.empty()) {
        if (isOpening_)
            onClickCreate();
        return;
    }
    spdlog::debug("自动加入房间"); // "joining a room automatically"
    jjoinRoom(std::exchange(autoJoinName, ""));
}

bool GuildFightRoomView::IsClosed() const
{
    const int32_t reason = vo->Refusal();
    if (reason != 0)
        TipPort::ViewSys(Language::DebugGet(reason));
    return reason != 0;
}

/// Joins a guild mate's room, as soon as the player is in the lobby.
void GuildFightRoomView::jjoinRoom(const std::string& room)
{
    if (IsClosed())
        return;
    isOpening_ = false;
    joining_ = room;
    if (rooms.IsInLobby())
        rooms.Join(room);
    else
        autoJoinName = room; // joins when the lobby has been entered
}

/// A player who was alone in a room and closed the game couldn't remove it from the game server's list, so that is done here. Rooms with
/// status 1 stay, as their teams are searching or fighting and will return.
void GuildFightRoomView::OnJoinFailed(room::Refusal why)
{
    TipPort::ViewSys(Language::DebugGet(18512)); // "Nobody can join that room any more."
    const bool isLeftOver = why == room::Refusal::NoSuchRoom
        && std::ranges::any_of(GuildRoomList, [&](const auto& room) { return room->room_id == joining_ && room->status == 0; });
    if (!isLeftOver)
        return GetListToAPI();
    Request("GuildFight.delRoom", { { "room_id", joining_ } }).Quietly().Send(*this, [](GuildFightRoomView& list) { list.GetListToAPI(); });
}

// ---- A new room ----

void GuildFightRoomView::onClickCreate()
{
    if (IsClosed())
        return;
    if (!isListKnown_) { // it isn't known yet whether the city's rooms are all taken
        isOpening_ = true;
        return GetListToAPI();
    }
    isOpening_ = IfCanCreate && !CreateRoom(vo->dataBase->scene); // if there is no connection yet, OnLobbyJoined() tries again
    if (!IfCanCreate)
        TipPort::ViewSys(Language::DebugGet(18511)); // "This city has no space for more rooms."
}

/// Opens a room for the team. Returns false if the player isn't in the lobby yet.
bool GuildFightRoomView::CreateRoom(const std::string& name)
{
    if (rooms.IsOffline() || !rooms.IsInLobby())
        return false;
    DropOthers();
    const std::string secret = NewGuid().substr(0, 8); // keeps strangers from guessing the room's name, as they could guess the time
    const std::string room = fmt::format("{}{}_{}{}", name, RoomPlayer::WithoutCommas(Me().name), rooms.Stamp(), secret);
    rooms.Create(room, GuildFightMatching::GuildRoom(*vo->dataBase, vo->dataBase->scene, typedLobby()));
    return true;
}

/// Shows the team's page instead of the list of rooms.
void GuildFightRoomView::OnRoomJoined()
{
    spdlog::debug("加入了房间"); // "in the room"
    isOpening_ = false;
    const std::string room = rooms.Current()->name;
    if (rooms.IsMaster())
        UpRoomInfoToSQL(/*sts=*/0, /*upOrset=*/0); // a new room, which others can join
    DataPort::guildFight->teamRoom = room; // removed from the game server's list after the battle
    team_->object->Active(true);
    team_->init(vo, room);
    object->Active(false);
}

// ---- For the team in a room ----

void GuildFightRoomView::BackPiPei(std::string tip)
{
    const Ptr<room::Player>& from = rooms.Caller();
    const bool isOfOthers = from && M_Utility::GetNetPlayerProperties(from, Const::NETPLAYERGUILDID, 0) != Me().gid;
    if (isOfOthers || (from && !team_->IsOfTeam(*from)) || (tip == "startPiPei" && from && from != rooms.Master()))
        return;
    team_->TakeCall(tip);
}

void GuildFightRoomView::UpRoomInfoToSQL(int32_t sts, int32_t upOrset)
{
    if (!rooms.IsInRoom() || (upOrset != 0 && upOrset != 1))
        return;
    std::vector<std::string> uids, roleids, icons, lvs, names, fights;
    for (const Ptr<room::Player>& player : rooms.Members()) {
        const auto text = [&](const char* key, size_t most) {
            return RoomPlayer::Part(M_Utility::GetNetPlayerProperties<std::string>(player, key), most);
        };
        const auto heroes = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERHEROID, std::vector<int32_t>());
        uids.push_back(player->user);
        roleids.push_back(std::to_string(heroes.empty() ? 0 : heroes.front()));
        icons.push_back(text(Const::NETPLAYERICON, 90));
        lvs.push_back(text(Const::NETPLAYERLV, 30));
        names.push_back(text(Const::NETPLAYERNAME, 90));
        fights.push_back(text(Const::NETPLAYERPOWER, 30));
    }
    // "the entry … was updated", "there is a new sql entry"
    const std::string news = upOrset == 1 ? "更新了" + rooms.Current()->name + "条目" : "新设了一个sql条目";
    // The request must be sent even while this list is hidden, as it is whenever the player is in a room.
    Request(upOrset == 1 ? "GuildFight.upRoom" : "GuildFight.setRoom",
        { { "room_id", rooms.Current()->name }, { "gid", Me().gid }, { "city", M_Utility::GetNetRoomProperties("C2", 0) },
            { "uids", values::Join(uids) }, { "roleids", values::Join(roleids) }, { "icons", values::Join(icons) },
            { "lvs", values::Join(lvs) }, { "names", values::Join(names) }, { "fights", values::Join(fights) }, { "status", sts } })
        .Quietly()
        .Send(*this, [news](GuildFightRoomView&) { spdlog::debug("{}", news); });
}
