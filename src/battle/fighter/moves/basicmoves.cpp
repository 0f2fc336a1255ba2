/*
 * Describes the basic animations field by field, and uses that description to collect them. All()
 * walks the described fields, keeps those that hold an animation, and derives each one's name and
 * reference from the name of its field. A new animation must therefore be listed in the
 * description to be found.
 */
#include "battle/fighter/moves/basicmoves.h"

#include "platform/describe.h"

DESCRIBE(M::BasicMoveInfo, clip1, clip2, clip3, clip4, clip5, clip6, wrapMode, animationSpeed, autoSpeed, restingClipInterval,
    overrideBlendingIn, overrideBlendingOut, blendingIn, blendingOut, invincible, disableHeadLook, applyRootMotion, invincibleBodyParts,
    soundEffects, particleEffects)
// The animations are listed in the order in which their clips are registered.
DESCRIBE(M::BasicMoves, moveEnabled, rotateEnable, jumpEnabled, crouchEnabled, blockEnabled, parryEnabled, canUseInGameEvent,
    canUseSlowMotionEffect, canUseAlterSceneBackGround, canUseCinematicOptions, idle, walkForward, walkRight, walkLeft, moveForward,
    moveBack, dashForward, takeOff, jumpStraight, jumpBack, jumpForward, fallStraight, fallBack, fallForward, landing, crouching,
    blockingCrouchingPose, blockingCrouchingHit, blockingHighPose, blockingHighHit, blockingLowHit, blockingAirPose, blockingAirHit,
    parryCrouching, parryHigh, parryLow, parryAir, getHitHigh, getHitLow, getHitCrouching, getHitAir, getHitKnockBack, getHitHighKnockdown,
    getHitMidKnockdown, getHitSweep, getHitCrumple, groundBounce, standingWallBounce, standingWallBounceKnockdown, airWallBounce,
    fallingFromAirHit, fallingFromGroundBounce, fallDown, fallDownFromAirHit, fallDownFromKnockBack, fallDownFromStandingHighHit,
    fallDownFromStandingMidHit, fallDownFromCrumple, fallDownFromSweep, fallDownFromStandingWallBounce, fallDownFromAirWallBounce,
    fallDownFromGroundBounce, airRecovery, standUp, standUpFromAirHit, standUpFromKnockBack, standUpFromStandingHighHit,
    standUpFromStandingMidHit, standUpFromSweep, standUpFromCrumple, standUpFromStandingWallBounce, standUpFromAirWallBounce,
    standUpFromGroundBounce, diedFromStanding, diedFromAirHit)

namespace M {

const std::string& BasicMoveInfo::ClipOf(int32_t clip) const
{
    const std::string* const clips[] { &clip1, &clip2, &clip3, &clip4, &clip5, &clip6 };
    // Numbers out of range are clamped: 0 gives `clip1`, 9 gives `clip6`.
    return *clips[std::clamp(clip, 1, 6) - 1];
}

std::vector<BasicMoveInfo*> BasicMoves::All()
{
    // The pointers lead into this object, so they are valid only while it exists. A copy needs its
    // own call.
    std::vector<BasicMoveInfo*> all;
    for (const Field& field : Class::Of<BasicMoves>().fields) {
        // Skips the switches, such as `moveEnabled`, which are described in the same list.
        if (field.type != &ValueTypeOf<BasicMoveInfo>())
            continue;
        field.Edit(this, [&](void* place) {
            BasicMoveInfo& move = *all.emplace_back(static_cast<BasicMoveInfo*>(place));
            // The field `idle` gets the name "idle", from which NameOf makes "idle_2" for its
            // second clip.
            move.name = field.name;
            // Reads the field's name as an enum value, so fields and values of BasicMoveReference
            // must be spelled alike. Renaming one requires renaming the other.
            FromJson(move.reference, json::value(field.name));
        });
    }
    return all;
}

}
