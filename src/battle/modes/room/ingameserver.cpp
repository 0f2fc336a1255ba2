#include "battle/modes/room/ingameserver.h"

#include "assets/loading/loadmanager.h"
#include "assets/update/assetbundleupdate.h"
#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/results.h"
#include "battle/net/comeback.h"
#include "battle/net/ingameclient.h"
#include "battle/net/kelfargs.h"
#include "battle/net/masterserver.h"
#include "battle/net/roomteam.h"
#include "battle/net/utility.h"
#include "core/application.h"
#include "core/constutility.h"
#include "core/gamevo.h"
#include "core/globaldata.h"
#include "core/messagebus.h"
#include "core/scenes.h"
#include "core/uservo.h"
#include "data/base/dataport.h"
#include "data/base/dbmanager.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/guild/rows.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/team-boss/teambossteams.h"
#include "game/debug/filelog.h"
#include "net/socketcontroller.h"
#include "platform/room/network.h"
#include "platform/room/rooms.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

#include <set>

DESCRIBE(M::MasterServer::Master::InGameServer, isConnectApiServer)
REMOTE(M::MasterServer::Master::InGameServer, RumqRPC_OnEventCall, Master)

using Const = ConstUtility;
using Keelhall::MasterServer::KelfArgs;
using M::Battle::GameInfo, M::Battle::NetBattleType, M::Battle::RoomBattleKind;

namespace M::MasterServer::Master {

namespace {

constexpr double enterLimit = 60; // seconds; the code for entering the room expires then
constexpr double longestJoinPause = 8;
constexpr double apiLimit = 30, heroLimit = 10; // seconds to wait for the connection to the game server, and for each of its answers

/// Returns a file name that contains the game server and the room.
std::string NameOfLog()
{
    const KelfArgs& own = KelfArgs::Of();
    std::string name = fmt::format("{}_{}_{}_{}_{}", own.ApiIP, own.ApiPort, own.RoomnetAppId, own.RoomnetLobbyName, own.RoomnetRoomName);
    std::ranges::replace_if(name, [](unsigned char c) { return !std::isalnum(c) && c != '-'; }, '_');
    return name.substr(0, 200);
}

}

InGameServer::InGameServer()
    : rooms_(world.Get<Rooms>())
{
}

void InGameServer::Quit(std::string_view why)
{
    spdlog::info("The battle server ends: {}", why);
    Application::Quit();
}

// ---- Entering the room ----

/// Prepares the program to run without a player, and uses the view id that the players' machines expect.
void InGameServer::OnCreate()
{
    KeepOnLoad(*object);
    SocketController::isServerMode = true;
    DB::DBManager::isServerMode = true;
    View()->Id(InGameClient::ViewId);
}

/// Connects to the game server that the program's arguments name, and begins to load.
void InGameServer::OnStart()
{
    const KelfArgs& own = KelfArgs::Of();
    if (own.ApiIP.empty())
        return Quit("it was not told where the game server is");
    enterDue_ = world.clock.RealNow() + enterLimit;
    GameVO::IP = own.ApiIP;
    GameVO::Port = own.ApiPort;
    UserVO::skipV = Keelhall::MasterServer::PassOf(own.SpawnCode); // identifies this server in its requests
    Guard(this, "the log",
        [] { KilnFileDebug::KilnFileDebug::CreateDebugFile(NameOfLog(), /*useAbsolutePath=*/true, KilnFileDebug::FileType::TXT); });
    SocketController::connectGame([self = Ref<InGameServer>(*this)](const json::object&) {
        if (self)
            self->isConnectApiServer = true;
    });
    Start(Begin());
}

Routine InGameServer::Begin()
{
    const Ref<GameObject> object = world.Create("AssetBundleUpdate", nullptr, Born::Inactive);
    const Ref<AssetBundleUpdate> update = object->Add<AssetBundleUpdate>();
    update->useServerMode = true;
    KeepOnLoad(*object);
    object->Active(true);
    co_await Until([update] { return AssetBundleUpdate::IsInitialize || !update->Error().empty(); });
    if (!AssetBundleUpdate::IsInitialize)
        co_return Quit(update->Error());
    AssetBundleUpdate::doCachingMakeUsed = true;
    LoadManager::IsLoadLoadManagerAsset(/*isAllowed=*/true);
    LoadManager::CreateInstance(/*dontDestroyOnLoad=*/true);
    std::vector<std::string> packs;
    for (const char* list : { Const::ASSETRE_SERVER_QUEST0, Const::ASSETRE_SERVER_QUESTINIT, Const::ASSETRE_SERVER_QUESTUNUNLOAD })
        std::ranges::copy(AssetBundleUpdate::GetBundleList(list), std::back_inserter(packs));
    co_await LoadManager::LoadAssetBundle({ .names = packs, .group = "BundleKeyUNUnload", .runInBackground = true });
    const bool isOpen = Guard(this, "the tables", [] { DB::DBManager::CreateInstance(/*dontDestroyOnLoad=*/true)->InitDB(); });
    if (!isOpen)
        co_return Quit("there are no tables");
    MessageBus::SendMessage(Const::MESSAGEPRELOADAI);
    ConnectToRooms();
}

/// Connects to the room server, with the code that lets this process enter its room.
void InGameServer::ConnectToRooms()
{
    const KelfArgs& own = KelfArgs::Of();
    const uint16_t port = uint16_t(own.RoomnetMasterPort);
    const char* pass = std::getenv("KELF_ROOM_PASS");
    rooms_.Connect(room::Dial({ own.RoomnetMasterIP, port, GlobalData::I()->roomnetCertificate, pass ? pass : "" }),
        { std::string(room::BattleServerUser), { { std::string(room::Hall::SpawnCode), own.SpawnCode } } });
}

/// Sets the properties that every member of a room has, and enters the lobby of the room. The uid -99999 is that of all battle servers.
void InGameServer::OnServerReached()
{
    constexpr int32_t ping = 20; // milliseconds; a first value until the battle measures the real one
    const std::vector<std::string> nothing;
    rooms_.Me()->name.clear();
    rooms_.SetPlayer({ { Const::NETPLAYERISCOMPUTER, false }, { Const::NETPLAYERCAMP, -1 }, { Const::NETPLAYERPLAYERS, nothing },
        { Const::NETPLAYERDRESS, nothing }, { Const::NETPLAYERISINITREADY, false }, { Const::NETPLAYERALLREADYLOAD, false },
        { Const::NETPLAYERGETNETALLINFO, false }, { Const::NETPLAYERPING, ping }, { Const::NETPLAYERISINCOUNTDOWN, false },
        { Const::NETPLAYERISEXITCOUNTDOWN, false }, { Const::NETPLAYERHEROID, std::vector { -1 } },
        { Const::NETPLAYERHERONAME, std::vector { std::string() } }, { Const::NETPLAYERUID, -99999 }, { Const::NETPLAYERNAME, "" },
        { Const::NETPLAYER_ATTACKROTATETOTARGET, false } });
    const KelfArgs& own = KelfArgs::Of();
    rooms_.JoinLobby({ own.RoomnetLobbyName, uint8_t(own.RoomnetLobbyTyped) });
}

void InGameServer::JoinRoom()
{
    nextJoin_ = -1;
    rooms_.Join(KelfArgs::Of().RoomnetRoomName);
}

/// Tries again after a pause, unless the refusal is final. Somebody may still leave a full room.
void InGameServer::OnJoinFailed(room::Refusal why)
{
    constexpr double pause = 0.5;
    if (why == room::Refusal::NotNow) {
        nextJoin_ = world.clock.RealNow() + pause;
        return;
    }
    spdlog::error("OnRoomnetJoinRoomFailed {}", int(why));
    if (why != room::Refusal::ServerFull && why != room::Refusal::Full)
        return Quit("it can't enter its room");
    nextJoin_ = world.clock.RealNow() + joinPause_;
    joinPause_ = std::min(2 * joinPause_, longestJoinPause);
}

/// Tries to enter the room again when a pause is over, and gives up after a minute.
void InGameServer::OnFrame()
{
    const double now = world.clock.RealNow();
    if (!rooms_.IsInRoom() && now > enterDue_)
        return Quit("it took too long to enter its room");
    if (nextJoin_ >= 0 && now > nextJoin_)
        JoinRoom();
}

/// Makes this process the room's master, unless no player is there.
void InGameServer::OnRoomJoined()
{
    if (std::ranges::all_of(rooms_.Members(), [](const auto& member) { return member->isMe || member->isAway; }))
        return Quit("nobody is in its room");
    if (rooms_.IsMaster())
        Lead();
    else
        rooms_.SetMaster(*rooms_.Me()); // the room server lets a battle server lead at once
}

/// Makes this process the room's master again if another member has become master.
void InGameServer::OnMasterSwitched(const Ptr<room::Player>& newMaster)
{
    if (newMaster && newMaster->isMe)
        Lead();
    else
        rooms_.SetMaster(*rooms_.Me());
}

/// Ends this process when no players are left; a running battle ends with a result first. A player who leaves after the call to the battle
/// has lost it, unless the call can't have arrived yet. Players whose connection is lost may come back.
void InGameServer::OnPlayerLeft(const Ptr<room::Player>& player)
{
    constexpr double longestWay = 1; // seconds for the call and its answer
    const auto called = player->isAway ? called_.end() : called_.find(player->number);
    if (called != called_.end()) {
        const bool hasReceivedCall = world.clock.RealNow() - called->second > longestWay;
        called_.erase(called);
        if (hasReceivedCall)
            ReportDefeat(player);
    }
    const auto active = std::ranges::count_if(rooms_.Members(), [](const auto& member) { return !member->isAway; });
    spdlog::info("{} left; {} of {} are here", player->name, active, rooms_.Members().size());
    const Ref<M::Battle::NetInGameManager> battle = M::Battle::NetInGameManager::I();
    const bool isOver = battle && battle->isGameEnd, isFought = battle && battle->isReadyStart;
    const bool isAwaited = !called_.empty() && std::ranges::any_of(rooms_.Members(), &room::Player::isAway);
    if (player->isMe || (active <= 1 && (isOver || !(isFought || isAwaited))))
        Start(QuitWhenConfirmed());
}

/// Reports a defeat for a player who has left a duel after the call to the battle, unless no opponent is left. Players who are already in
/// the battle's roster get their defeat with its end.
void InGameServer::ReportDefeat(const Ptr<room::Player>& player)
{
    const Ref<M::Battle::NetInGameManager> battle = M::Battle::NetInGameManager::I();
    const auto campOf = [](const Ptr<room::Player>& each) { return M_Utility::GetNetPlayerProperties(each, Const::NETPLAYERCAMP, 0); };
    const auto humans = Humans();
    const auto opponent = std::ranges::find_if(humans, [&](const auto& other) { return campOf(other) != campOf(player); });
    if (kind_->hasReturns || opponent == humans.end() || (battle && battle->netRoomPlayers.GetPlayerInfo(player->number)))
        return;
    world.Get<M::Battle::Reports>().Send({ { "uid", player->user }, { "kind", kind_->text }, { "win", 0 }, { "best", 0 },
        { "power", M::Battle::PowerOfTeam(player->number) }, { "enemyPower", M::Battle::PowerOfTeam((*opponent)->number) },
        { "opponent", values::ParseInt((*opponent)->user) }, { "unique_code", rooms_.Current()->name } });
}

/// Ends the process when the game server has confirmed all results, or after five seconds.
Routine InGameServer::QuitWhenConfirmed()
{
    constexpr double longest = 5;
    const double due = world.clock.RealNow() + longest;
    co_await Until([this, due] { return world.Get<M::Battle::Reports>().AreConfirmed() || world.clock.RealNow() > due; });
    Quit("nobody is left in its room");
}

void InGameServer::OnDisconnected(const std::string& why) { Quit(why); }

// ---- Preparing the battle ----

/// Closes the room to newcomers, and begins to prepare the battle.
void InGameServer::Lead()
{
    if (hasBegun_ || preparing_.Running() || starting_.Running())
        return;
    constexpr int32_t empty = 3'000; // milliseconds
    room::Options options = rooms_.Current()->options;
    options.isOpen = false;
    options.keepsAway = M::Network::absenceLimit;
    options.keepsEmpty = empty;
    options.forgetsLeavers = false;
    rooms_.SetOptions(options);
    ForgetEarlierBattles();
    // the room's keys aren't asked, because the player who led it before could have falsified them
    kind_ = RoomBattleKind::OfLobby(rooms_.Current()->lobby.name);
    if (!kind_)
        return Quit("its room is of an unknown kind");
    preparing_ = Start(Prepare());
}

// The game server comes first, as there is no battle without it.
Routine InGameServer::Prepare()
{
    co_await AwaitGameServer();
    if (kind_->IsTeamBattle())
        co_await CheckGuilds();
    ProcessRoomInfo();
}

/// Resets the room's properties about battles. A player who led the room before could have set a winner, or a number of revivals.
void InGameServer::ForgetEarlierBattles()
{
    const std::vector<int32_t> nobody;
    using M::Battle::NetInGameManager;
    room::Keys keys { { Const::NETROOMGAMESTATE, 0 }, { Const::NETROOMWINNER, nobody }, { Const::NETROOMLOSSER, nobody },
        { NetInGameManager::CalledRound, 0 }, { NetInGameManager::FallenHeroes, nobody }, { NetInGameManager::FoughtRound, 0 } };
    for (const auto& [key, value] : rooms_.Current()->keys) {
        if (key.starts_with(Const::NETPLAYERFREERELIVETIMES) || key.starts_with(Const::NETPLAYERNOFREERELIVETIMES))
            keys[key] = nullptr;
    }
    M_Utility::SetNetRoomProperties(keys);
}

/// Asks the game server for each player's guild, and sends away those who don't belong to the guild for which they fight.
Routine InGameServer::CheckGuilds()
{
    std::vector<int32_t> removed;
    for (const Ptr<room::Player>& player : Humans()) {
        const auto guild = New<int32_t>(-1); // the player's guild according to the game server
        const auto isOver = New<bool>(false);
        SocketController::api(
            "PK.getPlayersData", { { "fid", values::ParseInt(player->user) } },
            [guild, isOver](const json::object& reply) {
                *isOver = true;
                *guild = values::IntIn(reply.at("player").as_object(), "gid");
            },
            [isOver](const json::object&, const std::string&) { *isOver = true; });
        const double due = world.clock.RealNow() + heroLimit;
        co_await Until([&] { return *isOver || world.clock.RealNow() > due; });
        if (*guild < 1 || *guild != RoomTeam::GuildOf(*player)) {
            SendAway(*player);
            removed.push_back(player->number);
        }
    }
    co_await Until([this, removed] { return std::ranges::none_of(removed, [this](int32_t number) { return bool(rooms_.Find(number)); }); });
}

/// Assigns each player to a camp, and then calls all of them to the battle.
void InGameServer::ProcessRoomInfo()
{
    for (const Ptr<room::Player>& player : Humans())
        if (!player->isAway) // players who are away may have closed the program during the search
            called_[player->number] = world.clock.RealNow();
    M_Utility::SetNetRoomProperties(
        { { Const::NETROOMWAYTYPE, kind_->text }, { Const::NetRoomCampScore1, kind_->lives }, { Const::NetRoomCampScore2, kind_->lives } });
    switch (kind_->type) {
    case NetBattleType::PVE: ProcessRoomInfo_PVE(); break;
    case NetBattleType::PVP1_3P: ProcessRoomInfo_1V1_3P(); break;
    case NetBattleType::PVP3: ProcessRoomInfo_3V3(); break;
    default: ProcessRoomInfo_1V1(); break;
    }
    View()->Call(To(To::All).Buffered(), "RumqRPC_OnEventCall"); // buffered, so that players who are away for a moment get it, too
}

void InGameServer::SendAway(const room::Player& player)
{
    called_.erase(player.number);
    rooms_.Remove(player);
}

/// Returns all members of the room except this server.
std::vector<Ptr<room::Player>> InGameServer::Humans() const
{
    std::vector<Ptr<room::Player>> humans;
    std::ranges::copy_if(rooms_.Members(), std::back_inserter(humans), [](const auto& member) { return !member->isMe; });
    return humans;
}

/// Assigns a player to a camp and a position. From now on, the player's heroes are fixed, too, as all machines must load the same ones. The
/// list is cut to the allowed number: a player who named more, such as one that nobody has, could otherwise make all others wait.
void InGameServer::Place(const Ptr<room::Player>& player, int32_t camp, int32_t position)
{
    auto heroes = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERHEROID, std::vector<int32_t>());
    heroes.resize(std::min(heroes.size(), size_t(kind_->heroes)));
    M_Utility::SetNetPlayerProperties(
        player, { { Const::NETPLAYERCAMP, camp }, { Const::NETPLAYERPOSITION, position }, { Const::NETPLAYERHEROID, heroes } });
}

/// Assigns the players of a battle against a boss. More of them than a team has can only come into a room that was opened by a cheat.
void InGameServer::ProcessRoomInfo_PVE()
{
    int32_t position = 0;
    for (const auto& player : Humans()) {
        if (position < TeamBosses::Places)
            Place(player, 0, ++position); // all players are in camp 0
        else
            SendAway(*player);
    }
}

/// Assigns the players of a duel in rounds: the first one to camp 0, the other one to camp 1.
void InGameServer::ProcessRoomInfo_1V1_3P()
{
    int32_t camp = 0;
    for (const auto& player : Humans())
        Place(player, std::exchange(camp, 1), 1);
    M_Utility::SetNetRoomProperties({ { Const::NETROOMBATTLESCENE, "PVP_1V1_PaiWei" } });
}

/// Assigns the players of a duel. If somebody has left since this server was requested, the number may be odd. Then the player who came
/// last is removed and can search for another match.
void InGameServer::ProcessRoomInfo_1V1()
{
    auto humans = Humans();
    if (humans.size() > 1 && humans.size() % 2 != 0) {
        SendAway(*humans.back());
        humans.pop_back();
    }
    const auto half = int32_t(humans.size() + 1) / 2;
    for (int32_t i = 0; i < int32_t(humans.size()); ++i)
        Place(humans[size_t(i)], i < half ? 0 : 1, i < half ? i + 1 : i - half + 1);
    M_Utility::SetNetRoomProperties({ { Const::NETROOMBATTLESCENE, "PVP_1V1_PaiWei" } });
}

/// Assigns the players of a battle between guilds. The largest team fights the largest one of another guild; among equal ones, the team
/// that came first is chosen. All others are removed, as they don't belong to these teams.
void InGameServer::ProcessRoomInfo_3V3()
{
    const room::Room& room = *rooms_.Current();
    const size_t most = size_t(std::max(1, (room.options.places - 1) / 2));
    const auto humans = Humans();
    std::array<std::vector<Ptr<room::Player>>, 2> sides;
    for (auto& side : sides) {
        for (const Ptr<room::Player>& player : humans) {
            const bool isOther = &side == &sides[0] || RoomTeam::GuildOf(*player) != RoomTeam::GuildOf(*sides[0].front());
            auto team = RoomTeam::Of(*player, humans);
            team.resize(std::min(team.size(), most));
            if (isOther && team.size() > side.size())
                side = std::move(team);
        }
    }
    for (const Ptr<room::Player>& player : humans) {
        const auto side = std::ranges::find_if(sides, [&](const auto& team) { return std::ranges::find(team, player) != team.end(); });
        if (side != sides.end())
            Place(player, int32_t(side - sides.begin()), int32_t(std::ranges::find(*side, player) - side->begin()) + 1);
        else
            SendAway(*player);
    }
    if (room.keys.Find("C2")) { // "C2" is the city for which the guilds fight
        const auto city = Rows<Base_guild_fight>().Find(M_Utility::GetNetRoomProperties("C2", 0));
        M_Utility::SetNetRoomProperties({ { Const::NETROOMBATTLESCENE, (city ? city : Rows<Base_guild_fight>().All().front())->scene } });
    }
}

// ---- Starting the battle ----

namespace {

/// Returns the row of the boss for this room. Its id is in one of two properties of the room; if both are missing, the scene determines the
/// boss.
Ptr<Base_teamboss> BossOfRoom()
{
    const auto id = M_Utility::GetNetRoomProperties<std::string>(Const::NETROOMSCENEDATA);
    const auto scene = M_Utility::GetNetRoomProperties<std::string>(Const::NETROOMBATTLESCENE);
    const int32_t older = M_Utility::GetNetRoomProperties("C0", 0);
    const auto first = [](auto fits) { return Rows<Base_teamboss>().First(fits); };
    // the players have compared this property with each other
    auto named = first([&id](const Base_teamboss& row) { return std::to_string(row.id) == id; });
    if (!named)
        named = first([older](const Base_teamboss& row) { return row.id == older; });
    return named ? named : first([&scene](const Base_teamboss& row) { return !scene.empty() && row.scene == scene; });
}

}

void InGameServer::RumqRPC_OnEventCall()
{
    if (!kind_)
        return Quit("its room is of an unknown kind");
    starting_.Stop();
    starting_ = Start(StartGame());
}

Routine InGameServer::AwaitGameServer()
{
    const double due = world.clock.RealNow() + apiLimit;
    while (!isConnectApiServer || !rooms_.IsMaster()) {
        if (world.clock.RealNow() > due) {
            Quit("the game server doesn't answer");
            co_await Until([] { return false; }); // never continues, as the process is about to end
        }
        co_await NextFrame();
    }
}

/// Loads the players' heroes and starts the battle. Players without a hero, or with the same one twice, are removed, so that the others
/// needn't wait for them.
Routine InGameServer::StartGame()
{
    DataPort::Reset();
    co_await AwaitGameServer();
    GameInfo::netUserPet.clear();
    for (const Ptr<room::Player>& player : Humans()) {
        const auto heroes = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERHEROID, std::vector<int32_t>());
        if (heroes.empty() || std::set(heroes.begin(), heroes.end()).size() < heroes.size()) {
            SendAway(*player);
            continue;
        }
        for (size_t i = 0; i < heroes.size(); ++i)
            co_await FetchHero(player, int32_t(i), heroes[i], kind_->heroesFor);
    }
    co_await AwaitUncalled();
    constexpr float readyLimit = 30;
    co_await M_Utility::WaitWhileRoomnetPlayer(Const::NETPLAYERGETNETALLINFO, /*ready=*/true, /*notReady=*/false, readyLimit);
    hasBegun_ = true;
    GameInfo::LoadNetBattleScene(kind_->IsTogether() ? BossOfRoom() : nullptr);
    if (!GameInfo::isLoadFight())
        Quit("the battle can't begin");
}

/// Before a duel, waits for players who were away when all were called, and removes those who don't return. They may have closed the
/// program during the search, and must not lose a duel that they don't know of.
Routine InGameServer::AwaitUncalled()
{
    const auto isGone = [this](const Ptr<room::Player>& player) { return player->isAway && !called_.contains(player->number); };
    const double due = world.clock.RealNow() + M::Network::comebackLimit;
    if (kind_->hasReturns)
        co_return;
    co_await Until([&] { return std::ranges::none_of(Humans(), isGone) || world.clock.RealNow() > due; });
    for (const Ptr<room::Player>& player : Humans())
        if (isGone(player))
            SendAway(*player);
}

/// Asks the game server for one of the player's heroes. If the hero doesn't arrive, the player is sent away.
Routine InGameServer::FetchHero(Ptr<room::Player> player, int32_t index, int32_t hero, int32_t type)
{
    const auto found = New<Ptr<User_pet>>();
    const auto error = New<std::string>();
    const int32_t uid = values::ParseInt(player->user); // the proven id of the player; the property "np1" may be false
    OtherHeroes::GetFighertUserPets(
        uid, hero, [found](const Ptr<User_pet>& pet) { *found = pet; },
        [error](const std::string& why) { *error = why.empty() ? "refused" : why; }, type);
    const double due = world.clock.RealNow() + heroLimit;
    while (!*found && error->empty() && world.clock.RealNow() < due)
        co_await NextFrame();
    if (*found && (*found)->pid == hero) { // if the player doesn't own the hero, the game server returns another one
        spdlog::info("{}", (*found)->PrintData());
        GameInfo::SetNetUserPet(player->number, index, *found);
        co_return;
    }
    const char* why = *found ? "the player doesn't have it" : "no answer";
    spdlog::error("Hero {} of player {} didn't come: {}", hero, uid, error->empty() ? why : *error);
    SendAway(*player);
}

}
