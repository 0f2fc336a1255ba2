#include "battle/modes/room/roomloading.h"

#include "battle/actors/items/pickups.h"
#include "battle/actors/things/trap.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingameui.h"
#include "battle/net/utility.h"
#include "battle/states/preload.h"
#include "core/constutility.h"
#include "core/scene/scenecomponents.h"
#include "data/fights/fightrolevo.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "presentation/effects/effectmanager.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(M::Battle::State_InGame_NetPVPInitialize)
DESCRIBE(M::Battle::State_InGame_NetPVPInitialize_3P)
DESCRIBE(M::Battle::State_InGame_NetPVEInitialize)

using M::Network::NetRoomPlayers;

namespace M::Battle {

void State_InGame_NetPVPInitialize::OnEnter()
{
    M_Utility::isNetGame = true;
    LoadingState::OnEnter();
}

/// Returns the packs of the stage and of all players' heroes.
LoadingState::Packs State_InGame_NetPVPInitialize::RoomPacks() const
{
    Packs packs = StagePacks();
    packs.emplace_back("battle/ui/end");
    packs.emplace_back(ConstUtility::BUNDLEBUFF);
    Add(packs, "battle/scenes/", GameInfo::Started().scene);
    for (const auto& [actor, heroes] : GameInfo::netFightRoleVo) {
        for (const Ptr<FightRoleVo>& role : heroes)
            AddRolePath(packs, *role);
    }
    return packs;
}

/// Loads the battle, and waits for the other players before it begins.
Routine State_InGame_NetPVPInitialize::LoadAsset()
{
    NetInGameManager& manager = *Owner();
    co_await Load(RoomPacks(), 10, 40); // percentages of the progress bar
    co_await LoadScene();
    if (M_Utility::IsOwnServer())
        MakeServerView();
    else
        MakeView();
    co_await NextFrame(); // the interface starts its components
    manager.InitBattle();
    co_await MakeStage();
    manager.StageMade(); // in a battle that has begun already, the room now creates the enemies that are there

    const auto failed = New<bool>(false);
    co_await MakeHeroes(failed);
    if (*failed || (M_Utility::IsNoOwnServer() && !HasHero())) {
        if (*failed)
            InGameManager::GiveUp(Language::DebugGet(22012), /*isInTown=*/false); // "The connection to the other players was lost."
        co_return;
    }
    ShareRecords();
    co_await PreLoadFighters();
    Progress(100);
    co_await manager.AwaitPlayers(ConstUtility::NETPLAYERISINITREADY, /*longest=*/30);
    manager.OnStartBattle();
    if (NetInGameUIManager::IsValid())
        NetInGameUIManager::I()->Initialize();
    co_await Until([&manager] { return manager.isReadyStart; });
    co_await Begin();
    CloseScreen();
}

/// Creates what a battle server needs instead of a user interface.
void State_InGame_NetPVPInitialize::MakeServerView()
{
    Effect::EffectManager::CreateInstance();
    world.Create("NetInGameUIManager_Server", Owner()->object)->Add<NetInGameUIManager_Server>();
}

/// Creates the heroes of all players. The master defines the roster with the heroes' view ids, and the others wait for it. If the
/// connection is lost during loading, this machine reconnects and continues.
Routine State_InGame_NetPVPInitialize::MakeHeroes(Ptr<bool> failed)
{
    NetInGameManager& manager = *Owner();
    const bool isServer = M_Utility::IsServer();
    if (isServer) {
        manager.netRoomPlayers = NetRoomPlayers::OfRoom();
    } else {
        co_await M_Utility::WaitWhileMasterServer(ConstUtility::NETPLAYER_WAITSERVERINITPLAYER, /*ready=*/true, /*notReady=*/false, failed);
        if (*failed && !world.Get<Rooms>().IsInRoom() && !manager.roomName.empty()) {
            *failed = false;
            co_await manager.ReturnToRoom();
            co_await M_Utility::WaitWhileMasterServer(
                ConstUtility::NETPLAYER_WAITSERVERINITPLAYER, /*ready=*/true, /*notReady=*/false, failed);
        }
        if (*failed)
            co_return;
        manager.netRoomPlayers = NetRoomPlayers::FromText(M_Utility::GetNetRoomProperties<std::string>(ConstUtility::NETROOMPLAYERS));
    }
    for (const auto& owner : manager.netRoomPlayers.players) {
        const GameInfo::Roles& data = GameInfo::netFightRoleVo[owner->actorNumber];
        for (size_t i = 0; i < owner->players.size(); ++i) {
            if (i < data.size())
                manager.InitNetHero(data[i], *owner, *owner->players[i]);
            else
                spdlog::error("nothing is known of hero {} of player {}", owner->players[i]->name, owner->actorNumber);
            co_await NextFrame();
        }
    }
    if (!isServer)
        co_return;
    M_Utility::SetNetRoomProperties({ { ConstUtility::NETROOMPLAYERS, manager.netRoomPlayers.ToText() } });
    co_await M_Utility::WaitWhileMasterServer(ConstUtility::NETPLAYER_WAITSERVERINITPLAYER, /*ready=*/true, /*notReady=*/false, failed);
}

/// Sends the records of this machine's player and of robots. Those of the others are created from their properties.
void State_InGame_NetPVPInitialize::ShareRecords()
{
    const Rooms& rooms = world.Get<Rooms>();
    for (const Ptr<room::Player>& player : std::vector(rooms.Members())) {
        if (player->isMe || rooms.IsOffline() || (M_Utility::IsServer() && M_Utility::IsRobot(player)))
            Owner()->SendMyInfoToOtherPlayer(player, Owner()->HeroesOf(player->number));
        else
            Owner()->FillInfoOf(player);
    }
}

Routine State_InGame_NetPVPInitialize::Begin()
{
    if (StartsFight() && Owner()->states.CurrentStateNo() != InGameManager::State::STARTGAMECOUNTDOWN)
        Ostrel::StartFight();
    co_return;
}

// Battles against a boss

/// Adds the packs that only battles against a boss need.
LoadingState::Packs State_InGame_NetPVEInitialize::RoomPacks() const
{
    Packs packs = State_InGame_NetPVPInitialize::RoomPacks();
    packs.emplace_back(ConstUtility::BUNDLE_AUDIOS_BARKDIALOGUE);
    packs.emplace_back("battle/pve_diedhelpercontroller");
    return packs;
}

/// Creates the chapter. The views of its objects get the same ids on all machines, so that the master can control the objects.
Routine State_InGame_NetPVEInitialize::MakeStage()
{
    const Ref<GameObject> chapter = MakeChapter();
    if (!chapter)
        co_return;
    int32_t next = FirstView;
    Ref<GameObject> last;
    for (const Ref<Component>& thing : chapter->FindAll<Component>(Look::Everywhere)) {
        const bool isShared = dynamic_cast<BaseClass::StageObject*>(thing.Get()) || dynamic_cast<Tidewell::TidewellScript*>(thing.Get())
            || dynamic_cast<TrapPoint*>(thing.Get()) || dynamic_cast<Item::BaseItem*>(thing.Get());
        if (!isShared || std::exchange(last, thing->object) == thing->object)
            continue;
        if (next - FirstView >= MostViews)
            throw std::runtime_error(fmt::format("{} has too many things for a room", chapter->name));
        const Ref<RoomView> known = thing->object->Find<RoomView>();
        (known ? known : thing->object->Add<RoomView>())->Id(next++);
        if (const Ref<Item::BaseItem> item = thing->object->Find<Item::BaseItem>())
            Owner()->missed.Add(*item, &Item::BaseItem::SendStateTo);
    }
    co_await CreateSpawners(chapter);
}

/// Starts the battle when all players have loaded it. Until then, the robots of the team stand still.
Routine State_InGame_NetPVEInitialize::Begin()
{
    NetInGameManager& manager = *Owner();
    manager.SetOtherPlayerAI(/*isStop=*/true);
    co_await manager.AwaitPlayers(ConstUtility::NETPLAYERALLREADYLOAD, /*longest=*/30);
    co_await State_InGame_NetPVPInitialize::Begin();
    manager.OpenAllSpawn();
    co_await Seconds(0.2); // the first wave begins before the robots look for enemies
    manager.SetOtherPlayerAI(/*isStop=*/false);
}

}
