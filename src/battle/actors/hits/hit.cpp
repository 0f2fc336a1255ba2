#include "battle/actors/hits/hit.h"

#include "core/log.h"
#include "data/skills/records.h"
#include "platform/describe.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

DESCRIBE(M::HurtBox, bodyPart, customPart, shape, size, radius, offSet, rotation, isBlock)
DESCRIBE(M::DamageValue, damageId, atkType, buffIds, damageType, damageOnHit, damageOnBlock, hitRecoverOnHit, hitRecoverOnBlock,
    damagePercentage, damageScaling)
DESCRIBE(M::HitTriggerInfo, triggerTemplet, spawnTriggerTargetType, duration, bodyPart, customBodyPart, castingOffSet, castingOffSetSpace,
    rotationSpace, rotation, basedUpon, baseUponRotation, baseUponPosition, parent, forceSpace, delayHit, stickGround, orientToGround)
DESCRIBE(M::Hit, useConditions, onStrike, onBlock, onParry, onTestTrigger, hitConfirmType, throwMove, techMove, techable, getTargetType,
    hurtBoxes, hitTriggers, groundHit, crouchingHit, airHit, stunHit, downHit, standUpHit, opponentConditions, unblockable, armorBreaker,
    totalAllHits, totalHits, continuousHit, spaceBetweenHits, customSpaceBetweenHits, lockFirstTarget, lockHitTargets, lockHitOwner,
    damageValue, doesntKill, hitType, hitStrength, useRandomHitStrength, randomStrength, hitStunType, hitStunOnHit, hitStunOnBlock,
    frameAdvantageOnHit, frameAdvantageOnBlock, resetPreviousHitStun, resetCrumples, airJuggleDeterioration, overrideJuggleWeight,
    overrideAirRecoveryType, instantAirRecovery, newJuggleWeight, newAirRecoveryType, pushForce, resetPreviousXZPush, resetPreviousYPush,
    usePushForceDirection, keepPushForceDirY, pushForceDirPosOffset, appliedForce, appliedForceOnce, resetPreviousHorizontal,
    resetPreviousVertical, groundBounce, overrideForcesOnGroundBounce, resetGroundBounceHorizontalPush, resetGroundBounceVerticalPush,
    groundBouncePushForce, pullEnemyIn, pullSelfIn, overrideHitEffects, overrideEffectSpawnPoint, hitEffects, effectSpawnPoint,
    overrideHitAnimationBlend, overrideHitAcceleration, overrideHitAnimationSpeed, overrideHitAnimation, newHitBlendingIn,
    newHitAnimationSpeedTime, newHitAnimation)
DESCRIBE(M::Projectile, useConditions, onStrike, onBlock, onParry, onTestTrigger, castingFrames, castingTimes, p2pTriggerType, P2PData,
    p2pCastingTimes, p2pDelayTriggerTime, p2pTimesTrigger, p2pSpawnInHitPosition, projectileTemplet, impactTemplet, hitGroundTemplet,
    spawnProjectileTargetType, bodyPart, customBodyPart, positionOffSet, positionOffSetSpace, rotationSpace, parent, rotation, basedUpon,
    baseUponRotation, baseUponPosition, lookAtTarget, stickGround, orientToGround, speed, duration, delayPhysics, angleSpeed, isKinematic,
    isFreezeRotationX, isFreezeRotationY, isFreezeRotationZ, ignoreGravity, overrideGravity, gravityMultiples, gravity, keepSpeed,
    rotateBySpeed, moveToTarget, moveToPosition, followTarget, followRotation, moveToBodyPart, obstaclesLayers, destroyOnHitObstacles,
    overgoObstacles, destroyOnHitOver, getTargetType, hurtBox, blockableArea, delayHit, hitDuration, hitConfirmType, continuousHit,
    lockFirstTarget, lockHitOwner, totalAllHits, totalHits, spaceBetweenHits, customSpaceBetweenHits, groundHit, airHit, downHit,
    standUpHit, armorBreaker, doesntKill, damageValue, hitStrength, useRandomHitStrength, randomStrength, hitType, hitStunType,
    resetPreviousHitStun, resetCrumples, airJuggleDeterioration, frameAdvantageOnHit, frameAdvantageOnBlock, hitStunOnHit, hitStunOnBlock,
    pushForce, usePushForceDirPosOffset, usePushForceDirection, keepPushForceDirY, resetPreviousXZPush, resetPreviousYPush,
    moveLinkOnStrike, moveLinkOnBlock, moveLinkOnParry, forceGrounded, overrideHitEffects, overrideHitAcceleration,
    overrideHitAnimationSpeed, hitEffectsOnHit, newHitAnimationSpeedTime, hitEffects, soundEffects)

namespace M {

void DamageValue::UpdateData()
{
    if (!user_Skill_Damage)
        return;
    damageType = user_Skill_Damage->damageType();
    damageOnHit = damageOnBlock = user_Skill_Damage->Data();
    hitRecoverOnHit = hitRecoverOnBlock = user_Skill_Damage->HitRecover();
    damagePercentage = user_Skill_Damage->Percent();
    atkType = user_Skill_Damage->atkType;
}

std::vector<int32_t> DamageValue::BuffIds() const
{
    if (user_Skill_Damage)
        return user_Skill_Damage->BuffIds();
    std::vector<int32_t> ids;
    for (const std::string& id : values::Split(buffIds)) {
        if (const int32_t number = values::ParseInt(id))
            ids.push_back(number);
        else
            spdlog::error("the buffs '{}' of a hit have no numbers", buffIds);
    }
    return ids;
}

}
