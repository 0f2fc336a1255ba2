#include "features/rooms/screens/guildwar/guildfightmatching.h"

#include "battle/flow/gameinfo.h"
#include "battle/net/roomteam.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/ports/dataport.h"
#include "data/ports/guild.h"
#include "data/ports/guildfight.h"
#include "data/ports/user.h"
#include "data/records/guild.h"
#include "data/records/guildfight.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "data/tables/guild.h"
#include "data/tables/language.h"
#include "features/heroes/model/formationvo.h"
#include "features/rooms/model/roombattle.h"
#include "features/rooms/model/roomplayer.h"
#include "features/rooms/screens/roomheroheads.h"
#include "features/rooms/screens/guildwar/guildfightroomview.h"
#include "features/town/model/localrolecreater.h"
#include "net/request.h"
#include "net/socketcontroller.h"
#include "platform/guid.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/uiviewname.h"

DESCRIBE(GuildFightMatching, timeOver, places, calls, ppz, TxtGuildCityName, txtCitySorce, ppztime, _BtnMatch, btnTellAll, formationCell,
    listFroamt, ClickToMatch, test, SendWorld, OnClickFormation, exit, RepeatingTime, DelayClose, TallAllTime, BeginSearch, Search)

using M::Language;
using M::Battle::GameInfo;
using Const = ConstUtility;

namespace {

/// The city's window is no place to come back to.
void CloseCity()
{
    MainTopBtn::Forget({ UIViewName::GUILD_FIGHT_ROOM });
    MainController::CloseUI(UIViewName::GUILD_FIGHT_ROOM);
}

constexpr uint8_t filtered = 2;
constexpr int32_t keeps = 60'000;
constexpr int32_t searches = 180'000; // milliseconds, at most

const User& Me() { return *DataPort::user->data; }
int32_t GuildId() { return DataPort::guild->userGuild->id; }

/// Returns the first component below an element that is a `Role`, also if it is of a derived class.
template <class Role>
Ref<Role> RoleOf(const Ref<Widget>& element)
{
    for (const Ref<Component>& part : element->object->FindAll<Component>(Look::Everywhere))
        if (auto* role = dynamic_cast<Role*>(part.Get()))
            return Ref<Role>(role, *part);
    return nullptr;
}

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
        .keepsAway = keeps,
        .keepsEmpty = searches,
        .listed = { "C2", "C3", Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMBATTLESCENE } };
    plan.keys = RoomPlayer::Join({ CommonKeys(city),
        { { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_GUILDFIGHT }, { Const::NETROOMPLAYERS, "" },
            { Const::NETROOMSCENEDATA, "Chapter_" + scene }, { Const::NETROOMBATTLESCENE, scene } } });
    plan.lobby = lobby;
    return plan;
}

room::Lobby GuildFightMatching::typedLobby() const { return { "GuildMatching" + GlobalData::I()->roomnetLobby(), filtered }; }
room::Lobby GuildFightMatching::GuildLobby() const { return RoomList()->typedLobby(); }

Ref<RoomView> GuildFightMatching::PageView() { return RoomList()->View(); }

Ref<GuildFightRoomView> GuildFightMatching::RoomList() const
{
    for (Ref<GameObject> above = transform->Parent(); above; above = above->transform->Parent()) {
        const auto found = above->FindAll<GuildFightRoomView>(Look::Everywhere);
        if (!found.empty())
            return found.front();
    }
    return nullptr;
}

// ---- The panel ----

void GuildFightMatching::OnCreate()
{
    constexpr int32_t most = 3;
    _BtnMatch->text = Language::DebugGet(18523);
    for (int32_t i = 0; i < most; ++i)
        MatchPlayerList.push_back(templates.Make("GuildFightPlayerIcon", *places)->Find<Widget>());
    listFroamt->changed.Add(*this, &GuildFightMatching::ChangHeroPet);
    callFriend = RoleOf<GuildFightCalls>(templates.Make("GuildFightCallFriend", *calls)->Find<Widget>());
    formationCell->onPointerClick = [self = Ref<GuildFightMatching>(*this)](const Ref<CommonCell>&) {
        if (self)
            self->OnClickFormation();
    };
}

void GuildFightMatching::OnEnable()
{
    const auto placed = DataPort::pet->GetUserPetsInPosition(FormationType::GUILDFIGHT);
    mainRole = placed.empty() ? DataPort::pet->GetRoleMain() : placed.front();
    RoomBattle::OnServerCall().Remove(*this, &GuildFightMatching::BattleStartD);
    RoomBattle::OnServerCall().Add(*this, &GuildFightMatching::BattleStartD);
    SetFormationIcon();
}

void GuildFightMatching::OnDisable() { RoomBattle::OnServerCall().Remove(*this, &GuildFightMatching::BattleStartD); }

void GuildFightMatching::OnDestroy()
{
    CancelLater();
    if (ppz)
        ppz->object->Destroy();
    if (phase_ != Phase::Starting || !GameInfo::isLoadFight()) { // whoever is removed from the guild just now fights no more
        if (phase_ == Phase::Gathering && IsLast() && DataPort::guild->userGuild)
            SocketController::api("GuildFight.delRoom", { { "room_id", oldName } }, {}, {}, Curtain::Hide);
        HandOver();
        rooms.Disconnect(Leaving::ForGood);
    }
    BaseNetConnection::OnDestroy();
}

/// Called residents don't stay without a player, and whoever is away may not come back.
bool GuildFightMatching::IsLast() const
{
    return rooms.IsInRoom() && std::ranges::none_of(rooms.Members(), [](const Ptr<room::Player>& player) {
        return !player->isMe && !player->isAway && !M_Utility::IsRobot(player);
    });
}

/// The room is kept for whoever leads the team, who may only be searching with it.
void GuildFightMatching::HandOver()
{
    const auto isHere = [](const Ptr<room::Player>& player) { return !player->isAway && !M_Utility::IsRobot(player); };
    const auto others = Others();
    const auto next = std::ranges::find_if(others, isHere);
    if (phase_ == Phase::Gathering && rooms.IsInRoom() && rooms.IsMaster() && next != others.end())
        rooms.SetMaster(**next);
}

void GuildFightMatching::SetFormationIcon()
{
    formationCell->Data(New<CommonCellData>(mainRole));
    listFroamt->InitFormation(FormationType::GUILDFIGHT);
}

void GuildFightMatching::init(Ptr<GuildFightMapCell_VO> city, const std::string& oldname)
{
    TipPort::ViewUnblock(*this);
    vo = std::move(city);
    oldName = oldname;
    const Base_guild_fight& row = *vo->dataBase;
    Request("GuildFight.readyFight", { { "cid", row.id } }).Quietly().Send(*this, [](GuildFightMatching& team, const json::object& reply) {
        team.callFriend->SetData(reply, team.vo->dataBase);
    });
    TxtGuildCityName->text = vo->cityFirst
        ? Language::DebugGet(18518, { row.name, fmt::format("<color=#FF671A>{}</color>", Escaped(vo->cityFirst->name)) })
        : Language::DebugGet(18519, { row.name });
    txtCitySorce->text = Language::DebugGet(18506, { row.seize });
    _BtnMatch->Shown(false);
    ppz->Shown(false);
    phase_ = Phase::Gathering;
    isLeaving_ = false;
    search_.reset();
    playernum = 0;
    sendWordTime = 0;
    CancelLater("TallAllTime");
    TallAllTime();
    DisconnectedSpawner();
}

void GuildFightMatching::OnAfterFrame()
{
    BaseNetConnection::OnAfterFrame();
    if (!rooms.IsInRoom() || IsBeginning())
        return;
    if (phase_ == Phase::Gathering && MustRenewMembers(Present(), playernum, Changetime))
        UpdataMatchPanel();
    if (phase_ != Phase::Searching || !search_->isInRoom)
        return;
    search_->hadCompany = search_->HasCompany(rooms);
    constexpr double longestWait = 3; // for those of the team who follow into the room
    if (search_->isCalledOff && (search_->IsTogether(rooms) || world.clock.RealNow() - search_->joinedAt > longestWait))
        RoomList()->View()->Call(To::All, "BackPiPei", std::string("backClose"));
    else if (rooms.IsMaster() && search_->IsComplete(rooms))
        CallBattleServer(false);
    else if (rooms.IsMaster())
        SendIdlersAway();
}

/// The members of the other guild's team follow its owner within seconds. Whoever waits there for longer may only want to keep all others
/// away, and friends of theirs could take turns.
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

void GuildFightMatching::UpdataMatchPanel()
{
    const size_t most = rooms.Current()->options.places;
    const bool isMaster = rooms.IsMaster();
    _BtnMatch->Shown(isMaster);
    btnTellAll->Shown(isMaster && rooms.Members().size() < most);
    if (isMaster)
        RoomList()->UpRoomInfoToSQL(rooms.Members().size() >= most ? 1 : 0, 1);
    std::vector<std::string> roster;
    size_t next = 1;
    for (const Ptr<room::Player>& player : rooms.Members()) {
        const auto text = [&](const char* key) { return M_Utility::GetNetPlayerProperties<std::string>(player, key); };
        const auto number = [&](const char* key) { return std::to_string(M_Utility::GetNetPlayerProperties(player, key, 0)); };
        const auto heroes = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERHEROID, std::vector<int32_t>());
        const std::string hero = std::to_string(heroes.empty() ? 0 : heroes.front());
        const std::vector<std::string> shown { text(Const::NETPLAYERICON), text(Const::NETPLAYERLV), hero, number(Const::NETPLAYERUID),
            RoomPlayer::Shown(*player), text(Const::NETPLAYERPOWER), number(Const::NETPLAYERPID), number(Const::NETPLAYERGROW),
            number(Const::NETPLAYERUPGRADE) };
        const size_t place = player == rooms.Master() ? 0 : next++;
        if (place < MatchPlayerList.size())
            RoleOf<GuildFightPlace>(MatchPlayerList[place])->setData(shown, isMaster);
        if (player->user != room::BattleServerUser)
            roster.push_back(fmt::format("{},{},{},{},{},{},{},{}", RoomPlayer::Part(shown[0], 90), RoomPlayer::Part(shown[1], 30),
                shown[2], shown[3], RoomPlayer::WithoutCommas(text(Const::NETPLAYERNAME)), shown[6], shown[7], shown[8]));
    }
    for (size_t place = next; place < MatchPlayerList.size(); ++place)
        RoleOf<GuildFightPlace>(MatchPlayerList[place])->setNull();
    for (size_t place = 0; place < MatchPlayerList.size(); ++place)
        MatchPlayerList[place]->Shown(place < size_t(vo->dataBase->type));
    if (isMaster)
        M_Utility::SetNetRoomProperties({ { Const::NETROOMPLAYERINFO, roster } });
}

// ---- The hero ----

void GuildFightMatching::OnClickFormation()
{
    const auto showBar = [](bool isShown) {
        if (GuildFightMap::instance())
            GuildFightMap::instance()->SetTopRectShowHide(isShown);
    };
    const auto lineUp = New<FormationV2VO>();
    lineUp->type = FormationType::GUILDFIGHT;
    lineUp->btnType = 1;
    lineUp->fujiangShow = false;
    lineUp->API_CB = [self = Ref<GuildFightMatching>(*this)] {
        if (self)
            self->ChangHeroPet();
    };
    lineUp->DestroyCB = [showBar] { showBar(true); };
    showBar(false);
    MainController::OpenUI(UIViewName::FORMATION, { .data = lineUp });
}

void GuildFightMatching::ChangHeroPet()
{
    DataPort::pet->currFormation = FormationType::GUILDFIGHT;
    const auto placed = DataPort::pet->GetUserPetsInPosition(FormationType::GUILDFIGHT);
    mainRole = placed.empty() ? DataPort::pet->GetRoleMain() : placed.front();
    spdlog::debug("公会布阵  {}", mainRole->BasePet()->name);
    M_Utility::SetNetPlayerProperties(RoomPlayer::Join({ RoomPlayer::Hero(*mainRole), RoomPlayer::Card(*mainRole) }));
    SetFormationIcon();
}

// ---- Calling others ----

void GuildFightMatching::SendWorld()
{
    if (!rooms.IsInRoom() || !rooms.IsMaster())
        return;
    const std::string invitation
        = fmt::format("{},{},{},{}", Me().uid, vo->dataBase->id, RoomPlayer::WithoutCommas(Me().name), rooms.Current()->name);
    Request("GuildFight.inviteOther", { { "prote", invitation } }).Locks(btnTellAll).Send(*this, [](GuildFightMatching& team) {
        constexpr int32_t pause = 60;
        team.sendWordTime = pause;
        team.Repeat(0, 1, "TallAllTime");
    });
}

void GuildFightMatching::TallAllTime()
{
    const bool canCall = sendWordTime < 2; // the last second isn't shown
    btnTellAll->text = canCall ? Language::DebugGet(14013) : Language::DebugGet(18524, { sendWordTime });
    btnTellAll->touch = canCall ? Touchable::On : Touchable::Off;
    btnTellAll->grey = !canCall;
    if (canCall)
        CancelLater("TallAllTime");
    else
        --sendWordTime;
}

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
        RoomList()->UpRoomInfoToSQL(1, 1);
    RoomList()->View()->Call(To::All, "BackPiPei", std::string("startPiPei"));
}

/// Between two rooms nobody could hear it: the team is told once it is together again. If its owner never opens a room for that, the player
/// goes home alone.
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

/// A search covers the whole screen. Whoever has stopped one has time to leave the team before the next, and else follows the others.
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

/// Keys tell of a guild, but may lie.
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

/// While both teams are there, they wait for a battle server, and nobody's time runs out. But nobody waits for ever, as who leads the room
/// may be a cheat who never calls one.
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
    staysAtHome_ = search_->isInRoom && !rooms.IsMaster();
    if (rooms.IsInRoom() && rooms.IsMaster())
        RoomList()->View()->Call(To::All, "BackPiPei", std::string("backClose"));
    constexpr double pause = 0.5;
    Later(pause, "DelayClose"); // also when the master has gone
}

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

void GuildFightMatching::OnJoinAnyFailed(room::Refusal)
{
    if (phase_ != Phase::Searching)
        return;
    if (const std::optional<double> pause = search_->NextTry(world))
        Later(*pause, "Search");
    else
        OpenFightRoom();
}

void GuildFightMatching::OpenFightRoom()
{
    spdlog::debug("没有合适的战斗房间自己创建");
    DropOthers();
    rooms.JoinOrCreate(NewGuid(), search_->NewRoom());
}

/// Keys may lie about the guild. A stranger would take a member's place, and leave in the middle of the search.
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

/// The first of another guild is its owner, whom its members look for.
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

/// A team that isn't complete finds nobody. When the other guild has gone, the room is open for the next one.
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
            RoomList()->UpRoomInfoToSQL(0, 1);
        StopDownTime();
        constexpr double rest = 3;
        if (search_ && search_->isCalledOff)
            restsUntil_ = world.clock.RealNow() + rest;
        init(vo, oldName);
    }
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

/// When the guild's room is gone meanwhile, it is opened anew under the same name. One that others have filled is theirs now.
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
    const Ref<GuildFightRoomView> list = RoomList();
    object->Active(false);
    list->object->Active(true);
    list->SetData(vo);
}

void GuildFightMatching::OnCreateFailed(room::Refusal)
{
    if (phase_ != Phase::Returning)
        return;
    spdlog::debug("创建前公会房间失败，尝试加入");
    rooms.Join(oldName);
}

// ---- The battle ----

/// Who leads the room may have called the battle server before the whole team was there, to fight two against one.
void GuildFightMatching::BattleStartD()
{
    if (phase_ != Phase::Searching)
        return;
    if (!search_->IsTogether(rooms))
        return SearchOn();
    phase_ = Phase::Starting;
    StopDownTime();
    CloseRoom();
    starting_ = Start(ProcessStartBattle());
}

/// Whoever searches alone looks for others when the opponent has gone before the battle could begin. A larger team would lose each other on
/// the way and goes back to the guild's room.
Routine GuildFightMatching::ProcessStartBattle()
{
    const auto fetched = New<Fetched>();
    const auto begun = New<bool>(false);
    GameInfo::netUserPet.clear();
    GameInfo::SetNetUserPet(rooms.Me()->number, 0, mainRole);
    co_await MeetOthers(fetched, 0);
    if (!fetched->failed) {
        json::object battle = BattleData();
        const bool hasOpponents = battle.at("gid2") != 0;
        if (!hasOpponents && search_->IsAlone())
            co_return SearchOn();
        if (hasOpponents) {
            Quorl2::Walk::LocalRoleCreater::SavePos(false);
            co_await RoomBattle::Load(nullptr, std::move(battle), begun);
        }
    }
    if (*begun)
        co_return;
    staysAtHome_ = true;
    TipPort::ViewUnblock(*this);
    TipPort::ViewRetry(Language::DebugGet(22012), [self = Ref<GuildFightMatching>(*this)] {
        if (self && self->phase_ == Phase::Starting)
            self->GoHome();
    });
}

/// The room of the fight is closed by now, so others are looked for from a new one, which the team's owner opens.
void GuildFightMatching::SearchOn()
{
    if (search_->isCalledOff)
        return GoHome();
    staysAtHome_ = true;
    phase_ = Phase::Searching;
    search_->isInRoom = false; // whoever else of the team is there does the same
    StarDownTime();
    rooms.Leave(Leaving::ForGood);
}

/// Who fights whom, for the game server.
json::object GuildFightMatching::BattleData() const
{
    std::string ours = std::to_string(Me().uid), theirs;
    int32_t guild = 0;
    for (const Ptr<room::Player>& player : Others()) {
        const int32_t of = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERGUILDID, 0);
        if (of == GuildId()) {
            ours += "," + player->user;
        } else {
            theirs += (theirs.empty() ? "" : ",") + player->user;
            guild = of;
        }
    }
    return { { "unique_code", rooms.Current()->name }, { "city", vo->dataBase->id }, { "gameTime", vo->dataBase->gameTime },
        { "gid1", GuildId() }, { "uid1", ours }, { "gid2", guild }, { "uid2", theirs } };
}

// ---- The way out ----

/// The last player takes the room off the guild's list. Whoever is still on the way back from a search doesn't go there any more.
void GuildFightMatching::exit()
{
    phase_ = Phase::Gathering;
    if (!rooms.IsInRoom())
        return CloseCity();
    isLeaving_ = true;
    HandOver();
    const auto leave = [](GuildFightMatching& team) { team.rooms.Leave(Leaving::ForGood); };
    if (!IsLast())
        return leave(*this);
    spdlog::debug("删除sql");
    Request("GuildFight.delRoom", { { "room_id", oldName } }).Send(*this, leave, leave);
}
