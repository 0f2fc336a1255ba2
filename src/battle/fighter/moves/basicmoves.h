#pragma once

#include "battle/fighter/moves/effects.h"

namespace M {

/// A basic animation of a fighter, such as walking. It can have up to six clips.
struct BasicMoveInfo {
    /// Whether the fighter has a clip for it.
    bool Exists() const { return !clip1.empty(); }
    /// The name under which the clip with this number, from 1 to 6, is registered.
    std::string NameOf(int32_t clip) const { return clip > 1 ? name + "_" + std::to_string(clip) : name; }
    const std::string& ClipOf(int32_t clip) const;

    std::string clip1, clip2, clip3, clip4, clip5, clip6;
    Enums::WrapMode wrapMode = Enums::WrapMode::Default;
    float animationSpeed = 1;
    bool autoSpeed = true; // true: the speed may be adapted to the available time
    float restingClipInterval = 6;
    bool overrideBlendingIn = false, overrideBlendingOut = false;
    float blendingIn = 0, blendingOut = 0;
    bool invincible = false;
    bool disableHeadLook = false;
    bool applyRootMotion = false;
    std::vector<InvincibleBodyParts> invincibleBodyParts;
    std::vector<SoundEffect> soundEffects;
    std::vector<MoveParticleEffect> particleEffects;

    // Set by BasicMoves::All
    std::string name;
    Enums::BasicMoveReference reference {};

    // State of the current play
    int32_t currentFrame = 0;
    std::vector<PlaySoundResult> playSoundEffectsResult;
};

/// All basic animations of a fighter, and which actions it can perform.
struct BasicMoves {
    /// Returns all basic animations in the order in which their clips are registered, after setting their names and references.
    std::vector<BasicMoveInfo*> All();

    bool moveEnabled = true, rotateEnable = true, jumpEnabled = true, crouchEnabled = true, blockEnabled = true, parryEnabled = true;
    bool canUseInGameEvent = true, canUseSlowMotionEffect = true, canUseAlterSceneBackGround = true, canUseCinematicOptions = true;

    BasicMoveInfo idle, walkForward, walkRight, walkLeft, moveForward, moveBack, dashForward;
    BasicMoveInfo takeOff, jumpStraight, jumpBack, jumpForward, fallStraight, fallBack, fallForward, landing, crouching;
    BasicMoveInfo blockingCrouchingPose, blockingCrouchingHit, blockingHighPose, blockingHighHit, blockingLowHit, blockingAirPose,
        blockingAirHit;
    BasicMoveInfo parryCrouching, parryHigh, parryLow, parryAir;
    BasicMoveInfo getHitHigh, getHitLow, getHitCrouching, getHitAir, getHitKnockBack, getHitHighKnockdown, getHitMidKnockdown, getHitSweep,
        getHitCrumple;
    BasicMoveInfo groundBounce, standingWallBounce, standingWallBounceKnockdown, airWallBounce;
    BasicMoveInfo fallingFromAirHit, fallingFromGroundBounce, fallDown, fallDownFromAirHit, fallDownFromKnockBack,
        fallDownFromStandingHighHit, fallDownFromStandingMidHit, fallDownFromCrumple, fallDownFromSweep, fallDownFromStandingWallBounce,
        fallDownFromAirWallBounce, fallDownFromGroundBounce, airRecovery;
    BasicMoveInfo standUp, standUpFromAirHit, standUpFromKnockBack, standUpFromStandingHighHit, standUpFromStandingMidHit, standUpFromSweep,
        standUpFromCrumple, standUpFromStandingWallBounce, standUpFromAirWallBounce, standUpFromGroundBounce;
    BasicMoveInfo diedFromStanding, diedFromAirHit;
};

}
