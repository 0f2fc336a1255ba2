#include "battle/modes/room/netingamemanager.h"

#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/modes/room/netingameui.h"
#include "battle/modes/room/roomloading.h"
#include "battle/modes/room/roomstates.h"
#include "battle/net/utility.h"
#include "battle/states/battlestates.h"
#include "battle/states/versus.h"
#include "core/constutility.h"
#include "core/scene/scenecomponents.h"
#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/options/gamesetting.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"
#include "presentation/camera/ingamecameramanager.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(
    M::Battle::NetInGameManager, sendRateOnSerialize, pvpReliveCountdown, pveReLiveCountdown, pveReLiveFreeTimes, teamBossUIUpdateInterval)
REMOTE(M::Battle::NetInGameManager, RumqRPC_AddPlayerInfo, Anyone, int32_t, std::string)
REMOTE(M::Battle::NetInGameManager, RumqRPC_SetNetPlayerInfo, Master, int32_t, int32_t, room::Value)

namespace M::Battle {

namespace {

constexpr int32_t pingSendRate = 600; // physics steps between two updates of the player's ping

}

Ref<NetInGameManager> NetInGameManager::I()
{
    return InGameManager::IsValid() ? dynamic_cast<NetInGameManager*>(InGameManager::I().Get()) : nullptr;
}

void NetInGameManager::GetCurrentNetBattleType()
{
    netBattleType = RoomBattleKind::Of(M_Utility::GetNetRoomProperties<std::string>(ConstUtility::NETROOMWAYTYPE)).type;
}

// Loading

namespace {

/// Shows the player's first hero and that of the opponent, if the loading screen has places for them.
void ShowDuel(const Ref<LoadProgressUI>& screen)
{
    const Ref<Load::LoadProgressUI_1V1> duel = dynamic_cast<Load::LoadProgressUI_1V1*>(screen.Get());
    if (!duel)
        return;
    const Rooms& rooms = TheWorld().Get<Rooms>();
    const auto campOf
        = [](const Ptr<room::Player>& player) { return M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERCAMP, 0); };
    const auto opponent = std::ranges::find_if(rooms.Members(), [&](const Ptr<room::Player>& player) {
        return player->user != room::BattleServerUser && campOf(player) != campOf(rooms.Me()) && GameInfo::LeaderOf(player->number);
    });
    duel->InitData(GameInfo::LeaderOf(rooms.Me()->number),
        opponent == rooms.Members().end() ? nullptr : GameInfo::LeaderOf((*opponent)->number), "RankingCompetition");
}

}

void NetInGameManager::LoadBattleScene()
{
    GetCurrentNetBattleType();
    // In a team with robots, whose rooms have the property NETROOMTYPE, the loading screen shows whole figures.
    const bool isCrew = Kind().IsTogether() && !M_Utility::GetNetRoomProperties<std::string>(ConstUtility::NETROOMTYPE).empty();
    const std::string name = isCrew ? "LoadScenePVP" : Kind().loadingScreen;
    SetLoadUI(templates.Has(name) ? name : "LoadScene1V1");
    ShowDuel(LoadingScreen());
    InGameManager::LoadBattleScene("NetInGameManager");
}

/// Prepares the manager to receive the room's messages, and to send the battle's state to players who join late.
void NetInGameManager::OnCreate()
{
    View()->Id(ViewId);
    const Rooms& rooms = world.Get<Rooms>();
    ownNumber_ = rooms.Me()->number;
    roomName = rooms.IsInRoom() ? rooms.Current()->name : "";
    missed.Add(*this, &NetInGameManager::SendField);
    missed.Add(*this, &NetInGameManager::SendClock);
    missed.Add(*this, &NetInGameManager::SendCounters);
    missed.Add(*this, &NetInGameManager::SendEffects);
    HearRoom();
    InGameManager::OnCreate();
}

/// Adds the states through which this type of battle passes.
void NetInGameManager::Initialize()
{
    const auto add = [this]<class S>(State number, std::type_identity<S>) { states.AddState<S>(number, *this); };
    const bool isRounds = netBattleType == NetBattleType::PVP1_3P, isPve = Kind().IsTogether();
    if (isRounds) {
        add(State::INITIALIZE, std::type_identity<State_InGame_NetPVPInitialize_3P>());
        add(State::STARTGAMECOUNTDOWN, std::type_identity<State_InGame_RoundCountdown>());
    } else if (isPve) {
        add(State::INITIALIZE, std::type_identity<State_InGame_NetPVEInitialize>());
        add(State::STARTGAMECOUNTDOWN, std::type_identity<State_InGame_Countdown>());
    } else {
        add(State::INITIALIZE, std::type_identity<State_InGame_NetPVPInitialize>());
        add(State::STARTGAMECOUNTDOWN, std::type_identity<State_InGame_Countdown>());
    }
    if (isPve)
        add(State::INBATTLE, std::type_identity<State_InGame_PVE>());
    else
        add(State::INBATTLE, std::type_identity<State_InGame_PVP>());
    if (Kind().hasReturns)
        add(State::WaitingResurrection, std::type_identity<State_InGame_Net_WaitingResurrection>());
    add(State::GAME_OVER, std::type_identity<State_InGame_NetGameOver>());
    add(State::LOADNEWSCENE, std::type_identity<State_InGame_LoadNewScene>());
    add(State::PlayerMoveToIntro, std::type_identity<State_InGame_PlayerMoveToIntro>());
    states.Change(State::INITIALIZE);
}

// Frames and steps

void NetInGameManager::OnFrame()
{
    world.Get<Rooms>().statesPerSecond = sendRateOnSerialize;
    InGameManager::OnFrame();
}

/// Updates everything in the battle that depends on time or on who is in the room.
void NetInGameManager::OnStep()
{
    GameTimeProcess();
    WatchSides();
    WatchRound();
    SendToLatecomers();
    PublishPing();
    InitTeamBossUI();
    UpdateTeamBossUI();
}

/// Stores the latency of this machine's connection as a property of its player, at intervals.
void NetInGameManager::PublishPing()
{
    const Rooms& rooms = world.Get<Rooms>();
    if (!rooms.IsInRoom())
        return;
    if (pingSteps_ == 0)
        M_Utility::SetNetPlayerProperties({ { ConstUtility::NETPLAYERPING, rooms.RoundTrip() } });
    pingSteps_ = pingSteps_ < pingSendRate ? pingSteps_ + 1 : 0;
}

// The players' records

NetInGameManager::Info NetInGameManager::GetNetPlayerInfo(int32_t actorNumber) const
{
    const auto found = std::ranges::find(netPlayerInfo, actorNumber, [](const Info& info) { return info->actorNumber; });
    return found == netPlayerInfo.end() ? nullptr : *found;
}

int32_t NetInGameManager::GetNetPlayerInfoCamp(int32_t actorNumber) const
{
    const Info info = GetNetPlayerInfo(actorNumber);
    return info ? info->m_camp : -1;
}

NetInGameManager::Info NetInGameManager::myNetPlayerInfo() const { return GetNetPlayerInfo(MyNumber()); }

namespace {

/// Creates the record of a player from the player's properties and heroes.
NetPlayerInfo InfoOf(const Ptr<room::Player>& roomnetPlayer, const InGameManager::Players& heroes)
{
    using Texts = std::vector<std::string>;
    NetPlayerInfo info;
    info.actorNumber = roomnetPlayer->number;
    info.UID = M_Utility::GetNetPlayerProperties(roomnetPlayer, ConstUtility::NETPLAYERUID, 0);
    info.playerName = M_Utility::GetNetPlayerProperties<std::string>(roomnetPlayer, ConstUtility::NETPLAYERNAME);
    info.m_camp = M_Utility::GetNetPlayerProperties(roomnetPlayer, ConstUtility::NETPLAYERCAMP, 0);
    info.m_station = M_Utility::GetNetPlayerProperties(roomnetPlayer, ConstUtility::NETPLAYERPOSITION, 0);
    info.heroName = M_Utility::GetNetPlayerProperties<Texts>(roomnetPlayer, ConstUtility::NETPLAYERHERONAME);
    info.heroURL = M_Utility::GetNetPlayerProperties<Texts>(roomnetPlayer, ConstUtility::NETPLAYERPLAYERS);
    // prefer the real heroes, as the player's properties may be false
    if (const auto team = GameInfo::netUserPet.find(roomnetPlayer->number); team != GameInfo::netUserPet.end()) {
        info.heroName.clear();
        info.heroURL.clear();
        for (const Ptr<User_pet>& hero : team->second) {
            const Ptr<Base_pet> row = hero ? hero->BasePet() : nullptr;
            info.heroName.push_back(row ? row->name : "");
            info.heroURL.push_back(row ? row->urlSwf : "");
            if (hero && info.playerName.empty()) // the properties are lost when the player has left
                info.playerName = hero->UserName();
        }
    }
    for (const Ref<Player>& hero : heroes) {
        const auto role = info.roles.emplace_back(New<NetPlayerRoleInfo>());
        role->viewId = hero->View()->Id();
        role->characterName = hero->characterInfo->characterName;
    }
    return info;
}

/// Replaces camp, position and heroes in a player's record by those of the roster. Players can't choose these themselves, and the roster is
/// the same on all machines.
void Correct(NetPlayerInfo& told, int32_t player, const Network::NetRoomPlayers& roster)
{
    told.m_camp = roster.GetPlayerCamp(player);
    told.m_station = roster.GetPlayerPosition(player);
    const auto names = std::exchange(told.roles, {});
    const Ptr<Network::NetRoomPlayerInfo> known = roster.GetPlayerInfo(player);
    if (!known)
        return;
    for (const auto& hero : known->players) {
        const auto named = std::ranges::find(names, hero->viewId, [](const Ptr<NetPlayerRoleInfo>& role) { return role->viewId; });
        const Ptr<NetPlayerRoleInfo> role = told.roles.emplace_back(New<NetPlayerRoleInfo>());
        role->viewId = hero->viewId;
        role->characterName = named == names.end() ? hero->name : (*named)->characterName;
    }
}

}

void NetInGameManager::SendMyInfoToOtherPlayer(const Ptr<room::Player>& roomnetPlayer, const Players& heroes)
{
    if (roomnetPlayer->user != room::BattleServerUser)
        room::Everywhere(View().Get(), To(To::All).Buffered(), *this, &NetInGameManager::RumqRPC_AddPlayerInfo, roomnetPlayer->number,
            json::serialize(ToJson(InfoOf(roomnetPlayer, heroes))));
}

void NetInGameManager::FillInfoOf(const Ptr<room::Player>& other)
{
    if (other->user != room::BattleServerUser && !GetNetPlayerInfo(other->number))
        TakeInfo(other->number, InfoOf(other, HeroesOf(other->number)));
}

// The content of another player's record isn't used, as a forged one could fill the screens with false names. The record is created from
// that player's properties instead.
void NetInGameManager::RumqRPC_AddPlayerInfo(int32_t player, std::string info)
{
    const Ptr<room::Player>& from = world.Get<Rooms>().Caller();
    const bool isTrusted = !from || from->isMe || from->user == room::BattleServerUser;
    if (netRoomPlayers.players.empty() || (!isTrusted && from->number != player))
        return; // the record is too early, or was sent by somebody else
    if (!isTrusted)
        return TakeInfo(player, InfoOf(from, HeroesOf(player)));
    Guard(this, "a player's record", [&] { // an invalid record must not interrupt loading
        NetPlayerInfo told;
        FromJson(told, json::parse(info));
        std::erase(told.roles, nullptr);
        TakeInfo(player, std::move(told));
    });
}

/// Stores what a player's machine has told about itself, after correcting it.
void NetInGameManager::TakeInfo(int32_t player, NetPlayerInfo told)
{
    Correct(told, player, netRoomPlayers);
    const Info known = GetNetPlayerInfo(player);
    const Info record = known ? known : netPlayerInfo.emplace_back(New<NetPlayerInfo>());
    record->actorNumber = player;
    record->player = world.Get<Rooms>().Find(player);
    record->UID = told.UID;
    record->playerName = std::move(told.playerName);
    record->heroName = std::move(told.heroName);
    record->heroURL = std::move(told.heroURL);
    record->m_camp = told.m_camp;
    record->m_station = told.m_station;
    record->roles = std::move(told.roles); // the counters stay, as only the master changes them
}

void NetInGameManager::RumqRPC_SetNetPlayerInfo(int32_t player, int32_t valueType, room::Value value)
{
    if (const Info info = GetNetPlayerInfo(player))
        info->Set(NetPlayerInfo::ValueType(valueType), value);
}

// The start

/// Shows a notice that the connection was lost. Its button leads back to town.
void NetInGameManager::ShowStartFailed()
{
    TipPort::ViewDialog({ .content = Language::DebugGet(22012), // "The connection to the other players was lost."
        .isAnswer = true,
        .isHidCancel = true,
        .enterBtnName = Language::DebugGet(1), // "OK"
        .onEnter =
            [] {
                GameInfo::fightReturnVo = {};
                GameInfo::NetCloseBattleScene(/*isToTown=*/true);
            },
        .isClickBackClose = false });
    if (const Ref<LoadProgressUI> screen = LoadingScreen())
        screen->EndBegin();
}

/// Begins the battle on this machine, with a countdown if players fight against each other.
Routine NetInGameManager::StartBattle()
{
    isReadyStart = false;
    isReadyStartShowUI = true;
    const Rooms& rooms = world.Get<Rooms>();
    if (rooms.IsInRoom()) {
        // 0: the battle server was lost while this machine loaded, so the battle ends at once
        masterClient = M_Utility::IsLedByServer() ? rooms.Current()->master : 0;
    } else {
        roomName.clear(); // prevents attempts to reconnect while the notice is visible
        ShowStartFailed();
    }
    if (M_Utility::IsNoOwnServer()) {
        BeginAsPlayer();
        co_await Seconds(1.5); // the present state of the battle arrives behind the loading screen
    }
    if (M_Utility::IsServer())
        BringInHeroes();
    isInSubstitution = false;
    CheckRoles();
    M::Common::InstantiateSetActive::ShowAll(world);
    MessageBus::SendMessage(ConstUtility::MESSAGESHOWMAINUI, true);
    states.GetState(State::STARTGAMECOUNTDOWN)->nextState = states.GetState(State::INBATTLE);
    if (Kind().IsTogether()) {
        states.Change(State::INBATTLE);
    } else {
        if (InGameUIManager::IsValid())
            InGameUIManager::I()->LockViewForNow();
        states.Change(State::STARTGAMECOUNTDOWN);
    }
    if (rooms.IsOffline())
        CheckGameRunBaseInfo();
    isReadyStart = true;
}

/// Prepares what only the players' machines need, not the battle server: interface, camera and control.
void NetInGameManager::BeginAsPlayer()
{
    if (NetInGameUIManager::IsValid())
        NetInGameUIManager::I()->maxScore = Kind().lives;
    BeginBattle();
    InitCameraPosition();
    if (InGameCameraManager::IsValid()) {
        InGameCameraManager::I()->SetCameraTarget(Ref<Character>(player));
        InGameCameraManager::I()->FrameForceToCameraAnchor(); // otherwise the camera looks at the ground until the hero moves
    }
    const Rooms& rooms = world.Get<Rooms>();
    SetPlayerNetUI(rooms.Me(), players);
    for (const Ptr<room::Player>& other : rooms.Members()) {
        if (rooms.IsOffline() && other != rooms.Me())
            SetPlayerNetUI(other, HeroesOf(other->number));
    }
    player->ControlsScript()->introPlayed = true;
    RequestBattleState();
}

/// Brings the first hero of every other player onto the field. The master does this for all, as a player could otherwise hide the own hero
/// from attacks. Heroes of robots get the behaviour tree for this kind of battle.
void NetInGameManager::BringInHeroes()
{
    const Ptr<Base_ai> row = Kind().robotMind ? Rows<Base_ai>().Find(Kind().robotMind) : nullptr;
    const std::string tree = row ? row->name : "2000"; // 2000: the usual tree for robots
    const Rooms& rooms = world.Get<Rooms>();
    for (const Ptr<room::Player>& player : std::vector(rooms.Members())) {
        const Players heroes = player->isMe ? Players() : HeroesOf(player->number);
        if (!heroes.empty())
            View()->Call(To(To::All).Buffered(), "RumqRPC_SetPlayerScenodeActive", heroes.front()->View()->Id(), /*active=*/true);
        if (!rooms.IsOffline() && !M_Utility::IsRobot(player))
            continue;
        if (!heroes.empty() && !rooms.IsOffline())
            SetPlayerNetUI(player, heroes);
        for (const Ref<Player>& hero : heroes) {
            hero->InitAI(tree);
            hero->ResetAI();
        }
    }
}

/// Logs the heroes in the players' records that don't exist on this machine.
void NetInGameManager::CheckRoles() const
{
    for (const Info& info : netPlayerInfo) {
        for (const Ptr<NetPlayerRoleInfo>& role : info->roles) {
            if (!role->player())
                spdlog::error("{}    {}    player  is Null!", info->playerName, role->characterName);
        }
    }
}

void NetInGameManager::OpenAllSpawn() const
{
    if (M_Utility::IsServer() && SpawnManager::IsValid())
        SpawnManager::I()->OpenAllSpawn();
}

}
