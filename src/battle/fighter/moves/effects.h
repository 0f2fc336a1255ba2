#pragma once

#include "battle/fighter/moves/frames.h"

#include "core/scene/easetween.h"

#include <glm/vec4.hpp>

class GameObject;

namespace M::Battle::Cameras {
struct CameraSettingProperty;
struct TransitionInfo;
}

/// Effects, sounds and camera moves that belong to moves and hits.
namespace M {

/// A set of sounds for one event. All or some of them play, depending on random numbers.
struct BaseSoundEffect {
    struct Sounds {
        std::string sound; // name of a sound or recording
        std::string dynamicSound; // name of a group of sounds, used instead of `sound`
        std::string key;
        std::string busName = "FX";
        float volume = 1, pitch = 1;
        float delay = 0; // seconds
        bool is3D = true;
        bool followTr = false;
        int32_t radio = 100; // probability in percent
    };

    /// Chooses the sounds to play now. Uses a separate random generator, so that sounds don't influence the fight.
    std::vector<const Sounds*> GetSounds() const;

    std::vector<Sounds> sounds;
    bool useRandomSound = false; // true: each sound plays with its own probability; false: one of them always plays
    int32_t maxRandomSoundCount = 1;
    int32_t nullRadio = 0; // probability that no sound plays, in percent
};

struct SoundEffect : CastingFrames {
    BaseSoundEffect soundEffect;
};

struct ProjectileSoundEffect : CastingTimes {
    BaseSoundEffect soundEffect;
};

/// A sound that a move has started. It is stored so that it can be stopped when the move ends.
struct PlaySoundResult : CastingFrames {
    uint64_t soundResult = 0; // id of the audio::Voice that plays it
};

/// An effect that a move has created. It is stored so that it can be ended with the move.
struct CreateTempletResult : CastingFrames {
    Ref<GameObject> scenode;
    std::string key; // key of the effect in the EffectManager
};

/// An effect: its template, position and duration.
struct ParticleInfo {
    std::string templet;
    float duration = -1; // seconds; -1: the effect's own duration
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string customBodyPart;
    glm::vec3 positionOffSet { 0 };
    glm::quat rotation { 0, 0, 0, 0 }; // all zero means the effect's own rotation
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

/// Slow motion. Speeds are in percent.
struct SlowMoEffect : CastingFrames {
    float duration = 0, percentage = 0;
    float animationSpeed = 100; // speed of the fighter itself
    bool fixedOwnerEffect = false, checkBeforeFixedEffect = false;
    float fixedEffectSpeed = 100;
};

/// Fades the scene to another colour for some time.
struct MoveAlterSceneBackGround : CastingFrames {
    glm::vec4 fadeInToColor { 0 };
    float fadeInTransition = 0, fadeInDuration = 0, fadeOutTransition = 0;
    bool fadeInUseFromColor = false;
    glm::vec4 fadeInFromColor { 0 };
    bool fadeOutUseFromColor = false;
    glm::vec4 fadeOutFromColor { 0 };
    bool fadeInUnScaleTime = false, fadeOutUnScaleTime = false;
};

/// An event for the battle's user interface.
struct InGameEvent : CastingFrames {
    enum class EventType : int32_t { None, ShowIntroduceUI, TextAlert, ShowCinemaFadeInUI, ShowMainUI };

    EventType eventType = EventType::None;
    float floatParameter = 0;
    int32_t intParameter = 0;
    std::string stringParameter;
    bool boolParameter = false;
    Ref<Object> objectParameter;
    Ref<Object> sender; // the fighter that sends the event, unless it is already set
};

/// A camera move. The camera's code explains the single values.
struct CameraMovement : CastingFrames {
    float duration = 0;
    Enums::CinematicType cinematicType = Enums::CinematicType::CameraEditor;
    bool useInitialSetting = true, useSmoothFadeOut = false, overrideUserSetting = false;
    Ptr<Battle::Cameras::CameraSettingProperty> initialSetting, targetSetting;
    Ptr<Battle::Cameras::TransitionInfo> fadeOutTransitionInfo;
    std::string animationClip, templet;
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    float camAnimationSpeed = 1;
    float myAnimationSpeed = 100, opAnimationSpeed = 100; // percent; a value below 100 for the others causes a hit stop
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

    bool over = false; // true: it has ended in this play of the move
    float time = 0; // seconds since it began
};

/// Effects, sounds and hit stop for one kind of hit.
struct HitTypeOptions {
    std::string hitParticle;
    float killTime = -1; // seconds until the effect is removed; -1: its own duration
    BaseSoundEffect soundEffect;
    Enums::HitEffectSpawnPoint spawnPoint = Enums::HitEffectSpawnPoint::StrokeHitBox;
    Battle::Enum::Space parent = Battle::Enum::Space::World;
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string customBodyPart;
    bool useHitDirection = true, useOwnerDirection = false;
    glm::vec3 eulerAnglesOffset { 0 }, offset { 0 };
    float freezingTime = 0;
    float animationSpeed = 0.1f; // animation speed of the struck fighter during the hit stop
    bool autoHitStop = true; // true: freezingTime is used instead of hitStop
    float hitStop = 0.1f;
    bool shakeCharacterOnHit = false, shakeCameraOnHit = false;
    Enums::ShakeType shakeType = Enums::ShakeType::None;
    float shakeDistance = 16, shakeDensity = 0.2f, shakeTime = 0.15f;
    bool checkFixedMirror = true; // true: the effect also pauses in a hit stop
};

/// Between these frames, hits don't interrupt the fighter.
struct ArmorOptions : ActiveFrames {
    int32_t hitAbsorption = 0, damageAbsorption = 0; // number of absorbed hits, and percent by which their damage is reduced
    std::vector<Enums::BodyPart> nonAffectedBodyParts;
    bool overrideHitEffects = false;
    HitTypeOptions hitEffects;
};

/// Pulls one fighter to another, until a part of its body reaches a part of the other's.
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

/// What a move does to the opponent whom it holds, for example in a throw.
struct OpponentOverride : CastingFrames {
    glm::vec3 position { 0 }; // where the opponent is held, relative to the fighter
    int32_t blendSpeed = 80;
    bool stun = false;
    float stunTime = 0;
    bool overrideHitAnimations = false, resetAppliedForces = false;
    Enums::StandUpOptions standUpOptions = Enums::StandUpOptions::None;
    std::string move; // name of the move that the opponent plays
    bool characterSpecific = false; // true: the list below names other moves for certain opponents
    std::vector<CharacterSpecificMoves> characterSpecificMoves;
};

}
