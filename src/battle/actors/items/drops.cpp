#include "battle/actors/items/drops.h"

#include "battle/actors/items/pickups.h"
#include "battle/actors/things/falling.h"
#include "battle/buffs/buffcontroller.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "core/constutility.h"
#include "core/pools.h"
#include "data/base/dbhandle.h"
#include "data/base/table.h"
#include "data/fights/fightrolevo.h"
#include "data/fights/rows.h"
#include "data/skills/records.h"
#include "platform/ui/templates.h"

DESCRIBE(M::Battle::DropManager)
DESCRIBE(M::Battle::Item::DropCommonItem, recycleTime, lyingTime, followDistance, followMaxDuration, followDurationOffset, applyDistance,
    effectFollow, effectLifeTime, minVelocity, maxVelocity, minBounceSpeed)

namespace M::Battle {

namespace {

/// Duration of the flight to the hero from any distance, see DropCommonItem::SetFollow.
constexpr float recallDuration = 1.2f, recallOffset = 0.4f;

}

namespace Item {

// The pool may have used the item before, so all of its state is set again.
void DropCommonItem::Init(Giver giver, std::string effect, int32_t buffId, std::vector<int32_t> recycles)
{
    giver_ = std::move(giver);
    effect_ = std::move(effect);
    buffId_ = buffId;
    recycles_ = std::move(recycles);
    age_ = realDuration_ = followDeltaTime_ = 0;
    maxDuration_ = followMaxDuration;
    durationOffset_ = followDurationOffset;
    realDistance_ = followDistance;
    isRun_ = true;
    isFollow_ = false;
    const bool isFirst = !object->Find<bodies::FreeBody>();
    const Ref<bodies::FreeBody> body = FallingBody(*object);
    if (isFirst)
        body->struck.Add(*this, &DropCommonItem::Bounce);
    body->Enabled(true);
    for (int i = 0; i < 3; ++i)
        body->velocity[i] = glm::mix(minVelocity[i], maxVelocity[i], world.random.Share());
}

/// Lets the item bounce off what it hits. Once it is slow enough, it stays where it is.
void DropCommonItem::Bounce(const bodies::Hit& hit)
{
    glm::vec3& velocity = object->Find<bodies::FreeBody>()->velocity;
    if (glm::length(velocity) <= minBounceSpeed)
        return Rest();
    velocity = glm::reflect(velocity, hit.normal) * glm::vec3(0.75f, 0.5f, 0.75f);
}

void DropCommonItem::Rest() { object->Find<bodies::FreeBody>()->Enabled(false); }

void DropCommonItem::SetFollow(float duration, float offset)
{
    maxDuration_ = duration;
    durationOffset_ = offset;
    realDistance_ = std::numeric_limits<float>::infinity();
}

/// Lets the item lie for a moment, then fly to the hero who comes near, and applies it on arrival.
void DropCommonItem::OnFrame()
{
    const Ref<Player> hero = isRun_ && InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    if (!hero)
        return;
    const float delta = float(world.clock.Delta());
    const float before = std::exchange(age_, age_ + delta);
    if (HasRecycle(2) && before < recycleTime && age_ >= recycleTime) // it comes by itself after a while
        SetFollow(recallDuration, recallOffset);
    const glm::vec3 goal = hero->transform->WorldPosition() + glm::vec3(0, 0.5f, 0);
    const glm::vec3 place = transform->WorldPosition();
    if (std::abs(goal.y - place.y) > 100) // it has fallen out of the scene
        return Close();
    const float far = glm::distance(goal, place);
    if (!isFollow_ && age_ >= lyingTime && far < realDistance_) {
        isFollow_ = true;
        Rest();
        followDeltaTime_ = 0;
        const float beyond = far - followDistance;
        realDuration_ = maxDuration_ + durationOffset_ * (beyond / (std::abs(beyond) + 2 * followDistance) - 1);
    }
    if (isFollow_) {
        followDeltaTime_ += delta;
        transform->WorldPosition(glm::mix(place, goal, realDuration_ > 0 ? std::min(1.f, followDeltaTime_ / realDuration_) : 1));
    }
    if (isFollow_ && glm::distance(goal, transform->WorldPosition()) < applyDistance) {
        Apply(*hero);
        Close();
    }
}

/// Gives the hero the item's buff or, if it has none, the gold for the defeated fighter.
void DropCommonItem::Apply(Character& hero)
{
    if (buffId_ != 0) { // items with a buff show no effect of their own
        if (hero.buff)
            hero.buff->AddBuff(Buff::SourceType::Item, User_skill_buff(1, buffId_)); // level 1 of the buff
        return;
    }
    if (DropManager::IsValid())
        DropManager::I()->AddAward(giver_);
    ItemEffect { effect_, effectFollow, effectLifeTime }.Show(*transform, *hero.transform, /*isForAll=*/false);
}

void DropCommonItem::Close()
{
    isRun_ = false;
    if (const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL))
        pool->Despawn(object);
}

}

void DropManager::SetGameDrop(int32_t dropModeId)
{
    if (dropModeId >= 1 && !mode_)
        mode_ = DBH().GetBaseData<Base_drop_mode>(dropModeId);
}

void DropManager::DropProcess(const BattleStageObject& from)
{
    const auto* fighter = dynamic_cast<const Character*>(&from);
    const Ptr<FightRoleVo> data = fighter ? fighter->fightRoleVo() : nullptr;
    if (!mode_ || !data)
        return;
    std::vector<int32_t> places = data->eid ? mode_->GetDropIndexById(data->eid) : std::vector<int32_t>();
    if (places.empty())
        places = mode_->GetDropIndexByType(data->enemyType);
    for (const int32_t place : places)
        DropItem(from, mode_->GetDropItemByIndex(place));
}

void DropManager::DropCreateByItemId(const BattleStageObject& from, int32_t id)
{
    if (mode_)
        DropItem(from, mode_->GetDropItemById(id));
}

/// Drops a random amount of an item, subject to its probability.
void DropManager::DropItem(const BattleStageObject& from, const Ptr<Base_drop_item>& item)
{
    if (!item || !item->CanDrop() || !item->DropBuff())
        return;
    const auto [least, most] = item->Amounts().value_or(std::array { 1, 1 });
    DropCreate(
        from, *item->DropBuff(), world.random.Between(least, std::max(least, most)), item->Recycle().value_or(std::vector<int32_t>()));
}

void DropManager::DropCreateByBuffId(const BattleStageObject& from, int32_t id)
{
    if (const Ptr<Base_drop_buff> what = DBH().GetBaseData<Base_drop_buff>(id))
        DropCreate(from, *what, 1, {});
}

/// Creates this many items at the place of a fighter.
void DropManager::DropCreate(
    const BattleStageObject& from, const Base_drop_buff& what, int32_t amount, const std::vector<int32_t>& recycles)
{
    const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL);
    if (!pool || !templates.Has(what.prefab))
        return;
    const auto* fighter = dynamic_cast<const Character*>(&from);
    const Ptr<FightRoleVo> data = fighter ? fighter->fightRoleVo() : nullptr;
    const Item::DropCommonItem::Giver giver { from.battleGuid, data ? data->enemyType : -1 };
    for (int32_t i = 0; i < amount; ++i) {
        const Ref<GameObject> made = pool->Spawn(what.prefab, from.transform->WorldPosition() + glm::vec3(0, 0.3f, 0));
        const Ref<Item::DropCommonItem> drop = made ? made->Find<Item::DropCommonItem>() : nullptr;
        if (!drop)
            continue;
        drop->Init(giver, what.particle, what.buffId, recycles);
        if (std::ranges::find(drops_, drop) == drops_.end())
            drops_.push_back(drop);
        unpaid_.insert(giver.battleGuid);
    }
}

void DropManager::AddAward(const Item::DropCommonItem::Giver& giver)
{
    if (!unpaid_.erase(giver.battleGuid))
        return;
    const int32_t total = GameInfo::AddEnemyGold(giver.enemyType);
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->AddGold(total, /*show=*/false);
}

bool DropManager::SetFollow()
{
    for (const Ref<Item::DropCommonItem>& drop : drops_) {
        if (drop && drop->HasRecycle(1)) // items that fly to the hero after a victory
            drop->SetFollow(recallDuration, recallOffset);
    }
    return !drops_.empty();
}

}
