#include "features/guild/screens/war/guildfightmatching.h"

#include "battle/net/comeback.h"
#include "battle/net/roomteam.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/guild/warport.h"
#include "data/guild/warrecords.h"
#include "data/rooms/roomplayer.h"
#include "data/texts/language.h"
#include "features/guild/screens/war/guildfightroomview.h"
#include "net/request.h"
#include "platform/guid.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

// This file contains how the team moves through the rooms: from the guild's room into the search for another guild's team, and back.

using M::Language;
using Const = ConstUtility;

namespace {

constexpr int32_t longestSearch = 180'000; // milliseconds

int32_t GuildId() { return DataPort::guild->userGuild->id; }

}

room::Keys GuildFightMatching::CommonKeys(const Base_guild_fight& city)
{
    const std::vector<int32_t> numbers;
    // NetRoomCampScore: how many more deaths each side can have before it loses
    return { { "C2", city.id }, { "C3", GuildId() }, { Const::NETROOMTYPE, city.type }, { Const::NETROOMINGAMEVIEWID, numbers },
        { Const::NETROOMPLAYERINFO, std::vector<std::string>() }, { Const::NetRoomCampScore1, 10 }, { Const::NetRoomCampScore2, 10 },
        { Const::NETROOMGAMESTATE, 0 }, { Const::NETROOMWINNER, numbers }, { Const::NETROOMLOSSER, numbers },
        { Const::NETROOMMASTERUID, 0 } };
}

// The room isn't listed in the lobby, which anybody may enter. The game server tells the room's name only to members of the guild.
room::Plan GuildFightMatching::GuildRoom(const Base_guild_fight& city, const std::string& scene, const room::Lobby& lobby)
{
    room::Plan plan;
    plan.options = { .places = uint8_t(city.type),
        .isVisible = false,
        .keepsAway = M::Network::absenceLimit,
        .keepsEmpty = longestSearch,
        .listed = { "C2", "C3", Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMBATTLESCENE } };
    plan.keys = RoomPlayer::Join({ CommonKeys(city),
        { { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_GUILDFIGHT }, { Const::NETROOMPLAYERS, "" },
            { Const::NETROOMSCENEDATA, "Chapter_" + scene }, { Const::NETROOMBATTLESCENE, scene } } });
    plan.lobby = lobby;
    return plan;
}

room::Lobby GuildFightMatching::typedLobby() const { return { "GuildMatching" + GlobalData::I()->roomnetLobby(), room::Lobby::Filtered }; }
room::Lobby GuildFightMatching::GuildLobby() const { return list_->typedLobby(); }
Ref<RoomView> GuildFightMatching::PageView() { return list_->View(); }

// ---- The search ----

void GuildFightMatching::ClickToMatch()
{
    const auto& period = DataPort::guildFight->Period();
    if (!period || period->statusTime() != User_guild_fight_period::Fighting)
        return TipPort::ViewSys(Language::DebugGet(18521)); // "The guilds aren't fighting now."
    if (!rooms.IsInRoom())
        return;
    if (Present() < size_t(vo->dataBase->type))
        return TipPort::ViewSys(Language::DebugGet(18520)); // "Your team isn't complete yet."
    if (rooms.IsMaster())
        list_->UpRoomInfoToSQL(/*sts=*/1, /*upOrset=*/1); // nobody can join the room now
    list_->View()->Call(To::All, "BackPiPei", std::string("startPiPei"));
}

// Remote calls reach only players in the same room, so StayInRoom() tells the others as soon as the team is together again. If that takes
// too long, the player returns alone.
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
        Go(Phase::Gathering, SetOut());
    else if (tip == "backClose" && phase_ == Phase::Searching)
        GoHome();
}

/// Begins the search together with the team. A player who has just stopped a search follows the leader only after a pause: the search
/// covers the whole screen, so there must be time to leave the team.
Routine GuildFightMatching::SetOut()
{
    GuildFightSearch::Team team { {}, rooms.Master() ? values::ParseInt(rooms.Master()->user) : 0, rooms.IsMaster() };
    for (const Ptr<room::Player>& player : rooms.Members())
        team.users.push_back(player->user);
    M_Utility::SetNetPlayerProperties({ { RoomTeam::Key, team.users } });
    if (const double rest = restsUntil_ - world.clock.RealNow(); rest > 0 && !team.isOwn)
        co_await RealSeconds(rest);
    if (!rooms.IsInRoom()) // the player has left the team meanwhile
        co_return;
    search_ = std::make_unique<GuildFightSearch>(vo->dataBase, GuildId(), typedLobby(), std::move(team));
    ppz->Shown(true);
    if (const Ref<GameObject> top = MainController::ContainerFrontTop())
        ppz->transform->Parent(top, Placement::KeepLocal);
    Go(Phase::Searching, Search(Leaving::ToComeBack));
}

void GuildFightMatching::Go(Phase phase, Routine way)
{
    phase_ = phase;
    BaseNetConnection::Go(std::move(way));
}

/// Enters one room after another until the battle begins or the search ends. If the last room belonged to another guild and no battle came
/// of it, the team's owner opens a new room at once.
Routine GuildFightMatching::Search(Leaving how)
{
    StarDownTime();
    rooms.Leave(how);
    for (bool isInVain = false;;) {
        co_await Reach(typedLobby());
        spdlog::debug("已经加入战斗大厅，开始匹配"); // "in the battle lobby, the search begins"
        // The owner opens a room if none was found, if the last one was led by another guild, or if its battle was called but didn't come.
        // The same goes for a search that was cancelled, since teammates can be told only in a common room, and for one that continues with
        // residents as opponents, who come only into the team's own room.
        const bool opens = search_->Who().isOwn && (isInVain || opensRoom_ || search_->isCalledOff || search_->WantsResidents());
        const room::Request entered = opens ? rooms.JoinOrCreate(NewGuid(), search_->NewRoom()) : rooms.JoinAny(search_->Wanted());
        if (co_await Over(entered)) {
            const auto wasWithTeam = New<bool>(false);
            co_await StayInRoom(wasWithTeam);
            if (*wasWithTeam) // teammates end their search when they lose a player, who must not go on searching alone
                co_return GoHome();
            continue;
        }
        const std::optional<double> pause = search_->NextTry(world);
        isInVain = !pause;
        co_await Seconds(pause.value_or(opens ? 1 : 0));
    }
}

/// Enters the lobby, unless the player is in it already. Waits until there is a connection and the player has left the last room.
Routine GuildFightMatching::Reach(room::Lobby lobby)
{
    while (!rooms.IsInLobby() || rooms.Lobby() != lobby) {
        co_await Until([this] { return rooms.IsConnected() && !rooms.IsInRoom(); });
        TipPort::ViewBlock(*this);
        co_await Over(rooms.JoinLobby(lobby));
        TipPort::ViewUnblock(*this);
    }
}

/// Waits in a room in which two guilds meet, until the player leaves it. The room's master requests the battle server when both teams are
/// complete. Sets `wasWithTeam` if teammates were in the room until then.
Routine GuildFightMatching::StayInRoom(Ptr<bool> wasWithTeam)
{
    if (search_->IsMisled(rooms)) {
        constexpr double pause = 0.5;
        rooms.Leave(Leaving::ForGood);
        co_await Seconds(pause);
        co_return;
    }
    constexpr double longestWait = 3; // seconds that teammates get to follow into the room
    // a master from another guild may be a cheat, who could end the next search in this room, too
    opensRoom_ = !rooms.Master() || !search_->IsOfTeam(*rooms.Master());
    for (const double since = world.clock.RealNow(); rooms.IsInRoom(); co_await NextFrame()) {
        *wasWithTeam = search_->HasCompany(rooms);
        if (IsBeginning())
            continue;
        if (search_->isCalledOff && (search_->IsTogether(rooms) || world.clock.RealNow() - since > longestWait))
            list_->View()->Call(To::All, "BackPiPei", std::string("backClose"));
        else if (rooms.IsMaster() && search_->IsComplete(rooms))
            CallBattleServer(/*blocksAll=*/false);
        else if (rooms.IsMaster())
            SendIdlersAway();
    }
}

void GuildFightMatching::GoHome() { Go(Phase::Returning, ComeHome()); }

/// Ends the search and returns to the guild's room, where the team gathers again. If that room no longer exists, it is created again under
/// the same name. If it can't be entered, the player returns to the list of rooms.
Routine GuildFightMatching::ComeHome()
{
    using room::Refusal;
    StopDownTime();
    ppz->Shown(false);
    TipPort::ViewUnblock(*this);
    rooms.Leave(Leaving::ForGood);
    while (true) {
        co_await Reach(GuildLobby());
        spdlog::debug("开始返回公会大厅{}", oldName); // "returning to the guild's lobby"
        Refusal why = (co_await Over(rooms.Join(oldName))).why;
        if (why == Refusal::NoSuchRoom) {
            spdlog::debug("加入前公会房间失败，尝试创建"); // "the guild's room can't be joined, trying to create it"
            why = (co_await Over(rooms.JoinOrCreate(oldName, GuildRoom(*vo->dataBase, oldName, GuildLobby())))).why;
        }
        if (why == Refusal::None)
            co_return;
        if (why != Refusal::NoAnswer && why != Refusal::NotNow)
            break;
        co_await Seconds(1);
    }
    TipPort::ViewSys(Language::DebugGet(18512)); // "Nobody can join that room any more."
    object->Active(false);
    list_->object->Active(true);
    list_->SetData(vo);
}

/// Rooms in which two guilds meet are in a lobby of their own.
bool GuildFightMatching::IsInFightRoom() const { return search_ && rooms.IsInRoom() && rooms.Current()->lobby == typedLobby(); }

// In a room with another guild, the players' guilds aren't compared, as a client can claim to be of any guild.
bool GuildFightMatching::IsOfTeam(const room::Player& player) const { return !IsInFightRoom() || search_->IsOfTeam(player); }

/// Starts the countdown of the search.
void GuildFightMatching::StarDownTime()
{
    timeCurr = timeOver;
    CancelLater("DelayClose");
    Repeat(0, 1, "RepeatingTime");
    _BtnMatch->touch = Touchable::Off;
}

/// Stops the countdown of the search.
void GuildFightMatching::StopDownTime()
{
    CancelLater("RepeatingTime");
    _BtnMatch->touch = Touchable::On;
    _BtnMatch->text = Language::DebugGet(18523); // "Find a match"
}

/// Counts down the seconds of the search. The countdown pauses while both teams wait for a battle server, but for a minute at most, as a
/// cheat who is the room's master may never request one.
void GuildFightMatching::RepeatingTime()
{
    constexpr int32_t longest = 60;
    if (timeCurr < 1 || (search_->IsComplete(rooms) && ++search_->waited < longest))
        return;
    _BtnMatch->text = Language::DebugGet(18522, { std::to_string(timeCurr) }); // "Looking… {0}"
    ppztime->text = std::to_string(timeCurr);
    if (--timeCurr > 0)
        return;
    StopDownTime();
    TipPort::ViewSys(Language::DebugGet("rooms/nobody"));
    if (rooms.IsInRoom() && rooms.IsMaster())
        list_->View()->Call(To::All, "BackPiPei", std::string("backClose"));
    constexpr double pause = 0.5;
    Later(pause, "DelayClose"); // needed if the room's master, who notifies the others, has left
}

/// Removes the players of another guild if their team doesn't become complete in time. Honest teammates follow their owner within seconds,
/// but a cheat could block the room forever.
void GuildFightMatching::SendIdlersAway()
{
    std::vector<Ptr<room::Player>> strangers;
    std::ranges::copy_if(Others(), std::back_inserter(strangers), [this](const auto& each) { return !search_->IsOfTeam(*each); });
    // nobody to remove, or the others are waiting for this team
    if (std::ranges::all_of(strangers, &M_Utility::IsRobot) || !search_->IsTogether(rooms))
        return;
    search_->idleFor += world.clock.RealDelta();
    if (search_->idleFor < search_->Patience())
        return;
    search_->EndIdling(**std::ranges::find_if_not(strangers, &M_Utility::IsRobot));
    for (const Ptr<room::Player>& player : strangers) {
        if (M_Utility::IsRobot(player)) // residents leave by themselves, together with the player who called them
            continue;
        GuildFightSearch::LetDown(*player, strangers.size() == 1);
        rooms.Remove(*player);
    }
}

// ---- Events of the rooms ----

/// Called after each connection, and after leaving a room. If the player has left the guild's room for good, the city's window closes.
void GuildFightMatching::OnServerReached()
{
    DropOthers();
    if (phase_ == Phase::Gathering || phase_ == Phase::Leaving)
        CloseCity();
}

/// After a search or a fight, the team is back in its old room.
void GuildFightMatching::OnRoomJoined()
{
    BaseNetConnection::OnRoomJoined();
    if (phase_ != Phase::Returning)
        return;
    spdlog::debug("已经回到了旧的房间"); // "back in the old room"
    if (rooms.IsMaster())
        list_->UpRoomInfoToSQL(0, 1); // the room can be joined again
    constexpr double rest = 3;
    if (search_ && search_->isCalledOff)
        restsUntil_ = world.clock.RealNow() + rest;
    init(vo, oldName);
}

/// If this player is the room's master: removes players who may not stay, and stores the first one from another guild as the owner of the
/// second team, so that its members find the room.
void GuildFightMatching::OnPlayerEntered(const Ptr<room::Player>& player)
{
    BaseNetConnection::OnPlayerEntered(player);
    spdlog::debug("新玩家加入: {}", player->user); // "a new player has joined"
    if (!rooms.IsMaster() || player->user == room::BattleServerUser)
        return;
    if (!IsInFightRoom())
        return SendStrangerAway(player);
    const bool isStranger = !search_->IsOfTeam(*player) && !M_Utility::IsRobot(player);
    if (GuildFightSearch::HasLetDown(*player) || (isStranger && search_->WantsResidents()))
        return rooms.Remove(*player);
    const int32_t guild = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERGUILDID, 0);
    // "C1" is the owner of the second team, and "C3" the guild of the first.
    if (M_Utility::GetNetRoomProperties("C1", 0) <= 0 && guild != M_Utility::GetNetRoomProperties("C3", 0))
        M_Utility::SetNetRoomProperties({ { "C1", values::ParseInt(player->user) } });
}

/// Removes a player who isn't a member of the guild according to the game server. The player's client could claim anything.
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

/// Ends the search when a member of the own team has left. When the other guild has left, makes its place free for the next one.
void GuildFightMatching::OnPlayerLeft(const Ptr<room::Player>& player)
{
    BaseNetConnection::OnPlayerLeft(player);
    if (!IsInFightRoom())
        return;
    // If a player leaves for good while the battle server is the room's master, either the battle server has removed the player, for
    // example for claiming a false guild, or the player has given up. Both ways, the others get no battle.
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
    // The other guild may have opened this room. Now this team is the first one, so the keys must name its owner and guild.
    const int32_t nobody = search_->WantsResidents() ? GuildFightSearch::ForResidents : 0;
    M_Utility::SetNetRoomProperties({ { "C0", search_->Who().owner }, { "C1", nobody }, { "C3", GuildId() } });
}

void GuildFightMatching::OnRoomLeft()
{
    BaseNetConnection::OnRoomLeft();
    if (phase_ == Phase::Gathering)
        TipPort::ViewSys(Language::DebugGet("rooms/removed"));
    DisconnectedSpawner();
}

/// A player who loses the connection in the guild's room returns to it.
void GuildFightMatching::OnDisconnected(const std::string& why)
{
    BaseNetConnection::OnDisconnected(why);
    if (phase_ == Phase::Gathering)
        GoHome();
    DisconnectedSpawner();
}
