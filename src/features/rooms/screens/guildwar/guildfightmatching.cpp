#include "features/rooms/screens/guildwar/guildfightmatching.h"

#include "battle/flow/gameinfo.h"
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
    listFroamt, ClickToMatch, test, SendWorld, OnClickFormation, exit, RepeatingTime, DelayClose, TallAllTime, Search)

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
constexpr double longestPause = 8, longestDelay = 3; // seconds between searches
constexpr int32_t mostLetDowns = 3; // then a player may not come any more during this search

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

/// What rooms of both kinds hold.
room::Keys CommonKeys(const Base_guild_fight& city)
{
    const std::vector<int32_t> numbers;
    return { { "C2", city.id }, { "C3", GuildId() }, { Const::NETROOMTYPE, city.type }, { Const::NETROOMINGAMEVIEWID, numbers },
        { Const::NETROOMPLAYERINFO, std::vector<std::string>() }, { Const::NetRoomCampScore1, 10 }, { Const::NetRoomCampScore2, 10 },
        { Const::NETROOMGAMESTATE, 0 }, { Const::NETROOMWINNER, numbers }, { Const::NETROOMLOSSER, numbers },
        { Const::NETROOMMASTERUID, 0 } };
}

void AddOnce(std::vector<std::string>& users, const std::string& user)
{
    if (std::ranges::find(users, user) == users.end())
        users.push_back(user);
}

}

room::Plan GuildFightMatching::GuildRoom(const Base_guild_fight& city, const std::string& scene, const room::Lobby& lobby)
{
    room::Plan plan;
    plan.options = { .places = uint8_t(city.type),
        .keepsAway = keeps,
        .listed = { "C2", "C3", Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMBATTLESCENE } };
    plan.keys = RoomPlayer::Join({ CommonKeys(city),
        { { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_GUILDFIGHT }, { Const::NETROOMPLAYERS, "" },
            { Const::NETROOMSCENEDATA, "Chapter_" + scene }, { Const::NETROOMBATTLESCENE, scene } } });
    plan.lobby = lobby;
    return plan;
}

room::Lobby GuildFightMatching::typedLobby() const { return { "GuildMatching" + GlobalData::I()->roomnetLobby(), filtered }; }
room::Lobby GuildFightMatching::GuildLobby() const { return RoomList()->typedLobby(); }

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
    if (!isStarting_) {
        if (rooms.IsInRoom() && !isFightRoom && rooms.IsMaster() && rooms.Members().size() == 1 && DataPort::guild->userGuild)
            SocketController::api("GuildFight.delRoom", { { "room_id", oldName } }, {}, {}, Curtain::Hide);
        LeaveForGood();
    }
    BaseNetConnection::OnDestroy();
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
    IsMatching = IsBacking = IsMaster = isFightRoom = hasCancelled_ = isStarting_ = false;
    playernum = 0;
    leaderUserId.clear();
    OldRoomMasterId = -1;
    sendWordTime = 0;
    CancelLater("TallAllTime");
    TallAllTime();
    DisconnectedSpawner();
}

void GuildFightMatching::OnAfterFrame()
{
    BaseNetConnection::OnAfterFrame();
    if (!rooms.IsInRoom() || !rooms.Current()->options.isOpen)
        return;
    if (!IsMatching && !IsBacking) {
        const auto changed = M_Utility::GetNetRoomProperties<std::string>(Const::TEAMBOSSCHANGEHEROTIME);
        if (rooms.Members().size() != playernum || changed != Changetime)
            UpdataMatchPanel();
        Changetime = changed;
    }
    const auto needed = 2 * vo->dataBase->type;
    const auto isWelcome = [this](const Ptr<room::Player>& player) { return !HasLetDown(*player); };
    if (isFightRoom && IsMatching && !isStarting_ && rooms.IsMaster() && std::ranges::count_if(rooms.Members(), isWelcome) >= needed) {
        if (!isRequestSpawn)
            StopDownTime();
        CallBattleServer(false);
    }
}

void GuildFightMatching::UpdataMatchPanel()
{
    const size_t most = rooms.Current()->options.places;
    const bool isMaster = rooms.IsMaster();
    _BtnMatch->Shown(isMaster);
    btnTellAll->Shown(isMaster);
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
            text(Const::NETPLAYERNAME), text(Const::NETPLAYERPOWER), number(Const::NETPLAYERPID), number(Const::NETPLAYERGROW),
            number(Const::NETPLAYERUPGRADE) };
        const size_t place = player == rooms.Master() ? 0 : next++;
        if (place < MatchPlayerList.size())
            RoleOf<GuildFightPlace>(MatchPlayerList[place])->setData(shown, isMaster);
        if (player->user != room::BattleServerUser)
            roster.push_back(fmt::format("{},{},{},{},{},{},{},{}", shown[0], shown[1], shown[2], shown[3],
                RoomPlayer::WithoutCommas(shown[4]), shown[6], shown[7], shown[8]));
    }
    for (size_t place = next; place < MatchPlayerList.size(); ++place)
        RoleOf<GuildFightPlace>(MatchPlayerList[place])->setNull();
    for (size_t place = 0; place < MatchPlayerList.size(); ++place)
        MatchPlayerList[place]->Shown(place < size_t(vo->dataBase->type));
    if (isMaster)
        M_Utility::SetNetRoomProperties({ { Const::NETROOMPLAYERINFO, roster } });
    playernum = rooms.Members().size();
    OldRoomMasterId = rooms.Master() ? values::ParseInt(rooms.Master()->user) : -1;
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

/// Another hero changes what everybody's panel shows. Only the master may say so to the room.
void GuildFightMatching::OnPlayerProperties(const Ptr<room::Player>&, const room::Keys& changed)
{
    if (rooms.IsInRoom() && rooms.IsMaster() && changed.Has(Const::NETPLAYERHEROID))
        M_Utility::SetNetRoomProperties({ { Const::TEAMBOSSCHANGEHEROTIME, fmt::format("{:.3f}", rooms.Time()) } });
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
    const bool canCall = sendWordTime < 1;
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
    if (rooms.Members().size() < size_t(vo->dataBase->type))
        return TipPort::ViewSys(Language::DebugGet(18520));
    leaderUserId.clear();
    if (rooms.IsMaster())
        RoomList()->UpRoomInfoToSQL(1, 1);
    RoomList()->View()->Call(To::All, "BackPiPei", std::string("startPiPei"));
}

void GuildFightMatching::test()
{
    if (std::exchange(hasCancelled_, true) || isStarting_)
        return;
    if (rooms.IsInRoom())
        RoomList()->View()->Call(To::All, "BackPiPei", std::string("backClose"));
    else
        TakeCall("backClose");
}

void GuildFightMatching::TakeCall(const std::string& tip)
{
    if (tip == "startPiPei") {
        IsBacking = false;
        IsMatching = true;
        IsMaster = rooms.IsMaster();
        searchPause_ = 1;
        hasLookedAgain_ = false;
        letDown_.clear(); // also who means well may lose the line three times in an evening
        team_.clear();
        for (const Ptr<room::Player>& player : rooms.Members())
            AddOnce(team_, player->user);
        leaderUserId = team_;
        StarDownTime();
        ppz->Shown(true);
        if (const Ref<GameObject> top = MainController::ContainerFrontTop())
            ppz->transform->Parent(top, Placement::KeepLocal);
    } else if (tip == "backClose") {
        if (!IsMatching || isStarting_)
            return;
        IsMatching = false;
        IsBacking = true;
        CancelLater("DelayClose");
        CancelLater("Search");
        StopDownTime();
        ppz->Shown(false);
    } else {
        return;
    }
    if (rooms.IsInRoom())
        rooms.Leave(Leaving::ForGood);
    else if (IsBacking)
        rooms.JoinLobby(GuildLobby());
}

/// Keys tell of a guild, but may lie.
bool GuildFightMatching::IsOfTeam(const room::Player& player) const
{
    return !isFightRoom || std::ranges::find(team_, player.user) != team_.end();
}

/// Whoever keeps coming without ever fighting would keep others from coming.
bool GuildFightMatching::HasLetDown(const room::Player& player) const
{
    const auto times = letDown_.find(player.user);
    return times != letDown_.end() && times->second >= mostLetDowns;
}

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

void GuildFightMatching::RepeatingTime()
{
    if (timeCurr < 1)
        return;
    _BtnMatch->text = Language::DebugGet(18522, { std::to_string(timeCurr) });
    ppztime->text = std::to_string(timeCurr);
    if (--timeCurr > 0)
        return;
    StopDownTime();
    staysAtHome_ = isFightRoom && !rooms.IsMaster();
    if (rooms.IsInRoom() && rooms.IsMaster())
        RoomList()->View()->Call(To::All, "BackPiPei", std::string("backClose"));
    constexpr double pause = 0.5;
    Later(pause, "DelayClose"); // also when the master has gone
}

/// Called at the first connection, and after each room that was left.
void GuildFightMatching::OnServerReached()
{
    DropOthers();
    if (IsMatching) {
        TipPort::ViewBlock(*this);
        rooms.JoinLobby(typedLobby());
    } else if (IsBacking) {
        rooms.JoinLobby(GuildLobby());
    } else {
        CancelLater("TallAllTime");
        CloseCity();
    }
}

void GuildFightMatching::OnLobbyJoined()
{
    if (IsMatching) {
        spdlog::debug("已经加入战斗大厅，开始匹配");
        TipPort::ViewUnblock(*this); // the search can be cancelled
        constexpr double pause = 0.5;
        std::exchange(isMisled_, false) ? Later(pause, "Search") : Search();
    } else if (IsBacking) {
        spdlog::debug("开始返回公会大厅{}", oldName);
        rooms.Join(oldName);
    }
}

/// The owner looks for another guild's room that has no opponent yet; the others follow the owner. Whoever waited there in vain the last
/// time, or was sent away, opens a room at once.
void GuildFightMatching::Search()
{
    if (!IsMatching || rooms.IsInRoom())
        return;
    if (IsMaster && staysAtHome_)
        return OpenFightRoom();
    const int32_t city = vo->dataBase->id;
    std::string filter;
    if (IsMaster) {
        std::erase(leaderUserId, Const::MASTERUID);
        AddOnce(leaderUserId, std::to_string(Me().uid));
        filter = fmt::format("C2 = {} AND C3 != {} AND C1 = 0", city, GuildId());
    } else {
        leaderUserId.clear();
        filter = fmt::format("(C0 = {0} OR C1 = {0}) AND C2 = {1}", OldRoomMasterId, city);
    }
    rooms.JoinAny({ filter, uint8_t(2 * vo->dataBase->type + 2), leaderUserId, typedLobby() });
}

void GuildFightMatching::OnJoinAnyFailed(room::Refusal)
{
    if (!IsMatching)
        return;
    if (IsMaster && !std::exchange(hasLookedAgain_, true)) // two who begin at the same moment would each wait in a room of their own
        return Later(longestDelay * world.random.Share(), "Search");
    if (IsMaster) {
        spdlog::debug("没有合适的战斗房间自己创建");
        return OpenFightRoom();
    }
    if (searchPause_ > longestPause)
        return TakeCall("backClose"); // the owner would have opened one by now, and has given up
    spdlog::debug("等待房主创建战斗房间");
    Later(searchPause_, "Search");
    searchPause_ *= 2;
}

void GuildFightMatching::OpenFightRoom()
{
    const Base_guild_fight& city = *vo->dataBase;
    room::Plan plan;
    plan.options = { .places = uint8_t(2 * city.type + 2),
        .listed
        = { "C0", "C1", "C2", "C3", Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMBATTLESCENE } };
    plan.keys = RoomPlayer::Join({ { { "C0", Me().uid }, { "C1", 0 } }, CommonKeys(city),
        { { Const::NETROOMOTHERPLAYERS, std::vector<std::string>() }, { Const::NETROOMSCENEDATA, "" },
            { Const::NETROOMBATTLESCENE, city.scene } } });
    plan.lobby = typedLobby();
    AddOnce(leaderUserId, Const::MASTERUID);
    AddOnce(leaderUserId, std::to_string(Me().uid));
    plan.expected = leaderUserId;
    DropOthers();
    rooms.JoinOrCreate(NewGuid(), plan);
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
    spdlog::debug("新玩家加入: {}", player->user);
    if (!isFightRoom && rooms.IsMaster())
        SendStrangerAway(player);
    if (!isFightRoom || !rooms.IsMaster() || player->user == room::BattleServerUser)
        return;
    if (HasLetDown(*player))
        return rooms.Remove(*player);
    const int32_t guild = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERGUILDID, 0);
    if (M_Utility::GetNetRoomProperties("C1", 0) == 0 && guild != M_Utility::GetNetRoomProperties("C3", 0))
        M_Utility::SetNetRoomProperties({ { "C1", values::ParseInt(player->user) } });
}

/// A team that isn't complete finds nobody. When the other guild has gone, the room is open for the next one.
void GuildFightMatching::OnPlayerLeft(const Ptr<room::Player>& player)
{
    if (!isFightRoom)
        return;
    // A player who leaves for good while the battle server is the master was removed by it, such as for a false guild, or has given up
    // the battle. Either way the others have none.
    const bool isRemoved = rooms.Master() && rooms.Master()->user == room::BattleServerUser && !player->isAway;
    if (!IsOfTeam(*player))
        letDown_[player->user] += isRemoved ? mostLetDowns : 1;
    if (isStarting_)
        return;
    const auto isOurs = [this](const Ptr<room::Player>& each) { return IsOfTeam(*each); };
    if (isOurs(player))
        return TakeCall("backClose");
    if (!rooms.IsMaster() || !std::ranges::all_of(rooms.Members(), isOurs))
        return;
    // The room may not have known yet whose team this is: its owner had closed the game.
    M_Utility::SetNetRoomProperties({ { "C0", OldRoomMasterId }, { "C1", 0 }, { "C3", GuildId() } });
}

void GuildFightMatching::OnRoomJoined()
{
    isFightRoom = IsMatching;
    isRequestSpawn = false;
    // Anybody may open a room under the owner's name.
    const auto isOwner = [this](const Ptr<room::Player>& player) { return player->user == std::to_string(OldRoomMasterId); };
    if (IsMatching && !IsMaster && std::ranges::none_of(rooms.Members(), isOwner)) {
        isMisled_ = true;
        return rooms.Leave(Leaving::ForGood);
    }
    if (!IsBacking)
        return;
    spdlog::debug("已经回到了旧的房间");
    if (rooms.IsMaster())
        RoomList()->UpRoomInfoToSQL(0, 1);
    StopDownTime();
    init(vo, oldName);
}

void GuildFightMatching::OnRoomLeft()
{
    BaseNetConnection::OnRoomLeft();
    staysAtHome_ |= isFightRoom && IsMatching; // whoever leads that room would send the team away each time
    isFightRoom = false;
    DisconnectedSpawner();
}

void GuildFightMatching::OnDisconnected(const std::string& why)
{
    BaseNetConnection::OnDisconnected(why);
    isFightRoom = false;
    if (!IsMatching && !IsBacking && !isStarting_) // the window is about to close
        TellFailure();
    DisconnectedSpawner();
}

/// The guild's room is gone meanwhile: it is opened anew under the same name.
void GuildFightMatching::OnJoinFailed(room::Refusal)
{
    if (!IsBacking)
        return;
    spdlog::debug("加入前公会房间失败，尝试创建");
    rooms.JoinOrCreate(oldName, GuildRoom(*vo->dataBase, oldName, GuildLobby()));
}

void GuildFightMatching::OnCreateFailed(room::Refusal)
{
    if (!IsBacking)
        return;
    spdlog::debug("创建前公会房间失败，尝试加入");
    rooms.Join(oldName);
}

// ---- The battle ----

void GuildFightMatching::BattleStartD()
{
    if (std::exchange(isStarting_, true))
        return;
    StopDownTime();
    CloseRoom();
    starting_ = Start(ProcessStartBattle());
}

Routine GuildFightMatching::ProcessStartBattle()
{
    const auto fetched = New<Fetched>();
    const auto begun = New<bool>(false);
    GameInfo::netUserPet.clear();
    GameInfo::SetNetUserPet(rooms.Me()->number, 0, mainRole);
    co_await FetchHeroes(fetched, Others(), 0);
    if (!fetched->failed) {
        constexpr float longest = 30;
        co_await M_Utility::WaitWhileRoomnetPlayer(Const::NETPLAYERGETNETALLINFO, true, false, longest);
        json::object battle = BattleData();
        if (battle.at("gid2") == 0 && rooms.IsInRoom())
            co_return SearchOn();
        Quorl2::Walk::LocalRoleCreater::SavePos(false);
        co_await RoomBattle::Load(nullptr, std::move(battle), begun);
    }
    if (*begun)
        co_return;
    staysAtHome_ = true;
    isStarting_ = false;
    TipPort::ViewUnblock(*this);
    TipPort::ViewRetry(Language::DebugGet(22012), [self = Ref<GuildFightMatching>(*this)] {
        if (self)
            self->TakeCall("backClose");
    });
}

/// The opponents have gone before the battle could begin. Its room is closed, so that the team looks for others from a new one.
void GuildFightMatching::SearchOn()
{
    staysAtHome_ = true;
    isStarting_ = false;
    searchPause_ = 1;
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

/// The last one takes the room off the guild's list. Whoever is still on the way back from a search doesn't go there any more.
void GuildFightMatching::exit()
{
    IsBacking = false;
    if (!rooms.IsInRoom())
        return CloseCity();
    if (!rooms.IsMaster() || rooms.Members().size() > 1)
        return rooms.Leave(Leaving::ForGood);
    spdlog::debug("删除sql");
    const auto leave = [](GuildFightMatching& team) { team.rooms.Leave(Leaving::ForGood); };
    Request("GuildFight.delRoom", { { "room_id", oldName } }).Send(*this, leave, leave);
}
