#include "battle/actors/things/areas.h"

#include "battle/actors/targetcontroller.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/character.h"
#include "battle/flow/ingamemanager.h"
#include "core/messagebus.h"
#include "core/scene/layermask.h"
#include "platform/bodies/collider.h"
#include "platform/values/lists.h"

DESCRIBE(M::Battle::AlarmController, mType, targetTags, OpenOnStart, CheckOnce, AlarmPlayer, AlarmPoint, AlarmInterval, mSize, spawns,
    nextSpawns, OpenSpawnOnCheck, OpenSpawnOnEnd, nextAlarmList, EventList, Open)
DESCRIBE(M::Battle::SetActivatedTrigger, useEnter, activatedEnter, useExit, activatedExit)
DESCRIBE(M::Battle::ThroughWallTrigger, ignoreCollider)

namespace M::Battle {

/// Finds everybody inside the area by the collider of their TagMark, and calls OnEnter and OnLeave for those who have entered or left.
void Area::OnStep()
{
    const Ref<bodies::Collider> volume = object->Find<bodies::Collider>();
    if (!volume)
        return;
    bodies::Asked marks;
    marks.layers.bits = LayerMask::GetMask({ ConstUtility::LayerTargetTrigger });
    marks.volumes = true;
    std::vector<Ref<BaseClass::StageObject>> now;
    for (const Ref<bodies::Collider>& other : world.Get<bodies::Space>().Overlap(volume->Place(), marks)) {
        const Ref<BaseClass::TagMark> mark = other->object->Find<BaseClass::TagMark>();
        if (mark && mark->owner && std::ranges::find(now, mark->owner) == now.end())
            now.push_back(mark->owner);
    }
    std::swap(inside_, now); // from here on, `now` holds the objects of the previous step
    for (const Ref<BaseClass::StageObject>& who : std::vector(inside_)) {
        if (who && std::ranges::find(now, who) == now.end())
            OnEnter(*who);
    }
    for (const Ref<BaseClass::StageObject>& who : now) {
        if (who && std::ranges::find(inside_, who) == inside_.end())
            OnLeave(*who);
    }
}

void Area::LeaveAll()
{
    for (const Ref<BaseClass::StageObject>& who : std::exchange(inside_, {})) {
        if (who)
            OnLeave(*who);
    }
}

// Alarms

/// Prepares the alarm, and creates the area's volume if the template has none.
void AlarmController::OnStart()
{
    if (!object->Find<bodies::Collider>()) {
        const Ref<bodies::Collider> made = object->Add<bodies::Collider>();
        made->shape = bodies::Shape::Box(mSize == glm::vec3(0) ? glm::vec3(1) : mSize);
        made->matter = bodies::Matter::Volume;
        made->layer = bodies::Layer(LayerMask::NameToLayer(ConstUtility::LayerTargetTrigger));
        made->Moved();
    }
    if (AlarmPoint) {
        aMessage.AlarmPosition = AlarmPoint->WorldPosition();
        aMessage.AlarmPoint = AlarmPoint->object;
    }
    aMessage.IndexList = values::Numbers(nextSpawns);
    isRun_ |= OpenOnStart;
}

void AlarmController::Open() { isRun_ = true; }

/// Returns the spawners with these numbers, a text such as "1,2".
AlarmController::Spawners AlarmController::Find(const std::string& indices)
{
    Spawners found;
    for (const int32_t index : values::Numbers(indices)) {
        if (const SpawnManager::Spawner spawner = SpawnManager::Get().GetTidewellScript(index))
            found.push_back(spawner);
    }
    return found;
}

/// Opens the next spawners, sends the alarm or ends the area, as its settings say. Also called before the alarm has been opened, so those
/// who have entered earlier count, too.
void AlarmController::OnEnter(BaseClass::StageObject& who)
{
    const bool counts = targetTags.empty() ? who.Tag() == BaseClass::StageObjectTag::Player
                                           : std::ranges::find(targetTags, who.Tag()) != targetTags.end();
    if (!counts)
        return;
    if (OpenSpawnOnCheck)
        OpenNextSpawn();
    if (mType == AlarmType::Warning)
        WarningCheck();
    else
        isEnd_ = true;
}

/// Calls the enemies to the player's hero or to the alarm point, as the settings say.
void AlarmController::WarningCheck()
{
    if (isEnd_)
        return;
    const Ref<Player> hero = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    if (AlarmPlayer && hero) {
        aMessage.AlarmPosition = hero->transform->WorldPosition();
        aMessage.AlarmPoint = nullptr;
    }
    MessageBus::SendMessage(ConstUtility::MESSAGEALARM, aMessage);
    isEnd_ = CheckOnce;
}

/// Activates the spawners that follow this area. Further calls do nothing.
void AlarmController::OpenNextSpawn()
{
    if (std::exchange(isOpenNextSpawn_, true))
        return;
    for (const Ref<Tidewell::TidewellScript>& spawner : Find(nextSpawns))
        spawner->Set(Tidewell::TidewellScript::State::Active, true);
}

/// Tests at intervals whether the area has ended.
void AlarmController::OnFrame()
{
    if (!isRun_)
        return;
    time_ += world.clock.Delta();
    if (time_ <= AlarmInterval)
        return;
    time_ = 0;
    CheckEnd();
}

/// Closes the area after its last wave, and opens the waves and areas that follow it.
void AlarmController::CheckEnd()
{
    if (!std::exchange(isSearched_, true))
        spawnList_ = Find(spawns);
    std::erase_if(spawnList_, [](const auto& spawner) { return !spawner || (spawner->isTheLastWave && spawner->isEndSpawn); });
    if (!spawnList_.empty())
        return;
    if (mType == AlarmType::Warning) {
        const Spawners next = Find(nextSpawns);
        isEnd_ |= std::ranges::all_of(next, [](const auto& spawner) { return spawner->isEndSpawn; });
    }
    if (!isEnd_)
        return;
    if (OpenSpawnOnEnd)
        OpenNextSpawn();
    for (const Ref<GameObject>& listener : EventList) {
        for (const auto& part : listener ? listener->FindAll<BattleStageObject>() : std::vector<Ref<BattleStageObject>>())
            part->OnAreaClose();
    }
    for (const Ref<AlarmController>& next : nextAlarmList) {
        if (next)
            next->Open();
    }
    object->Destroy();
}

// Areas that change fighters

void SetActivatedTrigger::OnEnter(BaseClass::StageObject& who)
{
    if (useEnter)
        SetActivated(who, activatedEnter);
}

void SetActivatedTrigger::OnLeave(BaseClass::StageObject& who)
{
    if (useExit)
        SetActivated(who, activatedExit);
}

void SetActivatedTrigger::SetActivated(BaseClass::StageObject& who, bool value) const
{
    if (who.object->tag == object->tag && dynamic_cast<Character*>(&who))
        who.isActivated(value);
}

/// Lets a fighter with the same tag as this area pass through the wall.
void ThroughWallTrigger::OnEnter(BaseClass::StageObject& who)
{
    const auto* fighter = dynamic_cast<const Character*>(&who);
    const Ref<bodies::Collider> body = fighter ? fighter->PhysicsScript()->actorController->Body() : nullptr;
    if (ignoreCollider && body && who.object->tag == object->tag)
        passing_[who.Id()] = world.Get<bodies::Space>().Ignore(*this, *ignoreCollider, *body);
}

void ThroughWallTrigger::OnLeave(BaseClass::StageObject& who) { passing_.erase(who.Id()); }

}
