#include "battle/fighter/moves/moveinfo.h"

#include "battle/actors/hits/hit.h"
#include "battle/actors/hits/hitrecords.h"

#include "platform/describe.h"

DESCRIBE(M::MoveClassification, attackType, hitType, startupSpeed, recoverySpeed, hitConfirmType, preferableDistance, gaugeUsage,
    anyAttackType, anyHitType, anyHitConfirmType)
DESCRIBE(M::MoveInfo, moveName, moveType, dataId, moveIconName, description, animationClip, wrapMode, totalFrames, startUpFrames,
    activeFrames, recoveryFrames, cancelableFrame, fps, animationSpeed, fixedSpeed, animSpeedKeyFrame, overrideBlendingIn,
    overrideBlendingOut, blendingIn, blendingOut, applyRootMotion, forceGrounded, rootMotionNode, buttonExecution, buttonSequence,
    onButtonDownExecution, onButtonExecution, onButtonUpExecution, chargeMove, chargeTiming, buttonValidTiming, allowInputLeniency,
    leniencyBuffer, allowNegativeEdge, simulatedInputs, previousMoves, frameLinks, possibleStates, possibleMoveStates, selfConditions,
    opponentConditions, canLoopMove, times, timesCD, ignoreSqlCd, cdOnUsage, ignoreSqlMp, gaugeUsage, gaugeReduce, gaugeGainOnMiss,
    gaugeGainOnHit, gaugeGainOnBlock, gaugeGainOnKill, opGaugeGainOnBlock, opGaugeGainOnParry, opGaugeGainOnHit, rageOnHit, rageOnKill,
    attackDistance, moveMode, judgmentMove, autoSeek, lastAttak, effectiveScore, moveClassification, autoRotateToTargetFrames,
    controlMovementFrames, controlRotationFrames, canMovementBeforeInMove, canRotationBeforeInMove, useGravityByCurve, ignoreGravity,
    ignoreFriction, cancelMoveWheLanding, autoSetAttackLockTarget, useLastAttackLockTarget, autoSetAttackLockTargetFrame, hits, projectiles,
    appliedForces, buffOptions, stanceChanges, opponentOverride, blockableArea, invincibleBodyParts, allowPushBack, armorOptions,
    particleEffects, soundEffects, shakeEffects, slowMoEffects, cameraMovements, alterSceneBackGround, bodyPartVisibilityChanges,
    inGameEvent)

namespace M {

using Enums::HitConfirmType;

MoveInfo::MoveInfo() = default;
MoveInfo::MoveInfo(const MoveInfo&) = default;
MoveInfo::MoveInfo(MoveInfo&&) noexcept = default;
MoveInfo& MoveInfo::operator=(const MoveInfo&) = default;
MoveInfo& MoveInfo::operator=(MoveInfo&&) noexcept = default;
MoveInfo::~MoveInfo() = default;

Ptr<MoveInfo> MoveInfo::Allocate() const
{
    const auto play = New<MoveInfo>(*this);
    play->hitScenodeInfo = New<Battle::HitStageObjectInfo>();
    return play;
}

std::string MoveInfo::CurrentDataID1() const { return dataId.substr(0, dataId.find('_')); }

std::string MoveInfo::CurrentDataID2() const
{
    const size_t line = dataId.find('_');
    return line == dataId.npos ? dataId : dataId.substr(line + 1);
}

bool MoveInfo::IsInCancelableFrame(const MoveInfo* move)
{
    return !move || move->IsPastCancelableFrame() || move->currentFrame >= move->totalFrames;
}

bool MoveInfo::IsCanControlMovement(const MoveInfo* move)
{
    return !move || (!move->isInMove && move->canMovementBeforeInMove) || move->isCanControlMovement;
}

bool MoveInfo::IsCanControlRotation(const MoveInfo* move)
{
    return !move || (!move->isInMove && move->canRotationBeforeInMove) || move->isCanControlRotation;
}

bool MoveInfo::IsThrow(bool techable) const
{
    return std::ranges::any_of(
        hits, [&](const Hit& hit) { return hit.hitConfirmType == HitConfirmType::Throw && hit.techable == techable; });
}

std::string MoveInfo::GetTechMove() const
{
    const auto found
        = std::ranges::find_if(hits, [](const Hit& hit) { return hit.hitConfirmType == HitConfirmType::Throw && hit.techable; });
    return found == hits.end() ? "" : found->techMove;
}

}
