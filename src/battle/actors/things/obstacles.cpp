#include "battle/actors/things/obstacles.h"

#include "battle/actors/hits/hitrecords.h"
#include "platform/bodies/collider.h"
#include "platform/walk/mesh.h"
#include "platform/world.h"

DESCRIBE(M::Battle::StruckThing, name, effects)
DESCRIBE(M::Battle::BaseObstacles, dataId, UseNavMeshObstacle, isActive, side, overrideHitEffect, useOverrideHitEffect)
DESCRIBE(M::Battle::ObstaclesFence, isActivatedAtStart)
DESCRIBE(M::Battle::SetNavMeshObstacle)
DESCRIBE(M::Battle::BaseSpawnEvent, ActiveOnStart, useBegin, SetOnBegin, useEnd, SetOnEnd, UseNavMeshObstacle, waitTime, objs)

namespace M::Battle {

text::Records<StruckThing> struckThings("struck");

namespace {

/// Excludes the solid of an object from navigation until the returned hold is released.
Hold CarveOut(GameObject& object, Component& owner)
{
    const std::vector<Ref<bodies::Collider>> solids = object.FindAll<bodies::Collider>(Look::Everywhere);
    const auto solid = std::ranges::find_if(solids, [](const Ref<bodies::Collider>& each) { return !each->IsVolume(); });
    return solid == solids.end() ? Hold() : owner.world.Get<walk::Mesh>().Carve(owner, (*solid)->Place());
}

}

void BaseObstacles::OnCreate()
{
    Breakable::OnCreate();
    SetLocalIsActivated(isActive);
}

void BaseObstacles::OnStart()
{
    SetTag(side);
    Breakable::OnStart();
    if (UseNavMeshObstacle)
        carved_ = CarveOut(*object, *this);
}

const HitTypeOptions& BaseObstacles::EffectsOf(const Hit& hit) const
{
    return useOverrideHitEffect && !overrideHitEffect.empty() ? struckThings.Get(overrideHitEffect)->effects : Breakable::EffectsOf(hit);
}

/// Allows the obstacle to be struck and, if it isn't broken, restores its full life.
void BaseObstacles::Appear()
{
    isActivated(true);
    if (!IsDied())
        Restore();
}

/// Lets fighters walk through the remains.
void BaseObstacles::OnRemains()
{
    carved_ = {};
    for (const Ref<bodies::Collider>& solid : object->FindAll<bodies::Collider>())
        solid->Enabled(false);
}

void ObstaclesFence::OnStart()
{
    BaseObstacles::OnStart();
    isActivated(isActivatedAtStart);
    Restore();
}

void SetNavMeshObstacle::OnStart() { carved_ = CarveOut(*object, *this); }

// BaseSpawnEvent: reacts to the beginning and end of waves

void BaseSpawnEvent::OnStart()
{
    BattleStageObject::OnStart();
    Show(ActiveOnStart);
}

void BaseSpawnEvent::OnSpawnBegin()
{
    if (useBegin)
        Start(ShowLater(SetOnBegin));
}

void BaseSpawnEvent::OnSpawnEnd()
{
    if (useEnd)
        Start(ShowLater(SetOnEnd));
}

/// Shows or hides the objects, and excludes the visible ones from navigation.
void BaseSpawnEvent::Show(bool isShown)
{
    carved_.clear();
    for (const Ref<GameObject>& each : objs) {
        if (!each)
            continue;
        each->Active(isShown);
        if (isShown && UseNavMeshObstacle)
            carved_.push_back(CarveOut(*each, *this));
    }
}

Routine BaseSpawnEvent::ShowLater(bool isShown)
{
    if (waitTime > 0)
        co_await Seconds(waitTime);
    Show(isShown);
}

}
