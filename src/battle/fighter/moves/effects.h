#pragma once

#include "battle/fighter/moves/frames.h"

#include "core/scene/easetween.h"

#include <glm/vec4.hpp>

class GameObject;

namespace M::Battle::Cameras {
struct CameraSettingProperty;
struct TransitionInfo;
}

/// What is seen and heard of moves and hits.
namespace M {

/// Sounds of one moment, of which some are chosen by chance.
struct BaseSoundEffect {
    struct Sounds {
        std::string sound; // a sound or a recording by its name
        std::string dynamicSound; // a group of sounds instead
        std::string key;
        std::string busName = "FX";
        float volume = 1, pitch = 1;
        float delay = 0; // seconds
        bool is3D = true;
        bool followTr = false;
        int32_t radio = 100; // percent
    };

    /// What is to be heard now. The chance is that of looks and sounds, so it leaves the fight alone.
    std::vector<const Sounds*> GetSounds() const;

    std::vector<Sounds> sounds;
    bool useRandomSound = false; // each by its own chance; otherwise always one of them
    int32_t maxRandomSoundCount = 1;
    int32_t nullRadio = 0; // percent: nothing at all
};

struct SoundEffect : CastingFrames {
    BaseSoundEffect soundEffect;
};

struct ProjectileSoundEffect : CastingTimes {
    BaseSoundEffect soundEffect;
};

/// A sound that a move has started, so that it can end with the move.
struct PlaySoundResult : CastingFrames {
    uint64_t soundResult = 0; // an audio::Voice
};

/// An effect that a move has made, for the same reason.
struct CreateTempletResult : CastingFrames {
    Ref<GameObject> scenode;
    std::string key; // under which it was made
};

/// Where an effect stands, and for how long.
struct ParticleInfo {
    std::string templet;
    float duration = -1; // -1 is the effect's own
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string customBodyPart;
    glm::vec3 positionOffSet { 0 };
    glm::quat rotation { 0, 0, 0, 0 }; // all zero: the effect's own
    Battle::Enum::Space parent = Battle::Enum::Space::Self;
    Battle::Enum::Space positionOffSetSpace = Battle::Enum::Space::Self;
    Battle::Enum::Space rotationSpace = Battle::Enum::Space::Root;
    BaseClass::GetTargetType spawnEffectTargetType {};
    Battle::Enum::ScenodeBasedUpon basedUpon {}, baseUponRotation {}, baseUponPosition {};
    bool stickGround = false, orientToGround = false;
    bool isCameraFX = false;
    glm::vec3 cameraFxPostion { 0, 0, 2 }, cameraFxRotation { 0 }, cameraFxScale { 1 };
    int32_t Layer = 1;
};

struct MoveParticleEffect : CastingFrames {
    ParticleInfo particleEffect;
};

struct ShakeEffect : CastingFrames {
    Enums::ShakeType shakeType = Enums::ShakeType::None;
    float shakeDistance = 16, shakeDensity = 0.2f, shakeTime = 0.15f;
    glm::vec3 offset { 0 };
};

/// Slow motion. Speeds are in hundredths.
struct SlowMoEffect : CastingFrames {
    float duration = 0, percentage = 0;
    float animationSpeed = 100; // of the fighter itself
    bool fixedOwnerEffect = false, checkBeforeFixedEffect = false;
    float fixedEffectSpeed = 100;
};

/// The scene takes another colour for a while.
struct MoveAlterSceneBackGround : CastingFrames {
    glm::vec4 fadeInToColor { 0 };
    float fadeInTransition = 0, fadeInDuration = 0, fadeOutTransition = 0;
    bool fadeInUseFromColor = false;
    glm::vec4 fadeInFromColor { 0 };
    bool fadeOutUseFromColor = false;
    glm::vec4 fadeOutFromColor { 0 };
    bool fadeInUnScaleTime = false, fadeOutUnScaleTime = false;
};

/// An event for the battle's interface.
struct InGameEvent : CastingFrames {
    enum class EventType : int32_t { None, ShowIntroduceUI, TextAlert, ShowCinemaFadeInUI, ShowMainUI };

    EventType eventType = EventType::None;
    float floatParameter = 0;
    int32_t intParameter = 0;
    std::string stringParameter;
    bool boolParameter = false;
    Ref<Object> objectParameter;
    Ref<Object> sender; // whoever fires it, unless set before
};

/// A camera move. What the values mean to the camera is told where it reads them.
struct CameraMovement : CastingFrames {
    float duration = 0;
    Enums::CinematicType cinematicType = Enums::CinematicType::CameraEditor;
    bool useInitialSetting = true, useSmoothFadeOut = false, overrideUserSetting = false;
    Ptr<Battle::Cameras::CameraSettingProperty> initialSetting, targetSetting;
    Ptr<Battle::Cameras::TransitionInfo> fadeOutTransitionInfo;
    std::string animationClip, templet;
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    float camAnimationSpeed = 1;
    float myAnimationSpeed = 100, opAnimationSpeed = 100; // in hundredths; others below 100 are a hit stop
    float startTime = 0;
    glm::vec3 offset { 0 };
    float anchorFollowSpeed = 120, anchorFollowSmoothTime = 0.15f;
    bool useAnchorFollowEasetween = false;
    Common::CustomEasetween::EaseType anchorFollowEasetweenType = Common::CustomEasetween::EaseType::linear;
    float radius = 4, moveSpeed = 120, moveSmoothTime = 0.15f;
    bool useMoveEasetween = true;
    Common::CustomEasetween::EaseType moveEasetweenType = Common::CustomEasetween::EaseType::linear;
    glm::vec3 cameraEulerAngles { 0 };
    float turnSmoothSpeed = 120, turnSmoothTime = 0.15f;
    bool useTurnEasetween = true;
    Common::CustomEasetween::EaseType turnEasetweenType = Common::CustomEasetween::EaseType::linear;
    float fieldOfView = 60, fieldOfViewSmoothSpeed = 30, fieldOfViewSmoothTime = 0.15f;
    bool useFieldOfViewEasetween = true;
    Common::CustomEasetween::EaseType fieldOfViewEasetweenType = Common::CustomEasetween::EaseType::linear;
    bool useEasetweenPosition = false, useEasetweenEulerAngles = false, useTargetFieldOfView = false;
    bool includeEffectsInSize = false;
    float zoomAmountMultiplier = 2;
    bool lookAtTarget = false, lockPosition = false;

    bool over = false; // in this play
    float time = 0; // since it began
};

/// How a kind of hit looks, sounds and feels.
struct HitTypeOptions {
    std::string hitParticle;
    float killTime = -1; // of the effect; -1 is its own
    BaseSoundEffect soundEffect;
    Enums::HitEffectSpawnPoint spawnPoint = Enums::HitEffectSpawnPoint::StrokeHitBox;
    Battle::Enum::Space parent = Battle::Enum::Space::World;
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string customBodyPart;
    bool useHitDirection = true, useOwnerDirection = false;
    glm::vec3 eulerAnglesOffset { 0 }, offset { 0 };
    float freezingTime = 0;
    float animationSpeed = 0.1f; // while the struck fighter is frozen
    bool autoHitStop = true;
    float hitStop = 0.1f;
    bool shakeCharacterOnHit = false, shakeCameraOnHit = false;
    Enums::ShakeType shakeType = Enums::ShakeType::None;
    float shakeDistance = 16, shakeDensity = 0.2f, shakeTime = 0.15f;
    bool checkFixedMirror = true; // the effect stands still in a hit stop
};

/// While the window is open, blows don't stop the fighter.
struct ArmorOptions : ActiveFrames {
    int32_t hitAbsorption = 0, damageAbsorption = 0;
    std::vector<Enums::BodyPart> nonAffectedBodyParts;
    bool overrideHitEffects = false;
    HitTypeOptions hitEffects;
};

/// Draws a fighter near: a part of its body goes to one of the other's.
struct PullIn {
    int32_t speed = 50;
    bool forceStand = true;
    Enums::BodyPart characterBodyPart = Enums::BodyPart::none, enemyBodyPart = Enums::BodyPart::none;
    std::string characterCustomPart, enemyCustomPart;
    float targetDistance = 0.5f;
    glm::vec3 position { 0 };
};

struct CharacterSpecificMoves {
    std::string characterName;
    std::string move;
};

/// What the move makes of the opponent that it holds.
struct OpponentOverride : CastingFrames {
    glm::vec3 position { 0 }; // where it is held, seen from the fighter
    int32_t blendSpeed = 80;
    bool stun = false;
    float stunTime = 0;
    bool overrideHitAnimations = false, resetAppliedForces = false;
    Enums::StandUpOptions standUpOptions = Enums::StandUpOptions::None;
    std::string move; // that the opponent plays
    bool characterSpecific = false; // certain opponents play others
    std::vector<CharacterSpecificMoves> characterSpecificMoves;
};

}
