#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/ref.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include <string>
#include <vector>

namespace M::Buff {
class BaseBuff;
}

/// The parts of a move that belong to frames of its clip. Frames are thirtieths of a second. Texts describe them; a play of
/// the move works on its own copy, so the flags marked "in this play" need no reset.
namespace M {

/// A window. It is open from its first frame up to, not including, its last.
struct ActiveFrames {
    bool IsOpen(int32_t frame) const { return activeFramesBegin <= frame && frame < activeFramesEnd; }

    int32_t activeFramesBegin = 0, activeFramesEnd = 2;
    Enums::ActiveType activeType = Enums::ActiveType::Any;
    bool oneLifeOneTimes = false; // once in the fighter's life
};

/// Something that happens once, at or after a frame.
struct CastingFrames {
    bool IsDue(int32_t frame) const { return !casted && frame >= castingFrame; }
    /// Whether what it began is to end with the move, because the move ends inside its window.
    bool IsInside(int32_t frame) const { return castingFrame < endFrame && castingFrame <= frame && frame < endFrame; }

    int32_t castingFrame = 0;
    int32_t endFrame = -1; // of what it began, such as a sound; -1 lets that end by itself
    int32_t ignoreFrame = -1; // past this frame it no longer happens
    Enums::ActiveType activeType = Enums::ActiveType::Any;
    bool oneLifeOneTimes = false;
    bool casted = false; // in this play
};

/// The same for what goes by seconds, such as the sounds of a shot.
struct CastingTimes {
    float castingTime = 0;
    bool casted = false; // in this flight
};

// What the player may do during a move

struct ControllerMovementFrames : ActiveFrames {
    float movementScale = 1;
};

struct ControllerRotateFrames : ActiveFrames {
    float rotateScale = 1;
};

/// Moves that may follow this one, and when.
struct FrameLink : ActiveFrames {
    /// Their names.
    std::vector<std::string> linkableMoves;
    Enums::LinkType linkType = Enums::LinkType::NoConditions;
    bool allowBuffer = true; // input shortly before the window counts
    bool onStrike = true, onBlock = true, onParry = true, onTestTrigger = true; // what opens a link that waits for a hit
    /// Which attacks open a counter: those that pass all filters, or one move by its name.
    Enums::CounterMoveType counterMoveType = Enums::CounterMoveType::MoveFilter;
    std::string counterMoveFilterName;
    bool disableHitImpact = true; // the countered hit does nothing more
    bool anyHitStrength = true;
    Enums::HitStrengh hitStrength = Enums::HitStrengh::Weak;
    bool anyStrokeHitBox = true;
    Enums::HitBoxType hitBoxType = Enums::HitBoxType::high;
    bool anyHitType = true;
    Enums::HitType hitType = Enums::HitType::Mid;
    bool ignoreOldShots = false; // what was cast before this move began opens no counter
    bool ignoreInputs = false; // the move follows by itself
    bool ignorePlayerConditions = false;
    int32_t nextMoveStartupFrame = 1;

    bool cancelable = false; // open now
    bool counterCancelable = false; // in this play, a countered attack came
};

// Where the fighter turns

struct AutoRotateToTargetFrames : ActiveFrames {
    bool oneTimes = false;
    float speed = 18000; // degrees a second; 0 or less takes the fighter's own
    bool isCasted = false; // in this play
};

/// When the move takes over the targets that the fighter has locked.
struct AutoSetAttackLockTargetFrame : ActiveFrames {
    bool oneTimes = false;
    bool everyFrameNew = false;
    bool autoSetUntilSuccess = false;
    bool isSetSuccess = false, isCasted = false; // in this play
};

// What the move does to its fighter

struct AllowPushBack : ActiveFrames {
    bool allowPushBack = true; // others may push it
    bool allowOtherPushBack = true; // it may push others
    int32_t pushWeights = 0;
};

/// Parts of the body that can't be struck. The fighter's own hit boxes of these parts are looked up when the window opens.
struct InvincibleBodyParts : ActiveFrames {
    std::vector<Enums::BodyPart> bodyParts;
    bool completelyInvincible = true; // all of them
    bool ignoreBodyColliders = false; // others can be walked through
};

struct AppliedForce : CastingFrames {
    glm::vec3 force { 0 }; // seen from the fighter
    bool resetPreviousVertical = false, resetPreviousHorizontal = false;
};

/// From here on the clip plays so much faster.
struct AnimSpeedKeyFrame : CastingFrames {
    float speed = 1;
};

struct BodyPartVisibilityChange : CastingFrames {
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    bool visible = false;
};

struct StanceChange : CastingFrames {
    Enums::CombatStances newStance = Enums::CombatStances::Stance1;
};

/// Buffs of the move's skill, for as long as the window is open.
struct BuffOption : ActiveFrames {
    /// Their ids. A text that is no number is skipped, with a line in the log.
    std::vector<int32_t> buffIds() const;

    std::string buffs;
    bool removeInEnd = true; // when the window ends
    bool removeOnExit = true; // when the move ends before that

    std::vector<Ptr<Buff::BaseBuff>> addBuffs; // in this play
    bool isCasted = false, isRemoveInEnd = false, isRemoveOnExit = false;
};

/// Where blows are caught. It follows a part of the body.
struct BlockArea {
    int32_t activeFramesBegin = 0, activeFramesEnds = 0;
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string customPart;
    Enums::HitBoxShape shape = Enums::HitBoxShape::sphere;
    glm::vec3 size { 0.5f };
    float radius = 0.5f;
    glm::vec3 offSet { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    float delayTime = 0; // of shots: seconds until they can be blocked
    glm::vec3 position { 0 }; // now
};

struct LoopFrame : ActiveFrames {
    int32_t startFrame = 0;
    bool allowBuffer = false;
    bool startLoop = false, cancelable = false; // in this play
};

/// A button in the history of a fighter's input.
struct ButtonSequenceRecord {
    Enums::ButtonPress buttonPress = Enums::ButtonPress::None;
    float chargeTime = 0; // for how long it was held then
};

}
