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

/// The parts of a move that depend on the frames of its clip. There are 30 frames per second. Content texts define them. Each play of a
/// move works on its own copy, so the flags marked "in this play" are never reset.
namespace M {

/// A range of frames. It includes the first frame, but not the last.
struct ActiveFrames {
    bool IsOpen(int32_t frame) const { return activeFramesBegin <= frame && frame < activeFramesEnd; }

    int32_t activeFramesBegin = 0, activeFramesEnd = 2;
    Enums::ActiveType activeType = Enums::ActiveType::Any;
    bool oneLifeOneTimes = false; // true: applies only once in the fighter's life
};

/// Something that happens once per play of a move, when its frame is reached.
struct CastingFrames {
    bool IsDue(int32_t frame) const { return !casted && frame >= castingFrame; }
    /// Whether the frame lies between castingFrame and endFrame. If the move ends there, what the record has started must be stopped.
    bool IsInside(int32_t frame) const { return castingFrame < endFrame && castingFrame <= frame && frame < endFrame; }

    int32_t castingFrame = 0;
    int32_t endFrame = -1; // last frame of a sound or effect; -1: it ends by itself
    int32_t ignoreFrame = -1; // the record is skipped after this frame; -1: never
    Enums::ActiveType activeType = Enums::ActiveType::Any;
    bool oneLifeOneTimes = false;
    bool casted = false; // in this play
};

/// Like CastingFrames, but with seconds instead of frames, for the sounds of shots.
struct CastingTimes {
    float castingTime = 0;
    bool casted = false; // in this flight of the shot
};

// How far the player can control the fighter during a move

struct ControllerMovementFrames : ActiveFrames {
    float movementScale = 1;
};

struct ControllerRotateFrames : ActiveFrames {
    float rotateScale = 1;
};

/// A link to other moves that may follow this one between certain frames.
struct FrameLink : ActiveFrames {
    /// Names of the moves that may follow.
    std::vector<std::string> linkableMoves;
    Enums::LinkType linkType = Enums::LinkType::NoConditions;
    bool allowBuffer = true; // true: a button pressed shortly before these frames counts, too
    bool onStrike = true, onBlock = true, onParry = true, onTestTrigger = true; // which results of a hit open the link, if it requires one
    /// For a counter attack: whether the filters below or the name of a move decide which attacks open the link.
    Enums::CounterMoveType counterMoveType = Enums::CounterMoveType::MoveFilter;
    std::string counterMoveFilterName;
    bool disableHitImpact = true; // true: the countered hit has no other effect
    bool anyHitStrength = true;
    Enums::HitStrengh hitStrength = Enums::HitStrengh::Weak;
    bool anyStrokeHitBox = true;
    Enums::HitBoxType hitBoxType = Enums::HitBoxType::high;
    bool anyHitType = true;
    Enums::HitType hitType = Enums::HitType::Mid;
    bool ignoreOldShots = false; // true: shots cast before this move began don't open the link
    bool ignoreInputs = false; // true: the next move follows without a button
    bool ignorePlayerConditions = false;
    int32_t nextMoveStartupFrame = 1;

    bool cancelable = false; // true while the link is open
    bool counterCancelable = false; // in this play: an attack has opened the link
};

// Turns and targets

struct AutoRotateToTargetFrames : ActiveFrames {
    bool oneTimes = false;
    float speed = 18000; // degrees per second; 0 or less: the fighter's own speed
    bool isCasted = false; // in this play
};

/// Frames in which the targets that the fighter has locked become the targets of the move.
struct AutoSetAttackLockTargetFrame : ActiveFrames {
    bool oneTimes = false; // true: nothing more happens after the first success
    bool everyFrameNew = false; // true: takes the targets anew in each of these frames, and not only until the first success
    bool autoSetUntilSuccess = false; // true: it is a success only if there was any target
    bool isSetSuccess = false, isCasted = false; // in this play
};

// Changes to the fighter while a move plays

struct AllowPushBack : ActiveFrames {
    bool allowPushBack = true; // whether the fighter pushes others
    bool allowOtherPushBack = true; // whether others push the fighter
    int32_t pushWeights = 0;
};

/// Parts of the body that can't be struck between these frames.
struct InvincibleBodyParts : ActiveFrames {
    std::vector<Enums::BodyPart> bodyParts;
    bool completelyInvincible = true; // true: the whole body
    bool ignoreBodyColliders = false; // true: the fighter passes through others
};

struct AppliedForce : CastingFrames {
    glm::vec3 force { 0 }; // relative to the fighter's rotation
    bool resetPreviousVertical = false, resetPreviousHorizontal = false;
};

/// Changes the speed of the clip from this frame on.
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

/// Buffs that the fighter has between these frames.
struct BuffOption : ActiveFrames {
    /// Ids of the buffs, read from `buffs`. Entries that aren't numbers are skipped and logged.
    std::vector<int32_t> buffIds() const;

    std::string buffs;
    bool removeInEnd = true; // true: the buffs end with the last frame
    bool removeOnExit = true; // true: the buffs end if the move ends earlier

    std::vector<Ptr<Buff::BaseBuff>> addBuffs; // in this play
    bool isCasted = false, isRemoveInEnd = false, isRemoveOnExit = false;
};

/// The volume in which a fighter blocks blows and shots. It follows a part of the body.
struct BlockArea {
    int32_t activeFramesBegin = 0, activeFramesEnds = 0;
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string customPart;
    Enums::HitBoxShape shape = Enums::HitBoxShape::sphere;
    glm::vec3 size { 0.5f };
    float radius = 0.5f;
    glm::vec3 offSet { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    float delayTime = 0; // for shots: seconds until they can be blocked
    glm::vec3 position { 0 }; // present position
};

struct LoopFrame : ActiveFrames {
    int32_t startFrame = 0;
    bool allowBuffer = false;
    bool startLoop = false, cancelable = false; // in this play
};

/// An entry in the history of pressed buttons.
struct ButtonSequenceRecord {
    Enums::ButtonPress buttonPress = Enums::ButtonPress::None;
    float chargeTime = 0; // seconds for which the button had been held
};

}
