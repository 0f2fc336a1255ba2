#include "battle/ai/siegecontroller.h"
#include "battle/fighter/characterbattledata.h"
#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/netingameui.h"
#include "battle/net/netcharacter.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/player/constantsport.h"
#include "data/skills/records.h"
#include "platform/room/rooms.h"
#include "platform/values/lists.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"

REMOTE(M::Battle::NetInGameManager, RumqRPC_SetPlayerScenodeActive, Anyone, int32_t, bool)

using M::Network::NetRoomPlayerInfo;

/// The part of NetInGameManager that creates the players' heroes and brings them into the battle.
namespace M::Battle {

/// Finds the places where the players' heroes start.
void NetInGameManager::GetSceneInfo(bool)
{
    starts_.clear();
    for (const Ref<GameObject>& place : world.FindTagged(ConstUtility::TagPlayerInitializeTr))
        starts_.push_back(place->transform);
    if (starts_.empty())
        return spdlog::error("Error On Cannot Find {}", ConstUtility::TagPlayerInitializeTr);
    playerStart_ = starts_.front();
    MakeWalkable(playerStart_->object);
}

Ref<Transform> NetInGameManager::GetPlayerInitTr(int32_t playerId) const
{
    const std::string camp = std::to_string(netRoomPlayers.GetPlayerCamp(playerId));
    const std::string place = std::to_string(netRoomPlayers.GetPlayerPosition(playerId));
    const auto found = std::ranges::find_if(starts_, [&](const Ref<Transform>& start) {
        return start && start->object->name.starts_with(camp) && start->object->name.ends_with(place);
    });
    return found == starts_.end() ? nullptr : *found;
}

namespace {

/// Gives the room views of a hero the same ids on all machines.
void NumberViews(GameObject& hero, NetRoomPlayerInfo::Player& entry)
{
    int32_t next = entry.viewId;
    for (const Ref<RoomView>& view : hero.FindAll<RoomView>(Look::Everywhere)) {
        const std::string& name = view->object->name;
        const auto known = std::ranges::find(entry.views, name, [](const auto& each) { return each->name; });
        if (known != entry.views.end()) {
            view->Id((*known)->viewId);
        } else {
            entry.views.push_back(New<NetRoomPlayerInfo::ViewInfo>(NetRoomPlayerInfo::ViewInfo { name, next }));
            view->Id(next);
        }
        --next;
    }
}

/// Increases the life of a hero according to the size of the larger camp. As several players may attack one hero at once, it would die too
/// fast otherwise. `roster` is the same on all machines, and so is the result.
void Strengthen(FightRoleVo& hero, const M::Network::NetRoomPlayers& roster)
{
    const std::vector<float>& bonus = DataPort::gameConfig->GetFloatValueList(GameConfigName::RATIO_ADD_PVP);
    std::map<int32_t, size_t> camps;
    size_t most = 1;
    for (const auto& owner : roster.players)
        most = std::max(most, ++camps[owner->camp]);
    hero.maxHp *= bonus.empty() ? 1 : 1 + bonus[std::min(most, bonus.size()) - 1];
    hero.hp = hero.maxHp;
}

}

void NetInGameManager::HoldDown(Player& hero)
{
    constexpr int32_t advantage = 3999905; // id of the buff
    const Ptr<FightRoleVo> data = hero.fightRoleVo();
    const Ptr<FightStartTeamBoss> start = GameInfo::fightSType ? GameInfo::fightSType->fightStartTeamBoss() : nullptr;
    if (!start || !data)
        return;
    const std::vector<int32_t> careers = values::Numbers(start->base_Teamboss->holdDown);
    if (std::ranges::find(careers, data->career) != careers.end())
        hero.buff->AddBuff(Buff::SourceType::Scene, User_skill_buff(/*lv=*/1, advantage));
}

Ref<Player> NetInGameManager::InitNetHero(const Ptr<FightRoleVo>& data, const NetRoomPlayerInfo& owner, NetRoomPlayerInfo::Player& entry)
{
    playerStart_ = GetPlayerInitTr(owner.actorNumber);
    if (data && !Kind().IsTogether())
        Strengthen(*data, netRoomPlayers);
    const Ref<Player> hero = MakeHero(entry.name, data, BaseClass::StageObjectTag::Player, "");
    if (!hero)
        return nullptr;
    if (hero->characterInfo->characterName.empty()) // the own role of another player has that player's name
        hero->characterInfo->characterName
            = M_Utility::GetNetPlayerProperties<std::string>(world.Get<Rooms>().Find(owner.actorNumber), ConstUtility::NETPLAYERNAME);
    hero->object->tag = ConstUtility::TagPlayer;
    hero->object->Add<RoomView>();
    hero->object->Add<NetPlayer>();
    NumberViews(*hero->object, entry);
    hero->RumqRPC_SetNetOwnerID(owner.actorNumber);
    hero->RumqRPC_SetNetControl(true);
    hero->isSteered = !world.Get<Rooms>().IsOffline() && !M_Utility::IsRobot(world.Get<Rooms>().Find(owner.actorNumber));
    HoldDown(*hero);
    SiegeController::Surround(*hero);
    allList.push_back(hero);
    if (owner.actorNumber == MyNumber()) {
        players.push_back(hero);
        playerTeamList.push_back(hero);
        return hero;
    }
    otherPlayers.push_back(hero);
    if (owner.camp != netRoomPlayers.GetPlayerCamp(MyNumber())) {
        opponentList.push_back(hero);
        enemyList.push_back(hero);
    }
    return hero;
}

InGameManager::Players NetInGameManager::HeroesOf(int32_t actorNumber) const
{
    if (actorNumber == MyNumber())
        return players;
    Players heroes;
    std::ranges::copy_if(otherPlayers, std::back_inserter(heroes),
        [actorNumber](const Ref<Player>& hero) { return hero && hero->netOwnerID() == actorNumber; });
    return heroes;
}

bool NetInGameManager::SteersHero(const Player& hero) const
{
    return M_Utility::IsServer() && hero.netOwnerID() != MyNumber() && !hero.isSteered;
}

void NetInGameManager::SetOtherPlayerAI(bool isStop) const
{
    for (const Ref<Player>& hero : Players(otherPlayers)) {
        if (hero)
            isStop ? hero->StopAI() : hero->ResetAI();
    }
}

/// Lets the camera look at the place where the player's heroes start.
void NetInGameManager::InitCameraPosition()
{
    const Ref<Transform> start = GetPlayerInitTr(MyNumber());
    if (!start || !InGameCameraManager::IsValid())
        return;
    const glm::vec3 at = start->WorldPosition(), ahead = start->rotation * vectors::forward;
    InGameCameraManager::I()->LookFrom(at - vectors::Flat(ahead), at);
    InGameCameraManager::I()->SetCameraTarget(start);
    InGameCameraManager::I()->FrameForceToCameraAnchor();
}

/// Brings a hero onto the field for all machines. Players must ask the master to do so.
void NetInGameManager::SetPlayerController(const Ref<Player>& hero)
{
    InGameManager::SetPlayerController(hero);
    if (hero)
        View()->Call(M_Utility::IsServer() ? To(To::All).Buffered() : To(To::Master), "RumqRPC_SetPlayerScenodeActive", hero->View()->Id(),
            /*active=*/true);
}

/// Whether a player may bring this hero onto the field. It must be the first living one of the player's heroes, and none of the others may
/// still be on the field, not even during its death animation. The first heroes appear by themselves when the battle begins.
bool NetInGameManager::MayBringIn(const Player& hero, const Ptr<room::Player>& from) const
{
    if (!isReadyStart || !from || from->number != hero.netOwnerID())
        return false;
    const Players heroes = HeroesOf(from->number);
    const auto first = std::ranges::find_if(heroes, [](const Ref<Player>& each) { return each && !each->IsDied(); });
    return first != heroes.end() && first->Get() == &hero
        && std::ranges::none_of(heroes, [](const Ref<Player>& each) { return each && each->object->Active(); });
}

void NetInGameManager::RumqRPC_SetPlayerScenodeActive(int32_t viewId, bool active)
{
    const Rooms& rooms = world.Get<Rooms>();
    const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId);
    const Ref<Player> hero = view ? view->object->Find<Player>() : nullptr;
    if (!hero)
        return;
    if (rooms.IsInRoom() && rooms.Caller() != rooms.Master()) {
        const Ptr<room::Player> from = rooms.Caller();
        if (M_Utility::IsServer() && active && !hero->object->Active() && MayBringIn(*hero, from))
            View()->Call(To(To::All).Buffered(), "RumqRPC_SetPlayerScenodeActive", viewId, /*active=*/true);
        return;
    }
    if (active && rooms.IsInRoom() && !rooms.Find(hero->netOwnerID()))
        return; // the player has left, but the master didn't know that yet
    hero->object->Active(active);
    hero->ResetAI();
}

void NetInGameManager::SetPlayerNetUI(const Ptr<room::Player>& player, const Players& heroes)
{
    std::vector<int32_t> ids;
    for (const Ref<Player>& hero : heroes)
        ids.push_back(hero->View()->Id());
    // a battle server has a substitute without a picture
    if (const Ref<RoomView> hud = M_Utility::FindRoomnetView(NetInGameUIManager::ViewId))
        hud->Call(To(To::All).Buffered(), "RumqRPC_SetPlayerUIInfo", player, ids);
}

}
