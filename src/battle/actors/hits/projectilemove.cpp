#include "battle/actors/hits/projectilemove.h"

#include "battle/actors/hits/hiteffects.h"
#include "battle/actors/hits/hitrecords.h"
#include "battle/actors/hits/placement.h"
#include "battle/actors/stageobject.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/delayedactions.h"
#include "core/scene/extensions.h"
#include "core/scene/scenecomponents.h"
#include "platform/stage/lights.h"
#include "platform/ui/templates.h"
#include "platform/vectors.h"
#include "presentation/camera/angles.h"
#include "presentation/effects/effectmanager.h"

DESCRIBE(M::ProjectileMoveScript)

using M::BaseClass::GetTargetType, M::BaseClass::StageObject, M::BaseClass::TagManager;
using M::Effect::EffectManager;

namespace M {

namespace {

constexpr GetTargetType locked = GetTargetType::LockTarget | GetTargetType::AttackLockTarget;

/// Returns the position of a part of the target's body, or its centre if there is no such part.
glm::vec3 PartOf(const StageObject& target, Enums::BodyPart part)
{
    const Ref<Transform> bone = target.GetTransform(part);
    return bone ? bone->WorldPosition() : target.centerPosition();
}

}

void Battle::BattleUtility::Cast(StageObject& owner, const Ref<Transform>& from, Projectile& shot, const Ptr<MoveInfo>& move)
{
    shot.gaugeGainOnHit = move->gaugeGainOnHit;
    shot.gaugeGainOnBlock = move->gaugeGainOnBlock;
    shot.opGaugeGainOnHit = move->opGaugeGainOnHit;
    shot.opGaugeGainOnBlock = move->opGaugeGainOnBlock;
    shot.opGaugeGainOnParry = move->opGaugeGainOnParry;
    shot.rageOnHit = move->rageOnHit;
    shot.rageOnKill = move->rageOnKill;
    CreateProjectile(owner, from, Ptr<Projectile>(move, &shot), move);
}

void Battle::BattleUtility::CreateProjectile(StageObject& owner, const Ref<Transform>& from, const Ptr<const Projectile>& definition,
    const Ptr<MoveInfo>& move, const ProjectileMoveScript::Marks& given)
{
    const Projectile& data = *definition;
    const GetTargetType both = data.getTargetType | data.spawnProjectileTargetType;
    ProjectileMoveScript::Marks lockTargets = given;
    if (given.empty() && data.getTargetType & locked && TagManager::IsValid())
        lockTargets = TagManager::I()->GetHitTargets(*owner.m_targetController, nullptr, data.getTargetType);
    const Spawned place = Place(owner, from,
        { .bodyPart = data.bodyPart,
            .customBodyPart = data.customBodyPart,
            .offsetSpace = data.positionOffSetSpace,
            .rotationSpace = data.rotationSpace,
            .parent = data.parent,
            .offset = data.positionOffSet,
            .rotation = data.rotation,
            .basedUpon = data.basedUpon,
            .rotationBase = data.baseUponRotation,
            .positionBase = data.baseUponPosition,
            .stickGround = data.stickGround,
            .orientToGround = data.orientToGround,
            .needsTarget = data.lookAtTarget || data.moveToTarget || data.moveToPosition || data.followTarget || data.followRotation },
        both & locked && !given.empty() ? given : SpawnTargets(owner, data.spawnProjectileTargetType, data.getTargetType));

    if (!templates.Has(data.projectileTemplet) && !stage::effects.Has(data.projectileTemplet))
        spdlog::error(
            "成子弹失败！请检查资源或数据！Owner:{}   预设:{} (there is no such projectile)", owner.LogName(), data.projectileTemplet);
    const Ref<GameObject> shot = templates.Has(data.projectileTemplet) ? templates.Make(data.projectileTemplet, owner.world)
                                                                       : owner.world.Create(data.projectileTemplet);
    shot->transform->position = place.at;
    shot->transform->rotation
        = data.lookAtTarget && place.target ? vectors::Look(place.target->centerPosition() - place.at) : place.rotation;
    if (place.parent)
        shot->transform->Parent(place.parent->object, Placement::KeepWorld);
    if (EffectManager::IsValid()) {
        const Ref<GameObject> seen = EffectManager::I()->Create(data.projectileTemplet,
            { .at = place.at,
                .rotation = shot->transform->rotation,
                .parent = shot->transform,
                .lifeTime = data.duration > 0 ? data.duration : -1,
                .isForAll = owner.netControl(),
                .isShot = true });
        Battle::BattleUtility::TakesPartInHitStop(owner, seen);
    }
    Ref<ProjectileMoveScript> flight = shot->Find<ProjectileMoveScript>();
    if (!flight)
        flight = shot->Add<ProjectileMoveScript>();
    ProjectileMoveScript::Aim aim { place.target };
    if (place.target)
        aim.at = PartOf(*place.target, data.moveToBodyPart);
    flight->Launch(owner, move, data, aim, std::move(lockTargets));
}

void ProjectileMoveScript::Launch(
    StageObject& owner, const Ptr<MoveInfo>& move, const Projectile& definition, const Aim& aim, Marks lockTargets)
{
    data_ = New<Projectile>(definition);
    move_ = move;
    owner_ = owner;
    aim_ = aim;
    lockTargets_ = std::move(lockTargets);
    if (!aim.target) // without a target there is nothing to steer to, so the shot flies straight on
        data_->moveToTarget = data_->moveToPosition = data_->followTarget = data_->followRotation = false;
    MakeHit();
    before_ = transform->WorldPosition();
}

/// Builds a hit from the projectile's data, so that the projectile strikes like the hit of a move.
void ProjectileMoveScript::MakeHit()
{
    hit_ = New<Hit>();
    Hit& hit = *hit_;
    const Projectile& data = *data_;
    hit.hitConfirmType = data.hitConfirmType;
    hit.hitType = data.hitType;
    hit.spaceBetweenHits = data.spaceBetweenHits;
    hit.customSpaceBetweenHits = data.customSpaceBetweenHits;
    hit.hitStrength = data.hitStrength;
    hit.useRandomHitStrength = data.useRandomHitStrength;
    hit.randomStrength = data.randomStrength;
    hit.hitStunType = data.hitStunType;
    hit.resetPreviousHitStun = data.resetPreviousHitStun;
    hit.resetCrumples = data.resetCrumples;
    hit.frameAdvantageOnHit = data.frameAdvantageOnHit;
    hit.hitStunOnHit = data.hitStunOnHit;
    hit.frameAdvantageOnBlock = data.frameAdvantageOnBlock;
    hit.hitStunOnBlock = data.hitStunOnBlock;
    hit.damageValue = data.damageValue;
    hit.damageValue.atkType = 0; // physical
    hit.damageValue.damagePercentage = 1;
    hit.doesntKill = data.doesntKill;
    hit.groundHit = data.groundHit;
    hit.airHit = data.airHit;
    hit.downHit = data.downHit;
    hit.standUpHit = data.standUpHit;
    hit.overrideHitEffects = data.overrideHitEffects;
    hit.overrideHitAnimationSpeed = data.overrideHitAnimationSpeed;
    hit.newHitAnimationSpeedTime = data.newHitAnimationSpeedTime;
    hit.overrideHitAcceleration = data.overrideHitAcceleration;
    hit.armorBreaker = data.armorBreaker;
    hit.hitEffects = data.hitEffects;
    hit.pushForce = data.pushForce;
    hit.getTargetType = data.getTargetType;
    hit.totalHits = data.totalHits;
    hit.totalAllHits = data.totalAllHits;
    hit.continuousHit = data.continuousHit;
    hit.airJuggleDeterioration = data.airJuggleDeterioration;
    hit.resetPreviousXZPush = data.resetPreviousXZPush;
    hit.resetPreviousYPush = data.resetPreviousYPush;
    hit.usePushForceDirection = data.usePushForceDirection;
    hit.pushForceDirPosOffset = data.usePushForceDirPosOffset;
    hit.keepPushForceDirY = data.keepPushForceDirY;
    hit.lockFirstTarget = data.lockFirstTarget;
    hit.lockHitOwner = data.lockHitOwner;
    hit.isChaos = data.isChaos;
    hit.currentMoveInfo = move_.get();
    hit.owner = owner_;
    hit.hitScenodeInfo = move_->hitScenodeInfo;
}

void ProjectileMoveScript::OnDisable()
{
    if (hit_ && hit_->hitScenodeInfo)
        hit_->hitScenodeInfo->Forget(*hit_);
    hit_ = nullptr;
    move_ = nullptr;
    lockTargets_.clear();
}

/// Moves the projectile by one step, strikes what it touches, and removes it when its time is over.
void ProjectileMoveScript::OnStep()
{
    if (!hit_ || !M_Utility::isNotNetGameOrIsServer())
        return;
    if (!owner_)
        return object->Destroy();
    const float step = float(world.clock.StepLength());
    time_ += step;
    if (data_->duration > 0 && time_ > data_->duration)
        return object->Destroy();
    PlaySounds();
    before_ = transform->WorldPosition();
    if (!isUnderWay_ && time_ > data_->delayPhysics) {
        isUnderWay_ = true;
        velocity_ = data_->isKinematic ? glm::vec3(0) : transform->rotation * data_->speed;
    }
    if (isUnderWay_)
        Fly(step);
    isInObstacle_ = IsInObstacle();
    if (isInObstacle_ && !data_->overgoObstacles)
        velocity_ = glm::vec3(0);

    const bool isWaiting = time_ <= data_->delayHit;
    if (!isWaiting)
        Strike(step);
    if (!hit_)
        return;
    if (!isWaiting) {
        Follow(P2PTriggerType::Delay);
        if (isInObstacle_)
            Follow(P2PTriggerType::HitObstaclesDelay);
    }
    if (isInObstacle_ && data_->destroyOnHitObstacles)
        End(data_->hitGroundTemplet);
}

void ProjectileMoveScript::PlaySounds()
{
    for (ProjectileSoundEffect& sound : data_->soundEffects) {
        if (sound.castingTime <= time_ && !std::exchange(sound.casted, true))
            Battle::BattleUtility::PlaySounds(*owner_, sound.soundEffect, nullptr, transform);
    }
}

// The flight

/// Moves the projectile by one step, steered towards its target or freely, with or without gravity.
void ProjectileMoveScript::Fly(float seconds)
{
    if (!isThere_ && (data_->moveToTarget || data_->moveToPosition || data_->followTarget || data_->followRotation)) {
        Steer(seconds);
    } else if (!data_->ignoreGravity) {
        const glm::vec3 gravity = world.Get<bodies::Space>().gravity;
        const bool hasOwn = data_->overrideGravity && glm::length(data_->gravity) > vectors::nothing;
        velocity_ += (hasOwn ? data_->gravity : gravity) * (data_->overrideGravity ? data_->gravityMultiples : 1) * seconds;
    }
    if (isInObstacle_ && !data_->overgoObstacles)
        return;
    transform->WorldPosition(transform->WorldPosition() + velocity_ * seconds);
    if (data_->rotateBySpeed && glm::length(velocity_) > 0.01f)
        transform->rotation = vectors::Look(velocity_);
}

/// Turns the flight towards the target, at most as fast as `angleSpeed` allows, or keeps the projectile at the target that it follows.
void ProjectileMoveScript::Steer(float seconds)
{
    const bool isLive = !data_->moveToPosition && aim_.target;
    if (isLive)
        aim_.at = PartOf(*aim_.target, data_->moveToBodyPart);
    if (isLive && data_->followRotation) {
        const Ref<Transform> bone = aim_.target->GetTransform(data_->moveToBodyPart);
        transform->rotation = glm::quat_cast(glm::mat3((bone ? bone : aim_.target->transform)->Matrix()));
    }
    if (data_->followTarget) {
        if (isLive)
            transform->WorldPosition(aim_.at);
        return;
    }
    const glm::vec3 way = aim_.at - transform->WorldPosition();
    // the target is gone, or its fixed position has been reached: fly straight on
    if (!isLive && (!data_->moveToPosition || glm::length(way) < 0.1f)) {
        isThere_ = data_->moveToPosition;
        return;
    }
    const float speed = glm::length(data_->keepSpeed ? data_->speed : velocity_);
    const glm::quat turned = vectors::Towards(vectors::Look(velocity_), vectors::Look(way), data_->angleSpeed * seconds);
    const glm::vec3 free(!data_->isFreezeRotationX, !data_->isFreezeRotationY, !data_->isFreezeRotationZ);
    velocity_ = Battle::Cameras::Rotation(Battle::Cameras::Angles(turned) * free) * vectors::forward * speed;
}

/// Returns the volumes with which the projectile strikes: those of its template, and the one that its definition describes.
std::vector<bodies::Solid> ProjectileMoveScript::Volumes() const
{
    std::vector<bodies::Solid> volumes;
    for (const Ref<bodies::Collider>& collider : object->FindAll<bodies::Collider>()) {
        if (collider->IsVolume()) {
            collider->Moved();
            volumes.push_back(collider->Place());
        }
    }
    const HurtBox& own = data_->hurtBox;
    if (own.shape == Enums::HitBoxShape::sphere || own.shape == Enums::HitBoxShape::box) {
        const bodies::Shape shape = own.shape == Enums::HitBoxShape::box ? bodies::Shape::Box(own.size) : bodies::Shape::Sphere(own.radius);
        const auto marked = own.customPart.empty()
            ? nullptr
            : TransformExtensions::SearchComponent<M::Common::FindScenodeMark>(*object, own.customPart, Look::Everywhere);
        const Ref<Transform> part = marked ? marked->transform : transform;
        const glm::vec3 centre(part->Matrix() * glm::vec4(own.rotation * own.offSet, 1));
        volumes.emplace_back(shape, centre, glm::mat3_cast(TransformExtensions::Rotation(*part->object) * own.rotation));
    }
    return volumes;
}

/// Also tests the way since the last step, as a fast projectile could pass through a thin wall.
bool ProjectileMoveScript::IsInObstacle() const
{
    bodies::Asked solids;
    solids.layers.bits = data_->obstaclesLayers;
    const glm::vec3 now = transform->WorldPosition();
    bodies::Space& space = world.Get<bodies::Space>();
    if (now != before_ && space.Cast(bodies::Shape::Point(), before_, now - before_, solids))
        return true;
    return std::ranges::any_of(Volumes(), [&](const bodies::Solid& volume) { return !space.Overlap(volume, solids).empty(); });
}

// Hits

/// Strikes the targets that the projectile has touched since the last step.
void ProjectileMoveScript::Strike(float seconds)
{
    if (data_->hitDuration > 0 && strikingTime_ > data_->hitDuration)
        return;
    const bool isFirstStep = strikingTime_ == 0;
    strikingTime_ += seconds;
    const Battle::Attack attack { *owner_, move_, hit_, transform, Battle::Attack::By::Shot, Battle::Enum::Space::Self, data_.get() };
    if (hit_->getTargetType == GetTargetType() || attack.CheckOver())
        return;
    Battle::Touches touches(world);
    const glm::vec3 now = transform->WorldPosition();
    for (bodies::Solid& volume : Volumes()) {
        touches.Add(volume, now, now - before_);
        volume.centre -= now - before_;
        if (isFirstStep) // a close target may enclose the start, and the test along the way doesn't find bodies that it begins in
            touches.Add(volume, before_);
    }
    const bool isForLocked = hit_->hitLockTarget.empty() && bool(hit_->getTargetType & locked);
    for (const Ref<BaseClass::TagMark>& mark : isForLocked ? lockTargets_ : attack.Targets(touches)) {
        if (mark && mark->owner && attack.IsOpen(*mark->owner))
            Test(attack, touches, mark);
        if (!hit_ || attack.CheckOver() || (!hit_->hitLockTarget.empty() && !hit_->lockHitTargets))
            break;
    }
    if (hit_ && hit_->hitScenodeInfo->IsOver(*hit_) && data_->destroyOnHitOver)
        object->Destroy();
}

/// Strikes one target if the projectile touches it, and launches the projectiles that follow a hit.
void ProjectileMoveScript::Test(const Battle::Attack& attack, const Battle::Touches& touches, const Ref<BaseClass::TagMark>& mark)
{
    using Battle::Landing;
    const Ref<StageObject> target = mark->owner;
    const Ptr<Hit> hit = hit_;
    std::vector<glm::vec3> points = hit->getTargetType & GetTargetType::Trigger
        ? touches.TestCollision(*target, hit->hitConfirmType)
        : Battle::HitPoints(transform->WorldPosition(), target->centerPosition());
    if (!points.empty()) {
        if (!data_->impactTemplet.empty() && EffectManager::IsValid()) {
            EffectManager::I()->Create(data_->impactTemplet,
                { .at = transform->WorldPosition(), .rotation = transform->rotation, .isForAll = owner_->netControl() });
        }
        if (!data_->hitEffectsOnHit)
            points.clear();
        const Landing landing = attack.Strike(*target, std::move(points));
        if (!hit_ || !owner_)
            return;
        struck_ |= landing == Landing::Struck;
        blocked_ |= landing == Landing::Blocked;
        parried_ |= landing == Landing::Parried;
        tested_ |= landing == Landing::Tested;
        attack.Lock(mark);
        if (landing == Landing::Threw)
            return;
        const std::string& link = landing == Landing::Struck ? data_->moveLinkOnStrike
            : landing == Landing::Blocked                    ? data_->moveLinkOnBlock
            : landing == Landing::Parried                    ? data_->moveLinkOnParry
                                                             : std::string();
        if (!link.empty())
            owner_->CastMove(owner_->GetMove(link), /*overrideCurrentMove=*/true, data_->forceGrounded);
        if (target)
            target->CheckBlocking(false);
    }
    if (target)
        hit->hitScenodeInfo->Count(*hit, *target);
    for (const P2PTriggerType event : { P2PTriggerType::FirstHitTargetDealy, P2PTriggerType::HitTargetDelay, P2PTriggerType::HitTargetTimes,
             P2PTriggerType::HitAnyDelay })
        Follow(event, mark);
}

/// Shows an effect at the projectile's place and removes the projectile.
void ProjectileMoveScript::End(const std::string& effect)
{
    if (!effect.empty() && EffectManager::IsValid())
        EffectManager::I()->Create(
            effect, { .at = transform->WorldPosition(), .rotation = transform->rotation, .isForAll = owner_->netControl() });
    object->Destroy();
}

// Shots that follow from this one

void ProjectileMoveScript::Follow(P2PTriggerType event, const Ref<BaseClass::TagMark>& target)
{
    if (!data_)
        return;
    for (Projectile& entry : data_->P2PData) {
        const P2PTriggerType kind = entry.p2pTriggerType;
        const bool isMet = !entry.useConditions || (struck_ && entry.onStrike) || (blocked_ && entry.onBlock) || (parried_ && entry.onParry)
            || (tested_ && entry.onTestTrigger);
        if (entry.casted2P || !(kind & event) || !isMet)
            continue;
        const Marks targets = target && entry.p2pSpawnInHitPosition ? Marks { target } : lockTargets_;
        if (kind & P2PTriggerType::Delay) {
            entry.casted2P = true;
            for (const float delay : entry.castingTimes)
                SpawnFollower(entry, delay, lockTargets_);
        } else if (kind == P2PTriggerType::HitTargetTimes) {
            const int32_t hits = hit_->hitScenodeInfo->Total(*hit_);
            for (int32_t& times : entry.p2pTimesTrigger) {
                if (times > 0 && hits >= times) {
                    SpawnFollower(entry, 0, targets);
                    times = -1;
                }
            }
            entry.casted2P = std::ranges::all_of(entry.p2pTimesTrigger, [](int32_t times) { return times <= 0; });
        } else {
            entry.casted2P = --entry.p2pCastingTimes <= 0;
            for (const float delay : entry.p2pDelayTriggerTime)
                SpawnFollower(entry, delay, targets);
        }
    }
}

/// Casts a following shot after a delay. As this shot may have been destroyed by then, a temporary object stores its position.
void ProjectileMoveScript::SpawnFollower(const Projectile& entry, float delay, Marks targets)
{
    const Ref<GameObject> place = world.Create("P2P");
    place->transform->position = transform->WorldPosition();
    place->transform->rotation = transform->rotation;
    const auto definition = New<Projectile>(entry);
    definition->casted2P = false;
    definition->isChaos = data_->isChaos;
    M::Common::DelayActionManager::I()->DelayAction(
        Action<>([place, owner = owner_, definition, move = move_, targets = std::move(targets)] {
            if (owner && place)
                Battle::BattleUtility::CreateProjectile(*owner, place->transform, definition, move, targets);
            if (place)
                place->Destroy();
        }),
        delay);
}

}
