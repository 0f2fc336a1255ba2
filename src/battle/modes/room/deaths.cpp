#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/waves/enemytracker.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/moves/messages.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/input/ostrelcontroller.h"
#include "battle/modes/room/diedhelper.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/roomstates.h"
#include "battle/net/netcharacter.h"
#include "battle/net/netplayerinputcontroller.h"
#include "battle/net/templetpool.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/delayedactions.h"
#include "core/pools.h"
#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"
#include "platform/room/rooms.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "presentation/effects/effectmanager.h"

REMOTE(M::Battle::NetInGameManager, RumqRPC_Resurrection, Master, int32_t, int32_t)
REMOTE(M::Battle::NetInGameManager, RumqRPC_ResurrectionPlayer, Master, int32_t, int32_t, float)
REMOTE(M::Battle::NetInGameManager, RumqRPC_ResurrectionPlayer, Anyone, int32_t, int32_t, int32_t, int32_t, uint8_t)
REMOTE(M::Battle::NetInGameManager, RumqRPC_ResetNetPlayerIsIncountdown, Master)

using namespace com::Oxbrel::Messages;

/// The part of NetInGameManager that handles deaths: whom they are credited to, and how heroes are revived.
namespace M::Battle {

namespace {

// Ids of the texts with which a revival is refused.
constexpr int32_t fightIsOver = 22004, connectionLost = 22012;

}

NetInGameManager::Numbers NetInGameManager::GetDiedHelp(int32_t id) const
{
    constexpr double recent = 10;
    std::vector<std::pair<double, int32_t>> hits; // seconds since each hit, and number of the player who dealt it
    if (const auto known = notes_.find(id); known != notes_.end()) {
        for (const auto& [by, when] : known->second.hitBy) {
            if (world.clock.RealNow() - when < recent)
                hits.emplace_back(world.clock.RealNow() - when, by);
        }
    }
    std::ranges::stable_sort(hits, {}, [](const auto& hit) { return hit.first; });
    Numbers helpers;
    for (const auto& [age, by] : hits)
        helpers.push_back(by);
    return helpers;
}

/// Counts kills and deaths for the battle's score. Only the server does this.
void NetInGameManager::OnCharacterDied(const Message& message)
{
    const auto* death = message.data.Value<CharacterDiedEveneMessage>();
    if (!death || !death->died || death->died->hasMaster() || !M_Utility::IsServer())
        return;
    if (const auto tracker = death->died->object->Find<Tidewell::TidewellEnemyTracker>())
        tracker->ReleasePoint();
    const Ref<Character> died = dynamic_cast<Character*>(death->died.Get());
    if (died && died->characterInfo) {
        Tell(died->characterInfo->characterName + "_died");
        Tell(died->characterInfo->militaryRank + "_" + died->characterInfo->characterName + "_died");
    }
    const Ref<BattleStageObject> killer = death->killer ? death->killer->master() : nullptr;
    const int32_t by = killer ? killer->netOwnerID() : 0, whom = death->died->netOwnerID();
    switch (netBattleType) {
    case NetBattleType::PVP1:
    case NetBattleType::PVP1_3P:
        if (by >= 1)
            SetDiedNetInfo(by, whom >= 1 ? whom : -1);
        else
            SetDiedNetInfo(/*killerId=*/-1, whom);
        break;
    case NetBattleType::PVP3:
    case NetBattleType::PVP5:
        SetDiedNetInfo(by >= 1 && whom >= 1 ? by : -1, whom);
        if (died)
            CheckFightEndOnCharacterDied(*died);
        break;
    case NetBattleType::PVE:
        if (by < 1)
            break;
        lastKillerID = death->died->object->tag == ConstUtility::TagBoss ? by : lastKillerID;
        if (const Info info = GetNetPlayerInfo(by))
            ++info->killTimes;
        View()->Call(To::All, "RumqRPC_SetKillInfoUI", ++curKillCount);
        break;
    case NetBattleType::None: break;
    }
}

/// Counts a death on the scoreboard. If no player dealt the last blow, the death is credited to the player who hit last. The notice of the
/// death names no killer then.
void NetInGameManager::SetDiedNetInfo(int32_t killerId, int32_t diedId)
{
    Numbers helpers = GetDiedHelp(diedId);
    using Type = NetPlayerInfo::ValueType;
    const auto count = [this](int32_t player, Type type, int32_t NetPlayerInfo::* counter) {
        if (const Info info = GetNetPlayerInfo(player)) // sent to all, as every player can see the scoreboard
            View()->Call(To::All, "RumqRPC_SetNetPlayerInfo", player, int32_t(type), room::Value((*info).*counter + 1));
    };
    if (diedId >= 1)
        count(diedId, Type::DiedTimes, &NetPlayerInfo::diedTimes);
    const int32_t credited = killerId >= 1 ? killerId : helpers.empty() ? -1 : helpers.front();
    count(credited, Type::KillTimes, &NetPlayerInfo::killTimes);
    for (const int32_t helper : helpers) {
        if (helper != credited)
            count(helper, Type::HelpTimes, &NetPlayerInfo::helpTimes);
    }
    if (Kind().hasReturns)
        View()->Call(To::All, "RumqRPC_OnShowKillerInfo", killerId, diedId);
}

/// Takes a point from the camp of the dead fighter, which loses the battle when none is left.
void NetInGameManager::CheckFightEndOnCharacterDied(const Character& died)
{
    const int32_t owner = died.netOwnerID();
    if (owner < 1)
        return;
    const int32_t left = GetSocre(owner, /*ofOpponents=*/false);
    SetSocre(owner, left - 1, /*ofOpponents=*/false);
    if (left <= 1)
        FightEnd(/*isWin=*/false, netRoomPlayers.GetPlayerCamp(owner), /*endError=*/-1);
}

// After the death animation

/// Called after the death animation. Removes summoned fighters, and decides what follows for a hero or an enemy.
void NetInGameManager::OnCharacterDestroy(const Message& message)
{
    const auto* gone = message.data.Value<DestroyMessage>();
    const Ref<BattleStageObject> object = gone ? gone->character : nullptr;
    if (!object || !M_Utility::IsServer())
        return;
    const Ref<Character> fighter = dynamic_cast<Character*>(object.Get());
    if (object->hasMaster()) {
        ShowDestroyEffect(*object);
        if (fighter)
            CleanCharacter(*fighter);
        return M::NetWork::RoomnetTempletPool::Remove(*object->object);
    }
    if (const Ref<Player> hero = dynamic_cast<Player*>(object.Get()); hero && hero->netOwnerID() >= 1)
        OnHeroDestroyed(hero);
    else if (fighter)
        OnEnemyDestroyed(fighter);
}

void NetInGameManager::EndIfFallen(int32_t camp)
{
    const auto lives = [this, camp](const auto& owner) {
        const bool isThere = owner->camp == camp && world.Get<Rooms>().Find(owner->actorNumber);
        const Players heroes = isThere ? HeroesOf(owner->actorNumber) : Players();
        return !heroes.empty() && heroes.front() && !heroes.front()->IsDied();
    };
    if (std::ranges::none_of(netRoomPlayers.players, lives))
        FightEnd(/*isWin=*/false, camp, /*endError=*/-1);
}

/// Decides what follows a hero's death in this type of battle: defeat, the next round or a return.
void NetInGameManager::OnHeroDestroyed(const Ref<Player>& hero)
{
    const int32_t owner = hero->netOwnerID(), camp = netRoomPlayers.GetPlayerCamp(owner), view = hero->View()->Id();
    if (isGameEnd)
        return;
    switch (netBattleType) {
    case NetBattleType::PVP1: { // a team of two or three fights until all of its heroes are dead; players whose heroes are dead may leave
        auto losers = M_Utility::GetNetRoomProperties<Numbers>(ConstUtility::NETROOMLOSSER);
        losers.push_back(owner);
        M_Utility::SetNetRoomProperties({ { ConstUtility::NETROOMLOSSER, losers } });
        EndIfFallen(camp);
        return;
    }
    case NetBattleType::PVP1_3P: return; // WatchRound ends the round
    case NetBattleType::PVP3:
    case NetBattleType::PVP5: View()->Call(To::Master, "RumqRPC_Resurrection", owner, view); return;
    case NetBattleType::PVE:
        hero->HitBoxes()->HideHitBoxes(true);
        View()->Call(To::Master, "RumqRPC_Resurrection", owner, view);
        M::Common::DelayActionManager::I()->DelayAction(Action<>([self = Ref<NetInGameManager>(*this), hero] {
            if (self && hero)
                self->ShowDiedHelper(hero);
        }),
            2 * world.clock.Delta()); // the hero can be revived as soon as the routine of its death has ended
        return;
    case NetBattleType::None: return;
    }
}

/// Removes the enemy, and ends the battle if it was the last one, or one whom the players had to protect.
void NetInGameManager::OnEnemyDestroyed(const Ref<Character>& enemy)
{
    const bool isBoss = enemy->object->tag == ConstUtility::TagBoss;
    if (isBoss)
        theLastBossHP = int32_t(enemy->CurrentLifePoints());
    isTargetLost_ |= enemy->IsFinalTarget;
    GameInfo::isWardLost(isTargetLost_);
    ShowDestroyEffect(*enemy);
    CleanCharacter(*enemy);
    if (!isBoss || !SpawnManager::Get().HashLastWaveAndActive(enemy->object.Get()))
        M::NetWork::RoomnetTempletPool::Remove(*enemy->object);
    using M::Common::DelayActionManager, M::Common::DelayedActionType;
    DelayActionManager::I()->RemoveDelayAction(DelayedActionType::GameEndCheck, /*unscaledTime=*/false);
    DelayActionManager::I()->DelayAction(DelayedActionType::GameEndCheck, Action<>([self = Ref<NetInGameManager>(*this)] {
        if (self && SpawnManager::Get().IsSpawnEnd())
            self->FightEnd(/*isWin=*/true, /*camp=*/0, /*endError=*/-1); // the players, who are camp 0, win
        else if (self && self->isTargetLost_)
            self->FightEnd(/*isWin=*/false, /*camp=*/-1, /*endError=*/-1); // the players lose
    }),
        0.1f, /*unscaledTime=*/false);
}

// Revival

void NetInGameManager::RumqRPC_Resurrection(int32_t playerId, int32_t playerViewId)
{
    const auto battle = states.GetState(State::INBATTLE);
    const Ref<State_InGame_Net_WaitingResurrection> waiting
        = dynamic_cast<State_InGame_Net_WaitingResurrection*>(states.GetState(State::WaitingResurrection).Get());
    if (!battle || !waiting)
        return;
    waiting->waitTimes = Kind().IsTogether() ? pveReLiveCountdown : pvpReliveCountdown;
    if (battle->AddParallelState(waiting))
        waiting->parent = battle;
    waiting->Add(playerId, playerViewId);
}

namespace {

/// Ignores the player's input for half a second, so that buttons pressed while the hero was dead have no effect.
void PauseInput(const Player& hero)
{
    constexpr float seconds = 0.5f;
    const Ref<NetPlayerInputController> input
        = dynamic_cast<NetPlayerInputController*>(hero.object->Find<OstrelController>()->humanController().Get());
    if (!input)
        return;
    input->Enabled(false);
    M::Common::DelayActionManager::I()->DelayAction(Action<>([input] {
        if (input)
            input->Enabled(true);
    }),
        seconds);
}

}

void NetInGameManager::RumqRPC_ResurrectionPlayer(int32_t playerId, int32_t playerViewId, float hp)
{
    const Info info = GetNetPlayerInfo(playerId);
    const Ref<Player> hero = info ? info->GetPlayer(playerViewId) : nullptr;
    if (states.CurrentStateNo() == State::GAME_OVER || !hero || !hero->IsDied())
        return;
    if (const Rooms& rooms = world.Get<Rooms>(); rooms.IsInRoom() && !rooms.Find(playerId))
        return; // the player has left, but the master didn't know that yet
    if (const Ref<Transform> start = Kind().IsTogether() ? nullptr : GetPlayerInitTr(playerId)) {
        hero->transform->position = start->WorldPosition();
        hero->PhysicsScript()->actorController->SetPosition(start->WorldPosition());
    }
    hero->object->Active(true);
    hero->SetLocalIsActivated(true);
    const float energy = hero->CurrentGaugePoints();
    hero->ResetData();
    HoldDown(*hero);
    hero->HitBoxes()->HideHitBoxes(false);
    if (const Ref<NetPlayer> net = hero->object->Find<NetPlayer>())
        net->Initialize();
    hero->StoreLife(hero->LifePoints() * hp / 100); // not CurrentLifePoints, as each machine of the room sets the life by itself
    if (hp < 100)
        hero->CurrentGaugePoints(energy);
    constexpr float safeSeconds = 3;
    constexpr int32_t flashes = 6;
    if (M_Utility::isNetGameAndServer())
        hero->ControlsScript()->SetInvincable(safeSeconds, /*showEffect=*/true, flashes);
    if (playerId != MyNumber()) {
        if (SteersHero(*hero))
            hero->ResetAI();
        return;
    }
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->orbitRig()->fixedUserType = false;
    InitCameraPosition();
    SetPlayerController(hero);
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->FrameForceToCameraAnchor();
    PauseInput(*hero);
}

/// Creates the DiedHelperController, whose panel lets the player request a revival.
void NetInGameManager::ShowDiedHelper(const Ref<Player>& hero)
{
    const int32_t owner = hero->netOwnerID();
    const std::string freeKey = fmt::format("{}_{}", ConstUtility::NETPLAYERFREERELIVETIMES, owner);
    const std::string paidKey = fmt::format("{}_{}", ConstUtility::NETPLAYERNOFREERELIVETIMES, owner);
    constexpr int32_t missing = -9999;
    int32_t free = M_Utility::GetNetRoomProperties(freeKey, missing), paid = M_Utility::GetNetRoomProperties(paidKey, missing);
    if (free == missing)
        M_Utility::SetNetRoomProperties({ { freeKey, free = pveReLiveFreeTimes } });
    if (paid == missing)
        M_Utility::SetNetRoomProperties({ { paidKey, paid = 0 } });
    world.Get<Rooms>().Make(M::NetWork::RoomnetNetStringID::GetRoomnetNetAssetID("", ConstUtility::RUMQ_DIEDHELPERCONTROLLER),
        hero->transform->WorldPosition(), hero->transform->rotation, { hero->View()->Id(), free, paid });
}

/// Answers a player's request for a revival. `result` is its type, or 0 if it is refused; then `text` is the reason.
void NetInGameManager::Answer(int32_t viewId, int32_t playerId, uint8_t result, const std::string& text) const
{
    const Ref<RoomView> panel = M_Utility::FindRoomnetView(viewId);
    const Ptr<room::Player> player = world.Get<Rooms>().Find(playerId);
    if (panel && player)
        panel->Call(player, "RumqRPC_ResurrectionPlayer", result, text);
}

// A refusal is answered, too, as the panel waits for an answer. In matches between players there is no such panel, and a forged request
// would prolong a lost match.
void NetInGameManager::RumqRPC_ResurrectionPlayer(int32_t viewId, int32_t uid, int32_t playerId, int32_t playerViewId, uint8_t type)
{
    constexpr uint8_t free = 1, paid = 2;
    const Ptr<room::Player> from = world.Get<Rooms>().Caller();
    const bool isOwn = from && from->number == playerId && (world.Get<Rooms>().IsOffline() || from->user == std::to_string(uid));
    if (!M_Utility::IsServer() || !Kind().IsTogether() || !isOwn || (type != free && type != paid))
        return;
    const Info info = GetNetPlayerInfo(playerId);
    const Ref<Player> hero = info ? info->GetPlayer(playerViewId) : nullptr;
    const std::string key
        = fmt::format("{}_{}", type == free ? ConstUtility::NETPLAYERFREERELIVETIMES : ConstUtility::NETPLAYERNOFREERELIVETIMES, playerId);
    // free revivals that are left, or paid ones that were used
    const int32_t count = M_Utility::GetNetRoomProperties(key, type == free ? pveReLiveFreeTimes : 0);
    const int32_t number = type == free ? pveReLiveFreeTimes - count + 1 : count + 1; // number of this revival, from 1
    const Ptr<Base_relive> row = RevivalRow(number);
    // reviving a hero during its death animation would leave it where nobody can hit it
    const bool isFalling = hero && hero->ControlsScript()->diedDestoryRoutine.Running();
    if (IsDecided() || !hero || !hero->IsDied() || isFalling || notes_[playerId].isPaying || (type == free && count < 1) || !row)
        return Answer(viewId, playerId, 0, Language::DebugGet(IsDecided() ? fightIsOver : connectionLost));
    if (type == free) {
        M_Utility::SetNetRoomProperties({ { key, pveReLiveFreeTimes - number } });
        Answer(viewId, playerId, free, "");
        View()->Call(To(To::All).Buffered(), "RumqRPC_ResurrectionPlayer", playerId, playerViewId, row->freeHp);
        return;
    }
    notes_[playerId].isPaying = true;
    SocketController::api(
        "Relive.relive", { { "uid", uid }, { "num", row->num } },
        [self = Ref<NetInGameManager>(*this), key, number, viewId, playerId, playerViewId, row](const json::object&) {
            if (!self)
                return;
            self->notes_[playerId].isPaying = false;
            M_Utility::SetNetRoomProperties({ { key, std::min(number, row->num) } });
            self->Answer(viewId, playerId, paid, "");
            self->View()->Call(To(To::All).Buffered(), "RumqRPC_ResurrectionPlayer", playerId, playerViewId, row->hp);
        },
        [self = Ref<NetInGameManager>(*this), viewId, playerId](const json::object&, const std::string& error) {
            if (!self)
                return;
            self->notes_[playerId].isPaying = false;
            self->Answer(viewId, playerId, 0, error);
        });
}

// If the next round has begun meanwhile, only the last flag is reset, as players may have set the others for that round.
Routine NetInGameManager::RumqRPC_ResetNetPlayerIsIncountdown()
{
    const int32_t round = battleRound;
    co_await Seconds(0.5); // others may still be waiting for these flags
    co_await Until([this] { return states.CurrentStateNo() != State::STARTGAMECOUNTDOWN; });
    co_await M_Utility::WaitWhileRoomnetPlayer(ConstUtility::NETPLAYERISEXITCOUNTDOWN, /*ready=*/true, /*notReady=*/false, /*waitTime=*/30);
    const bool isOver = battleRound != round;
    if (!isOver)
        M_Utility::SetNetPlayerProperties({ { ConstUtility::NETPLAYERISINCOUNTDOWN, false } });
    const auto resetAll = [this](const char* flag) {
        for (const Ptr<room::Player>& player : std::vector(world.Get<Rooms>().Members()))
            M_Utility::SetNetPlayerProperties(player, { { flag, false } });
    };
    if (M_Utility::IsServer() && !isOver)
        resetAll(ConstUtility::NETPLAYERISPLAYERENDMOVE);
    co_await Seconds(2); // until all machines have seen this flag
    if (M_Utility::IsServer())
        resetAll(ConstUtility::NETPLAYERISEXITCOUNTDOWN);
}

}
