#pragma once

#include "battle/fighter/moves/effects.h"

namespace M {

/// One animation that a fighter plays by itself, such as its walk. Up to five others may take its place.
struct BasicMoveInfo {
    /// Whether it can be played at all.
    bool Exists() const { return !clip1.empty(); }
    /// The name that the clip of that number, from 1 to 6, plays under.
    std::string NameOf(int32_t clip) const { return clip > 1 ? name + "_" + std::to_string(clip) : name; }
    const std::string& ClipOf(int32_t clip) const;

    std::string clip1, clip2, clip3, clip4, clip5, clip6;
    Enums::WrapMode wrapMode = Enums::WrapMode::Default;
    float animationSpeed = 1;
    bool autoSpeed = true; // whoever plays it may fit its speed to the time there is
    float restingClipInterval = 6;
    bool overrideBlendingIn = false, overrideBlendingOut = false;
    float blendingIn = 0, blendingOut = 0;
    bool invincible = false;
    bool disableHeadLook = false;
    bool applyRootMotion = false;
    std::vector<InvincibleBodyParts> invincibleBodyParts;
    std::vector<SoundEffect> soundEffects;
    std::vector<MoveParticleEffect> particleEffects;

    // Given by its place among the others
    std::string name;
    Enums::BasicMoveReference reference {};

    // This play
    int32_t currentFrame = 0;
    std::vector<PlaySoundResult> playSoundEffectsResult;
};

/// All of them, and what the fighter may do.
struct BasicMoves {
    /// All of them in the order in which their clips are registered. The first call gives each its name and reference.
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
