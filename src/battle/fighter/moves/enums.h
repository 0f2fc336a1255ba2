#pragma once

#include "platform/words.h"

#include <cstdint>

enum class DamageType : int32_t; // see data/skills/records.h

/// Settings of moves, hits and fighters. Content texts contain the names of the values; stored data and network messages contain their
/// numbers, so these must not change.
namespace M::Enums {

using ::DamageType;

// Fighters

enum class PossibleStates : int32_t { Stand, Crouch, StraightJump, ForwardJump, BackJump, Down, StandUp };
enum class SubStates : int32_t { Resting, MovingForward, MovingBack, Blocking, Stunned };
ENUM(CombatStances, Stance1, Stance2, Stance3, Stance4, Stance5, Stance6, Stance7, Stance8, Stance9, Stance10, None = 99999)
enum class Career : int32_t { Warriop, Archer, Mage };
enum class Gender : int32_t { Unknown, Male, Female };
/// The four factions that heroes belong to, in the order of their pictures.
enum class CharacterCamp : int32_t { Shu, Wei, Wu, Qun };
enum class AIBehavior : int32_t { Any, VeryDefensive, Defensive, Balanced, Aggressive, VeryAggressive };
enum class AnimationFlow : int32_t { OstrelEngine, KilnEngine };

ENUM(BodyPart, none, head, upperTorso, lowerTorso, leftUpperArm, rightUpperArm, leftForearm, rightForearm, leftHand, rightHand, leftThigh,
    rightThigh, leftCalf, rightCalf, leftFoot, rightFoot, root, weapon1 = 100, weapon2, weapon3, weapon4, custom5, custom6, custom7,
    custom8, custom9)

// Input

enum class InputType : int32_t { HorizontalAxisFB, HorizontalAxisLR, VerticalAxis, Button, RotateAxis };
/// The misspelt `Foward` is part of the stored data.
ENUM(ButtonPress, Foward, Back, Up, Down, Button1, Button2, Button3, Button4, Button5, Button6, Button7, Button8, Button9, Button10,
    Button11, Button12, Button13, Button14, Button15, Button16, Button17, Button18, Button19, Button20, Button21, Button22, Button23,
    Button24, Button25, Button26, Button27, Button28, Button29, Button30, Start = 100, RotateLeft = 200, RotateRight, Left, Right,
    None = 99999)
/// Whether a move that is requested during another one is stored: only if a link allows it, always, or never.
enum class ExecutionBufferType : int32_t { OnlyMoveLinks, AnyMove, NoBuffer };
ENUM(BlockType, None, HoldBack, AutoBlock, HoldButton1, HoldButton2, HoldButton3, HoldButton4, HoldButton5, HoldButton6, HoldButton7,
    HoldButton8, HoldButton9, HoldButton10, HoldButton11, HoldButton12)
ENUM(ParryType, None, TapBack, TapForward, TapButton1, TapButton2, TapButton3, TapButton4, TapButton5, TapButton6, TapButton7, TapButton8,
    TapButton9, TapButton10, TapButton11, TapButton12)
enum class ParryStunType : int32_t { Fixed, BlockStunPercentage };

// Moves

/// Which fighters a record of a move applies to, and how often.
FLAGS(ActiveType, Any = 1, Player = 2, Enemy = 4, Boss = 8, Friend = 16, OneLifeOneTimes = 32, NoEnd = 64)
enum class CurrentFrameData : int32_t { Any, StartupFrames, ActiveFrames, RecoveryFrames };
enum class LinkType : int32_t { HitConfirm, CounterMove, NoConditions };
enum class CounterMoveType : int32_t { MoveFilter, SpecificMove };
enum class JumpArc : int32_t { Any, TakeOff, Jumping, Top, Falling, Landing, Other };
enum class CharacterDistance : int32_t { Any, VeryClose, Close, Mid, Far, VeryFar, Other };
enum class AttackType : int32_t { Neutral, NormalAttack, ForwardLauncher, BackLauncher, Dive, AntiAir, Projectile };
enum class FrameSpeed : int32_t { Any, VerySlow, Slow, Normal, Fast, VeryFast };
enum class GaugeUsage : int32_t { Any, None, Quarter, Half, ThreeQuarters, All };
enum class CinematicType : int32_t { CameraEditor, AnimationFile, Templet };
ENUM(ShakeType, None = -1, NormalAttack, BlowAttack, NormalDamage, BlowDamage, NormalShoot, HardShoot, Other = 100)
ENUM(WrapMode, Default, Once, Loop, PingPong = 4, ClampForever = 8)

/// The basic animations of a fighter. Each has the name of its field in `BasicMoves`.
ENUM(BasicMoveReference, None = -1, idle = 0, walkForward = 80, walkRight, walkLeft, moveForward = 100, moveBack = 200, dashForward = 250,
    crouching = 300, takeOff = 400, jumpStraight = 500, jumpBack = 600, jumpForward = 700, fallStraight = 800, fallBack = 900,
    fallForward = 1000, landing = 1100, blockingHighPose = 1200, blockingHighHit = 1300, blockingLowHit = 1400,
    blockingCrouchingPose = 1500, blockingCrouchingHit = 1600, blockingAirPose = 1700, blockingAirHit = 1800, parryHigh = 1900,
    parryLow = 2000, parryCrouching = 2100, parryAir = 2200, getHitHigh = 2300, getHitLow = 2400, getHitCrouching = 2500, getHitAir = 2600,
    getHitKnockBack = 2700, getHitHighKnockdown = 2800, getHitMidKnockdown = 2900, getHitSweep = 3000, getHitCrumple = 3100,
    groundBounce = 3200, standingWallBounce = 3300, standingWallBounceKnockdown = 3400, airWallBounce = 3500, fallingFromAirHit = 3600,
    fallingFromGroundBounce = 3700, fallDown = 3800, fallDownFromAirHit = 3900, fallDownFromKnockBack = 4000,
    fallDownFromStandingHighHit = 4100, fallDownFromStandingMidHit = 4200, fallDownFromSweep = 4300, fallDownFromCrumple = 4400,
    fallDownFromStandingWallBounce = 4500, fallDownFromAirWallBounce = 4600, fallDownFromGroundBounce = 4700, airRecovery = 4800,
    standUp = 4900, standUpFromAirHit = 5000, standUpFromKnockBack = 5100, standUpFromStandingHighHit = 5200,
    standUpFromStandingMidHit = 5300, standUpFromSweep = 5400, standUpFromCrumple = 5500, standUpFromStandingWallBounce = 5600,
    standUpFromAirWallBounce = 5700, standUpFromGroundBounce = 5800, diedFromStanding = 5900, diedFromAirHit = 6000, HitAirJuggle = 2600,
    HitKnockBack = 2700) // HitAirJuggle and HitKnockBack are other names of getHitAir and getHitKnockBack

// Hits

enum class HitConfirmType : int32_t { Hit, Throw, TestTrigger, HelpOrBuff };
enum class HitType : int32_t { Mid, Low, Overhead, Launcher, HighKnockdown, MidKnockdown, KnockBack, Sweep };
enum class HitStrengh : int32_t { Weak, Medium, Heavy, Crumple, Custom1, Custom2, Custom3 };
enum class HitStunType : int32_t { FrameAdvantage, Frames, Seconds };
enum class HitEffectSpawnPoint : int32_t { StrikingHurtBox, StrokeHitBox, InBetween, HitOwner, HurtOwner };
enum class HitBoxType : int32_t { high, low };
ENUM(HitBoxShape, none = -1, sphere, box, weapon)
enum class CollisionType : int32_t { bodyCollider, hitCollider, noCollider, throwCollider, weapon };
enum class AirRecoveryType : int32_t { AllowMoves, CantMove, DontRecover };
ENUM(StandUpOptions, None, DefaultClip, HighKnockdownClip, LowKnockdownClip, SweepClip, AirJuggleClip, KnockBackClip, CrumpleClip,
    StandingWallBounceClip, AirWallBounceClip, GroundBounceClip)
/// Grades of a value, such as the pause between two hits, the force of a bounce, or the reduction of damage in long combos.
enum class Sizes : int32_t { None, Small, Medium, High, Custom };

}

namespace M::Battle::Enum {

/// The space that an offset refers to, or the object that an effect is attached to.
enum class Space : int32_t { World, Self, Root };
enum class ScenodeBasedUpon : int32_t { Owner, Target };

}

namespace M::BaseClass {

/// The targets of a hit, a shot or an effect.
FLAGS(GetTargetType, None = -1, Opponent = 1, Friend = 2, NoSelf = 4, Target = 8, LockTarget = 16, Trigger = 32, Self = 64,
    RandomLockTarget = 128, Obstacles = 256, AttackLockTarget = 512)

}
