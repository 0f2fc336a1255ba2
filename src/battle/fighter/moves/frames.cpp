#include "battle/fighter/moves/conditions.h"
#include "battle/fighter/moves/frames.h"

#include "core/log.h"
#include "platform/describe.h"

// The frame numbers are the first fields, so that content texts can write `hits 9 12` and `soundEffects 7`.
DESCRIBE(M::ActiveFrames, activeFramesBegin, activeFramesEnd, activeType, oneLifeOneTimes)
DESCRIBE(M::CastingFrames, castingFrame, endFrame, ignoreFrame, activeType, oneLifeOneTimes)
DESCRIBE(M::CastingTimes, castingTime)
DESCRIBE(M::ControllerMovementFrames, movementScale)
DESCRIBE(M::ControllerRotateFrames, rotateScale)
DESCRIBE(M::FrameLink, linkableMoves, linkType, allowBuffer, onStrike, onBlock, onParry, onTestTrigger, counterMoveType,
    counterMoveFilterName, disableHitImpact, anyHitStrength, hitStrength, anyStrokeHitBox, hitBoxType, anyHitType, hitType, ignoreOldShots,
    ignoreInputs, ignorePlayerConditions, nextMoveStartupFrame)
DESCRIBE(M::AutoRotateToTargetFrames, oneTimes, speed)
DESCRIBE(M::AutoSetAttackLockTargetFrame, oneTimes, everyFrameNew, autoSetUntilSuccess)
DESCRIBE(M::AllowPushBack, allowPushBack, allowOtherPushBack, pushWeights)
DESCRIBE(M::InvincibleBodyParts, bodyParts, completelyInvincible, ignoreBodyColliders)
DESCRIBE(M::AppliedForce, force, resetPreviousVertical, resetPreviousHorizontal)
DESCRIBE(M::AnimSpeedKeyFrame, speed)
DESCRIBE(M::BodyPartVisibilityChange, bodyPart, visible)
DESCRIBE(M::StanceChange, newStance)
DESCRIBE(M::BuffOption, buffs, removeInEnd, removeOnExit)
DESCRIBE(M::BlockArea, activeFramesBegin, activeFramesEnds, bodyPart, customPart, shape, size, radius, offSet, rotation, delayTime)
DESCRIBE(M::LoopFrame, startFrame, allowBuffer)
DESCRIBE(M::PossibleMoveStates, possibleState, jumpArcBegins, jumpArcEnds, proximityRangeBegins, proximityRangeEnds, movingForward,
    movingBack, standBy, blocking, stunned, jumpArc, opponentDistance)
DESCRIBE(M::PlayerConditionsRequiredMoveInfo, moveInfo, conditionAfterUse, afterUseActiveTimeBegin, afterUseActiveTimeEnd,
    conditionActiveWinInCD, conditionAfterCD)
DESCRIBE(M::PlayerConditions, basicMoveLimitation, possibleMoveStates, requiredMoveInfo, requiredTarget)

namespace M {

std::vector<int32_t> BuffOption::buffIds() const
{
    std::vector<int32_t> ids;
    for (const json::value& id : ReadList(json::value(buffs))) {
        try {
            FromJson(ids.emplace_back(), id);
        } catch (const std::exception& error) {
            ids.pop_back();
            spdlog::error("buffs '{}' of a move: {}", buffs, error.what());
        }
    }
    return ids;
}

}
