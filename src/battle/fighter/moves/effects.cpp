/*
 * Lists by name the fields of the effect, sound and camera records, and chooses which sounds of a
 * set to play. The choice draws from a generator of its own, which all sound sets share, so each
 * draw shifts the results of later ones. GetSounds returns pointers into the set's own list, so
 * they hold only while that list exists and isn't changed.
 */
#include "battle/fighter/moves/effects.h"

#include "core/theworld.h"
#include "platform/describe.h"
#include "platform/random.h"
#include "presentation/camera/settings.h"

// These lists are kept by hand beside the structs in the header. State of a running play, such as
// `over` and `time` of CameraMovement, isn't in them.
DESCRIBE(M::BaseSoundEffect::Sounds, sound, dynamicSound, key, busName, volume, is3D, followTr, radio, pitch, delay)
DESCRIBE(M::BaseSoundEffect, sounds, useRandomSound, maxRandomSoundCount, nullRadio)
DESCRIBE(M::SoundEffect, soundEffect)
DESCRIBE(M::ProjectileSoundEffect, soundEffect)
DESCRIBE(M::ParticleInfo, templet, duration, bodyPart, customBodyPart, positionOffSet, rotation, parent, positionOffSetSpace, rotationSpace,
    spawnEffectTargetType, basedUpon, baseUponRotation, baseUponPosition, stickGround, orientToGround, isCameraFX, cameraFxPostion,
    cameraFxRotation, cameraFxScale, Layer)
DESCRIBE(M::MoveParticleEffect, particleEffect)
DESCRIBE(M::ShakeEffect, shakeType, shakeDistance, shakeDensity, shakeTime, offset)
DESCRIBE(M::SlowMoEffect, duration, percentage, animationSpeed, fixedOwnerEffect, checkBeforeFixedEffect, fixedEffectSpeed)
DESCRIBE(M::MoveAlterSceneBackGround, fadeInToColor, fadeInTransition, fadeInDuration, fadeOutTransition, fadeInUseFromColor,
    fadeInFromColor, fadeOutUseFromColor, fadeOutFromColor, fadeInUnScaleTime, fadeOutUnScaleTime)
DESCRIBE(M::InGameEvent, eventType, floatParameter, intParameter, stringParameter, boolParameter)
DESCRIBE(M::CameraMovement, duration, cinematicType, useInitialSetting, useSmoothFadeOut, overrideUserSetting, initialSetting,
    targetSetting, fadeOutTransitionInfo, animationClip, templet, bodyPart, camAnimationSpeed, myAnimationSpeed, opAnimationSpeed,
    startTime, offset, anchorFollowSpeed, anchorFollowSmoothTime, useAnchorFollowEasetween, anchorFollowEasetweenType, radius, moveSpeed,
    moveSmoothTime, useMoveEasetween, moveEasetweenType, cameraEulerAngles, turnSmoothSpeed, turnSmoothTime, useTurnEasetween,
    turnEasetweenType, fieldOfView, fieldOfViewSmoothSpeed, fieldOfViewSmoothTime, useFieldOfViewEasetween, fieldOfViewEasetweenType,
    useEasetweenPosition, useEasetweenEulerAngles, useTargetFieldOfView, includeEffectsInSize, zoomAmountMultiplier, lookAtTarget,
    lockPosition)
DESCRIBE(M::HitTypeOptions, hitParticle, killTime, soundEffect, spawnPoint, parent, bodyPart, customBodyPart, useHitDirection,
    useOwnerDirection, eulerAnglesOffset, offset, freezingTime, animationSpeed, autoHitStop, hitStop, shakeCharacterOnHit, shakeCameraOnHit,
    shakeType, shakeDistance, shakeDensity, shakeTime, checkFixedMirror)
DESCRIBE(M::ArmorOptions, hitAbsorption, damageAbsorption, nonAffectedBodyParts, overrideHitEffects, hitEffects)
DESCRIBE(M::PullIn, speed, forceStand, characterBodyPart, enemyBodyPart, characterCustomPart, enemyCustomPart, targetDistance)
DESCRIBE(M::CharacterSpecificMoves, characterName, move)
DESCRIBE(M::OpponentOverride, position, blendSpeed, stun, stunTime, overrideHitAnimations, resetAppliedForces, standUpOptions, move,
    characterSpecific, characterSpecificMoves)

namespace M {

namespace {

/// A separate generator for sounds, as a fight must be the same with and without them.
Random& SoundChance()
{
    static Random chance;
    // Being static, this registers the callback once, on the first call. The fixed seed makes the
    // sequence of draws repeat after each reseeding.
    static const bool registered = OnFreshStart([] { chance.Seed(1); });
    (void)registered;
    return chance;
}

}

std::vector<const BaseSoundEffect::Sounds*> BaseSoundEffect::GetSounds() const
{
    const auto roll = [] { return static_cast<int32_t>(SoundChance().Below(100)); };
    std::vector<const Sounds*> chosen;
    if (!useRandomSound) {
        // One sound is drawn with equal chances, and its `radio` plays no part. The check for an
        // empty list keeps the index valid.
        if (!sounds.empty())
            chosen.push_back(&sounds[SoundChance().Below(sounds.size())]);
        return chosen;
    }
    // A single roll can silence the whole set before any sound gets its own roll.
    if (nullRadio != 0 && roll() <= nullRadio)
        return chosen;
    for (const Sounds& sound : sounds) {
        // Sounds are tried in list order, so earlier ones have the advantage: with a limit of 1
        // and two sounds at 100, the first is chosen and the second is never tried.
        if (static_cast<int32_t>(chosen.size()) >= maxRandomSoundCount)
            break;
        // Rolls run from 0 to 99, so a `radio` of 30 passes for 0 to 29, and 100 passes for all. A
        // sound at 0 is skipped without using up a draw.
        if (sound.radio != 0 && roll() < sound.radio)
            chosen.push_back(&sound);
    }
    return chosen;
}

}
