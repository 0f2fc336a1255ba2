#include "features/rooms/screens/guildwar/guildfightmatching.h"

#include "battle/net/roomteam.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/ports/dataport.h"
#include "data/ports/guild.h"
#include "data/ports/guildfight.h"
#include "data/records/guild.h"
#include "data/records/guildfight.h"
#include "data/tables/guild.h"
#include "data/tables/language.h"
#include "features/rooms/model/roomplayer.h"
#include "features/rooms/screens/guildwar/guildfightroomview.h"
#include "net/request.h"
#include "platform/guid.h"
#include "platform/values/convert.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

// The team's way through the rooms: from the guild's own into the search for another guild's team, and back.

using M::Language;
using Const = ConstUtility;

namespace {

constexpr uint8_t filtered = 2; // the kind of lobby whose rooms are found by their keys
constexpr int32_t longestAbsence = 60'000, longestSearch = 180'000; // milliseconds

int32_t GuildId() { return DataPort::guild->userGuild->id; }

}

/// What rooms of both kinds hold.
room::Keys GuildFightMatching::CommonKeys(const Base_guild_fight& city)
{
    const std::vector<int32_t> numbers;
    return { { "C2", city.id }, { "C3", GuildId() }, { Const::NETROOMTYPE, city.type }, { Const::NETROOMINGAMEVIEWID, numbers },
        { Const::NETROOMPLAYERINFO, std::vector<std::string>() }, { Const::NetRoomCampScore1, 10 }, { Const::NetRoomCampScore2, 10 },
        { Const::NETROOMGAMESTATE, 0 }, { Const::NETROOMWINNER, numbers }, { Const::NETROOMLOSSER, numbers },
        { Const::NETROOMMASTERUID, 0 } };
}

/// Anybody may enter the guild's lobby. Only its members hear from the game server what their rooms are called.
room::Plan GuildFightMatching::GuildRoom(const Base_guild_fight& city, const std::string& scene, const room::Lobby& lobby)
{
    room::Plan plan;
    plan.options = { .places = uint8_t(city.type),
        .isVisible = false,
        .keepsAway = longestAbsence,
        .keepsEmpty = longestSearch,
        .listed = { "C2", "C3", Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMBATTLESCENE } };
    plan.keys = RoomPlayer::Join({ CommonKeys(city),
        { { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_GUILDFIGHT }, { Const::NETROOMPLAYERS, "" },
            { Const::NETROOMSCENEDATA, "Chapter_" + scene }, { Const::NETROOMBATTLESCENE, scene } } });
    plan.lobby = lobby;
    return plan;
}

room::Lobby GuildFightMatching::typedLobby() const { return { "GuildMatching" + GlobalData::I()->roomnetLobby(), filtered }; }
room::Lobby GuildFightMatching::GuildLobby() const { return list_->typedLobby(); }
Ref<RoomView> GuildFightMatching::PageView() { return list_->View(); }

// ---- The search ----

void GuildFightMatching::ClickToMatch()
{
    const auto& period = DataPort::guildFight->Period();
    if (!period || period->statusTime() != User_guild_fight_period::Fighting)
        return TipPort::ViewSys(Language::DebugGet(18521));
    if (!rooms.IsInRoom())
        return;
    if (Present() < size_t(vo->dataBase->type))
        return TipPort::ViewSys(Language::DebugGet(18520));
    if (rooms.IsMaster())
        list_->UpRoomInfoToSQL(1, 1);
    list_->View()->Call(To::All, "BackPiPei", std::string("startPiPei"));
}

/// Cancels the search for the whole team. Calls reach only players in the same room, so the others are told when the team is together
/// again. If that takes too long, the player returns alone.
void GuildFightMatching::test()
{
    constexpr double longest = 12;
    if (phase_ != Phase::Searching)
        return;
    search_->isCalledOff = true;
    if (search_->IsAlone())
        return GoHome();
    CancelLater("DelayClose");
    Later(longest, "DelayClose");
}

void GuildFightMatching::TakeCall(const std::string& tip)
{
    if (tip == "startPiPei" && phase_ == Phase::Gathering && rooms.IsInRoom())
        SetOut();
    else if (tip == "backClose" && phase_ == Phase::Searching)
        GoHome();
}

/// Joins the team's search. A player who has just stopped one follows a little later, to have time to leave the team: the search covers the
/// whole screen.
void GuildFightMatching::SetOut()
{
    GuildFightSearch::Team team { {}, rooms.Master() ? values::ParseInt(rooms.Master()->user) : 0, rooms.IsMaster() };
    for (const Ptr<room::Player>& player : rooms.Members())
        team.users.push_back(player->user);
    M_Utility::SetNetPlayerProperties({ { RoomTeam::Key, team.users } });
    const double rest = team.isOwn ? 0 : restsUntil_ - world.clock.RealNow();
    search_ = std::make_unique<GuildFightSearch>(vo->dataBase, GuildId(), typedLobby(), std::move(team));
    CancelLater("BeginSearch");
    rest > 0 ? Later(rest, "BeginSearch") : BeginSearch();
}

void GuildFightMatching::BeginSearch()
{
    if (phase_ != Phase::Gathering || !rooms.IsInRoom() || !search_) // the player has left the team meanwhile
        return;
    phase_ = Phase::Searching;
    StarDownTime();
    ppz->Shown(true);
    if (const Ref<GameObject> top = MainController::ContainerFrontTop())
        ppz->transform->Parent(top, Placement::KeepLocal);
    rooms.Leave(Leaving::ToComeBack);
}

/// The search is over, and the team gathers again in the guild's room.
void GuildFightMatching::GoHome()
{
    EndSearch();
    if (!rooms.Leave(Leaving::ForGood))
        rooms.JoinLobby(GuildLobby());
}

void GuildFightMatching::EndSearch()
{
    staysAtHome_ |= search_->isInRoom && search_->isGuest; // a cheat could end the next search there, too
    phase_ = Phase::Returning;
    starting_.Stop();
    CancelLater("DelayClose");
    CancelLater("Search");
    StopDownTime();
    ppz->Shown(false);
    TipPort::ViewUnblock(*this);
}

/// In a room for the fight, only those who set out together are of the team: a client can claim to be of any guild.
bool GuildFightMatching::IsOfTeam(const room::Player& player) const { return !search_ || !search_->isInRoom || search_->IsOfTeam(player); }

void GuildFightMatching::StarDownTime()
{
    timeCurr = timeOver;
    CancelLater("DelayClose");
    Repeat(0, 1, "RepeatingTime");
    _BtnMatch->touch = Touchable::Off;
}

void GuildFightMatching::StopDownTime()
{
    CancelLater("RepeatingTime");
    _BtnMatch->touch = Touchable::On;
    _BtnMatch->text = Language::DebugGet(18523);
}

/// Counts down the time of the search. It stands still while both teams wait for a battle server, but only for a minute, as a cheat who
/// leads the room may never call one.
void GuildFightMatching::RepeatingTime()
{
    constexpr int32_t longest = 60;
    if (timeCurr < 1 || (search_->IsComplete(rooms) && ++search_->waited < longest))
        return;
    _BtnMatch->text = Language::DebugGet(18522, { std::to_string(timeCurr) });
    ppztime->text = std::to_string(timeCurr);
    if (--timeCurr > 0)
        return;
    StopDownTime();
    TipPort::ViewSys(Language::DebugGet("rooms/nobody"));
    staysAtHome_ = search_->isInRoom && !rooms.IsMaster();
    if (rooms.IsInRoom() && rooms.IsMaster())
        list_->View()->Call(To::All, "BackPiPei", std::string("backClose"));
    constexpr double pause = 0.5;
    Later(pause, "DelayClose"); // also when the master has gone
}

/// Whoever waited in another guild's room in vain the last time, or was sent away from it, opens a room at once.
void GuildFightMatching::Search()
{
    if (phase_ != Phase::Searching || rooms.IsInRoom())
        return;
    if (search_->Who().isOwn && (staysAtHome_ || search_->isCalledOff || search_->WantsResidents()))
        OpenFightRoom();
    else
        rooms.JoinAny(search_->Wanted());
}

void GuildFightMatching::OpenFightRoom()
{
    spdlog::debug("没有合适的战斗房间自己创建");
    DropOthers();
    rooms.JoinOrCreate(NewGuid(), search_->NewRoom());
}

void GuildFightMatching::WatchFightRoom()
{
    search_->hadCompany = search_->HasCompany(rooms);
    constexpr double longestWait = 3; // for those of the team who follow into the room
    if (search_->isCalledOff && (search_->IsTogether(rooms) || world.clock.RealNow() - search_->joinedAt > longestWait))
        list_->View()->Call(To::All, "BackPiPei", std::string("backClose"));
    else if (rooms.IsMaster() && search_->IsComplete(rooms))
        CallBattleServer(false);
    else if (rooms.IsMaster())
        SendIdlersAway();
}

/// Removes the players of another guild if their team doesn't become complete in time. Its members should follow their owner within
/// seconds; a cheat could block the room otherwise.
void GuildFightMatching::SendIdlersAway()
{
    std::vector<Ptr<room::Player>> strangers;
    std::ranges::copy_if(Others(), std::back_inserter(strangers), [this](const auto& each) { return !search_->IsOfTeam(*each); });
    if (std::ranges::all_of(strangers, &M_Utility::IsRobot) || !search_->IsTogether(rooms)) // they wait for this team
        return;
    search_->idleFor += world.clock.RealDelta();
    if (search_->idleFor < search_->Patience())
        return;
    search_->EndIdling(**std::ranges::find_if_not(strangers, &M_Utility::IsRobot));
    for (const Ptr<room::Player>& player : strangers) {
        if (M_Utility::IsRobot(player)) // residents leave with those who brought them
            continue;
        GuildFightSearch::LetDown(*player, strangers.size() == 1);
        rooms.Remove(*player);
    }
}

// ---- What the rooms tell ----

/// Called at each connection, and after each room that was left.
void GuildFightMatching::OnServerReached()
{
    DropOthers();
    switch (phase_) {
    case Phase::Gathering: // the player has left the guild's room
        CancelLater("TallAllTime");
        return CloseCity();
    case Phase::Searching:
        TipPort::ViewBlock(*this);
        rooms.JoinLobby(typedLobby());
        return;
    case Phase::Starting: return; // it has failed, and the player is told
    case Phase::Returning: rooms.JoinLobby(GuildLobby()); return;
    }
}

void GuildFightMatching::OnLobbyJoined()
{
    if (phase_ == Phase::Searching) {
        spdlog::debug("已经加入战斗大厅，开始匹配");
        TipPort::ViewUnblock(*this); // the search can be cancelled
        constexpr double pause = 0.5;
        std::exchange(isMisled_, false) ? Later(pause, "Search") : Search();
    } else if (phase_ == Phase::Returning) {
        spdlog::debug("开始返回公会大厅{}", oldName);
        rooms.Join(oldName);
    }
}

void GuildFightMatching::OnJoinAnyFailed(room::Refusal)
{
    if (phase_ != Phase::Searching)
        return;
    if (const std::optional<double> pause = search_->NextTry(world))
        Later(*pause, "Search");
    else
        OpenFightRoom();
}

void GuildFightMatching::OnRoomJoined()
{
    BaseNetConnection::OnRoomJoined();
    isRequestSpawn = false;
    if (phase_ == Phase::Searching) {
        search_->isInRoom = true;
        search_->hadCompany = false;
        search_->isGuest = rooms.Master() && !search_->IsOfTeam(*rooms.Master());
        search_->joinedAt = world.clock.RealNow();
        isMisled_ = search_->IsMisled(rooms);
        if (isMisled_)
            rooms.Leave(Leaving::ForGood);
    } else if (phase_ == Phase::Returning) {
        spdlog::debug("已经回到了旧的房间");
        if (rooms.IsMaster())
            list_->UpRoomInfoToSQL(0, 1);
        StopDownTime();
        constexpr double rest = 3;
        if (search_ && search_->isCalledOff)
            restsUntil_ = world.clock.RealNow() + rest;
        init(vo, oldName);
    }
}

/// Removes players who may not stay. The first one of another guild is noted as its team's owner, so that its members find the room.
void GuildFightMatching::OnPlayerEntered(const Ptr<room::Player>& player)
{
    BaseNetConnection::OnPlayerEntered(player);
    spdlog::debug("新玩家加入: {}", player->user);
    if (!rooms.IsMaster() || player->user == room::BattleServerUser)
        return;
    if (!search_ || !search_->isInRoom)
        return SendStrangerAway(player);
    const bool isStranger = !search_->IsOfTeam(*player) && !M_Utility::IsRobot(player);
    if (GuildFightSearch::HasLetDown(*player) || (isStranger && search_->WantsResidents()))
        return rooms.Remove(*player);
    const int32_t guild = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERGUILDID, 0);
    if (M_Utility::GetNetRoomProperties("C1", 0) <= 0 && guild != M_Utility::GetNetRoomProperties("C3", 0))
        M_Utility::SetNetRoomProperties({ { "C1", values::ParseInt(player->user) } });
}

/// Removes a player whom the game server doesn't know as a member of the guild. What the player's client claims isn't enough.
void GuildFightMatching::SendStrangerAway(const Ptr<room::Player>& player)
{
    const auto ignore = [](GuildFightMatching&) { };
    const auto check = [player](GuildFightMatching& team, const json::object& reply) {
        const json::value* guild = reply.at("player").as_object().if_contains("gid");
        const bool isMember = guild && values::ParsedInt(*guild) == GuildId();
        if (!isMember && team.rooms.IsInRoom() && team.rooms.IsMaster() && team.rooms.Find(player->number) == player)
            team.rooms.Remove(*player);
    };
    Request("PK.getPlayersData", { { "fid", values::ParseInt(player->user) } }).Quietly().Send(*this, check, ignore);
}

/// Ends the search when one of the own team has left. When the other guild has gone, opens the room for the next one.
void GuildFightMatching::OnPlayerLeft(const Ptr<room::Player>& player)
{
    BaseNetConnection::OnPlayerLeft(player);
    if (!search_ || !search_->isInRoom)
        return;
    // A player who leaves for good while the battle server is the master was removed by it, such as for a false guild, or has given up
    // the battle. Either way the others have none.
    const bool byServer = rooms.Master() && rooms.Master()->user == room::BattleServerUser && !player->isAway;
    const bool isOurs = search_->IsOfTeam(*player);
    if (!isOurs)
        GuildFightSearch::LetDown(*player, byServer);
    if (phase_ != Phase::Searching)
        return;
    if (isOurs)
        return GoHome();
    if (search_->idleFor > search_->Patience() / 2)
        search_->EndIdling(*player);
    if (!rooms.IsMaster()
        || !std::ranges::all_of(rooms.Members(), [this](const Ptr<room::Player>& each) { return search_->IsOfTeam(*each); }))
        return;
    // The room may not have known yet whose team this is: its owner had closed the game.
    const int32_t nobody = search_->WantsResidents() ? GuildFightSearch::ForResidents : 0;
    M_Utility::SetNetRoomProperties({ { "C0", search_->Who().owner }, { "C1", nobody }, { "C3", GuildId() } });
}

void GuildFightMatching::OnRoomLeft()
{
    BaseNetConnection::OnRoomLeft();
    if (phase_ == Phase::Gathering && !isLeaving_)
        TipPort::ViewSys(Language::DebugGet("rooms/removed"));
    FollowTeamHome();
    if (search_) // whoever leads that room would send the team away each time
        staysAtHome_ |= std::exchange(search_->isInRoom, false) && phase_ == Phase::Searching;
    DisconnectedSpawner();
}

/// The others of the team end the search when somebody is lost. That one must not look on alone.
void GuildFightMatching::FollowTeamHome()
{
    if (phase_ == Phase::Searching && search_->isInRoom && search_->hadCompany)
        EndSearch();
}

/// Who loses the connection in the guild's room comes back into it.
void GuildFightMatching::OnDisconnected(const std::string& why)
{
    BaseNetConnection::OnDisconnected(why);
    FollowTeamHome();
    if (search_ && !returning_.Running())
        search_->isInRoom = false;
    if (phase_ == Phase::Gathering)
        phase_ = Phase::Returning;
    DisconnectedSpawner();
}

/// If the guild's room is gone, opens it again under the same name. If it is full, returns to the list of rooms.
void GuildFightMatching::OnJoinFailed(room::Refusal why)
{
    if (phase_ != Phase::Returning)
        return;
    if (why == room::Refusal::NoSuchRoom) {
        spdlog::debug("加入前公会房间失败，尝试创建");
        rooms.JoinOrCreate(oldName, GuildRoom(*vo->dataBase, oldName, GuildLobby()));
        return;
    }
    TipPort::ViewSys(Language::DebugGet(18512));
    object->Active(false);
    list_->object->Active(true);
    list_->SetData(vo);
}

void GuildFightMatching::OnCreateFailed(room::Refusal)
{
    if (phase_ != Phase::Returning)
        return;
    spdlog::debug("创建前公会房间失败，尝试加入");
    rooms.Join(oldName);
}
