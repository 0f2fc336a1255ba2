#include "battle/actors/waves/spawner.h"

#include "battle/actors/waves/enemytracker.h"
#include "battle/ai/fightermind.h"
#include "battle/ai/siegecontroller.h"
#include "battle/fighter/character.h"
#include "battle/fighter/moves/messages.h"
#include "battle/flow/ingamemanager.h"
#include "battle/net/netcharacter.h"
#include "battle/net/templetpool.h"
#include "battle/net/utility.h"
#include "core/messagebus.h"
#include "core/pools.h"
#include "data/fights/fightrolevo.h"
#include "data/fights/rows.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"
#include "platform/values/utf8.h"

using M::Battle::Character, M::Battle::InGameManager;

/// The part of TidewellScript that creates fighters and chooses their spawn points.
namespace Tidewell {

/// Lets the next fighters appear. If there are none left, opens the next wave if it waits for that.
void TidewellScript::Spawn()
{
    if (HasItem()) {
        for (int32_t i = 0; i < std::max(spawnCount, 1); ++i)
            SpawnFormation();
    } else if (openNextOnComplete) {
        OpenNextWave();
    }
}

/// Brings the next fighter of the formation. Returns false if none can come now.
bool TidewellScript::SpawnFormation()
{
    timer_ = 0;
    if (useMaxSpawns) {
        if (minSpawnerSpawns > 0 && tmpSpawnCount <= minSpawnerSpawns)
            isFilling_ = true;
        else if (minSpawnerSpawns > 0 && !isFilling_)
            return false;
        if (tmpSpawnCount >= maxSpawnerSpawns) {
            isFilling_ = false;
            return false;
        }
    }
    for (FormationData& entry : tempFormation) {
        const Ref<TidewellPointCheck> point = entry.mAmount <= 0 ? nullptr : useRandomPoint ? GetRandomPoint() : GetPoint(entry.mIndex);
        if (!point)
            continue;
        if (!IsUsable(*point))
            return false;
        --entry.mAmount;
        SpawnItem(point, FormationData(entry));
        return true;
    }
    return false;
}

/// Whether the pause since the last use of the spawn point is over.
bool TidewellScript::IsUsable(const TidewellPointCheck& point) const
{
    return point.spawnTime <= 0 || world.clock.Now() - point.spawnTime >= resetSpawnPointTime;
}

/// Returns a free spawn point with this number, or null.
Ref<TidewellPointCheck> TidewellScript::GetPoint(int32_t index)
{
    const auto found
        = std::ranges::find_if(points_, [index](const auto& point) { return point && point->pointIndex == index && point->canSpawn; });
    return found == points_.end() ? nullptr : *found;
}

/// Returns a random spawn point. With `useOpenSpawnPoints`, it is a free one if possible.
Ref<TidewellPointCheck> TidewellScript::GetRandomPoint()
{
    if (points_.empty())
        return nullptr;
    const Ref<TidewellPointCheck> first = points_[world.random.Below(points_.size())];
    if (!useOpenSpawnPoints)
        return first;
    std::vector<Ref<TidewellPointCheck>> free;
    std::ranges::copy_if(
        points_, std::back_inserter(free), [this](const auto& point) { return point && point->canSpawn && IsUsable(*point); });
    return free.empty() ? first : free[world.random.Below(free.size())];
}

bool TidewellScript::IsAllSpawnPointOpen() const
{
    return std::ranges::all_of(points_, [](const auto& point) { return !point || point->canSpawn; });
}

/// Creates a fighter. In a room it is created on all machines.
Ref<GameObject> TidewellScript::Make(const FormationData& entry, const glm::vec3& at, const glm::quat& rotation) const
{
    using M::NetWork::RoomnetNetStringID;
    Rooms& rooms = world.Get<Rooms>();
    if (M_Utility::isNetGame && !rooms.IsOffline()) {
        const std::string asset
            = fmt::format("battle/{}/{}|{}", isFriend ? "roles" : "enemys", values::Lower(entry.templet), entry.templet);
        return rooms.Make(RoomnetNetStringID::GetRoomnetNetAssetID(ConstUtility::POOLENEMYPOOL, asset), at, rotation,
            M::Battle::NetEnemy::Data(entry, isFriend, isInvincible));
    }
    if (const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL))
        return pool->Spawn(entry.templet, at, rotation);
    const Ref<GameObject> made = templates.Make(entry.templet, world);
    made->transform->position = at;
    made->transform->rotation = rotation;
    return made;
}

/// Creates a fighter at this point, sets it up, and reports that it has appeared.
void TidewellScript::SpawnItem(const Ref<TidewellPointCheck>& point, const FormationData& entry)
{
    if (!M_Utility::isNotNetGameOrIsServer())
        return;
    if (entry.templet.empty() || !templates.Has(entry.templet)) {
        spdlog::error("{} has nobody to bring: enemy {}, template '{}'", LogName(), entry.mId, entry.templet);
        return;
    }
    const glm::vec3 at = point->transform->WorldPosition();
    const glm::quat rotation = glm::quat_cast(glm::mat3(point->transform->Matrix()));
    const Ref<GameObject> made = Make(entry, at, rotation);
    if (!made)
        return;
    const Ref<Character> fighter = made->Find<Character>();
    if (fighter)
        Enlist(fighter, *point, entry);
    if (trackSpawnedObjects)
        Track(*made, fighter, point);
    made->Active(true);
    ++tmpSpawnCount;
    MessageBus::SendMessage(ConstUtility::MESSAGESPAWNITEM, com::Oxbrel::Messages::SpawnItemMessage { made });
}

void TidewellScript::Enlist(const Ref<Character>& fighter, TidewellPointCheck& point, const FormationData& entry)
{
    GameObject& made = *fighter->object;
    fighter->IsFinalTarget = entry.finalTarget;
    if (made.tag.empty() || made.tag == ConstUtility::TagUntagged)
        made.tag = isFriend ? ConstUtility::TagFriend : ConstUtility::TagEnemy;
    const Ptr<FightRoleVo> data = entry.mData ? entry.mData->Clone(/*total=*/true) : nullptr;
    const std::string effect = entry.mData && entry.mData->aiData ? entry.mData->aiData->effect : "";
    M::Battle::FighterMind::Of(made)->Prepare(entry.message, point.GetGuidePos(), effect);
    if (isFriend) {
        InGameManager::I()->InitFriend(*fighter, data, entry.aiTree);
        if (entry.siegeNum > 0)
            M::Battle::SiegeController::Surround(*fighter, entry.siegeNum);
    } else {
        InGameManager::I()->InitEnemy(*fighter, data, entry.aiTree, isInvincible);
        EnemyList.push_back(fighter);
    }
    if (M_Utility::isNetGame && !world.Get<Rooms>().IsOffline())
        fighter->RumqRPC_SetNetControl(true);
    if (isAutoResetAi)
        fighter->ResetAI();
    SpawnItemList.push_back(fighter);
    entry.Name(*fighter);
}

void TidewellScript::Track(GameObject& made, const Ref<Character>& fighter, const Ref<TidewellPointCheck>& point)
{
    Ref<TidewellEnemyTracker> tracker = made.Find<TidewellEnemyTracker>();
    if (!tracker)
        tracker = made.Add<TidewellEnemyTracker>();
    tracker->SetCharacter(*this, point);
    if (UseLeader && fighter) {
        const bool hasLeader = leader_ && !leader_->IsDied() && leader_ != fighter;
        tracker->SetLeader(hasLeader ? leader_ : nullptr, leaderPoint_);
        leader_ = fighter;
        leaderPoint_ = point;
    }
    point->SetCanWeSpawn(false);
}

}
