#pragma once

#include "battle/fighter/moves/effects.h"
#include "battle/input/inputreferences.h"

#include "core/managers.h"
#include "platform/hold.h"

namespace M {

namespace BaseClass {
class StageObject;
}
namespace Battle {
class BattleStageObject;
class Character;
}

enum class ComboDisplayMode : int32_t { ShowDuringComboExecution, ShowAfterComboExecution };

/// Which hits reduce the upward force of the next ones: all hits of a combo, or only those that strike a fighter in the air.
enum class AirJuggleDeteriorationType : int32_t { ComboHits, AirHits };

struct ComboOptions {
    ComboDisplayMode comboDisplayMode {};
    float maxComboTime = 1; // maximum seconds between two hits of a combo
    int32_t maxCombo = 99;
    Enums::Sizes hitStunDeterioration {}, damageDeterioration {}, airJuggleDeterioration {};
    float minHitStun = 0.1f, minDamage = 1, minPushForce = 0;
    bool resetFallingForceOnHit = true; // true: an upward blow cancels the downward force
    float knockBackMinForce = 0;
    bool fixJuggleWeight = true;
    float juggleWeight = 70;
    bool neverAirRecover = false;
    Enums::AirRecoveryType airRecoveryType {};
    AirJuggleDeteriorationType airJuggleDeteriorationType {};
    int32_t maxConsecutiveCrumple = 2; // after more in a row, the fighter is thrown into the air instead
};

/// How a stunned fighter bounces when it hits the ground.
struct BounceOptions {
    Enums::Sizes bounceForce = Enums::Sizes::Medium;
    std::string bounceTemplet;
    float bounceKillTime = 2, minimumBounceForce = 30;
    int32_t maximumBounces = 1;
    bool shakeCamOnBounce = false;
    Enums::ShakeType shakeType = Enums::ShakeType::None;
    float shakeDistance = 16, shakeDensity = 0.2f, shakeTime = 0.15f;
    std::string bounceSound, dynamicSound, key, busName = "FX";
    float volume = 1;
    bool followTr = false;
};

struct BlockOptions {
    Enums::BlockType blockType {};
    Enums::ParryType parryType {};
    float parryTiming = 0.3f; // seconds in which a block counts as a parry
    Enums::ParryStunType parryStunType {};
    int32_t parryStunFrames = 10;
    bool allowAirBlock = false, allowAirParry = false, easyParry = false, highlightWhenParry = false, resetButtonSequence = false,
         ignoreAppliedForceBlock = false, ignoreAppliedForceParry = false;
    glm::vec4 parryColor { 1 };
    HitTypeOptions blockHitEffects, parryHitEffects;
};

struct SubKnockdownOptions {
    float knockedOutTime = 0.5f, standUpTime = 0.6f; // seconds
    bool hideHitBoxes = true; // true: the fighter can't be struck while it stands up
    bool hasQuickStand = false, hasDelayedStand = false;
    glm::vec3 predefinedPushForce { 0 };
};

struct KnockDownOptions {
    SubKnockdownOptions air, high, highLow, sweep, crumple, wallbounce;
};

struct CounterHitOptions {
    bool startUpFrames = true, activeFrames = false, recoveryFrames = false;
    float damageIncrease = 0, hitStunIncrease = 0; // percent
};

struct HitOptions {
    HitTypeOptions weakHit, mediumHit, heavyHit, crumpleHit, customHit1, customHit2, customHit3, FallDownLowEffect, FallDownHightEffect;
    float FallDownLowEffectMinDistance = 1, FallDownHightEffectMinDistance = 3;
    bool resetAnimationOnHit = true, useHitStunDeceleration = true;
};

/// The rules of all battles, described in content texts as `rules Battle`. Each battle works on a copy.
struct GlobalInfo {
    std::string name;
    int32_t fps = 30; // physics steps per second; also the maximum frame rate
    float gameSpeed = 1;
    int32_t executionBufferTime = 10; // frames for which a pressed button is remembered
    Enums::ExecutionBufferType executionBufferType = Enums::ExecutionBufferType::AnyMove;
    int32_t plinkingDelay = 2;
    float airDensity = 0.8f;
    glm::vec3 gravity { 0, -20, 0 };
    bool allowMovementBeforeFight = false;
    ComboOptions comboOptions;
    BounceOptions groundBounceOptions, wallBounceOptions;
    BlockOptions blockOptions;
    KnockDownOptions knockDownOptions;
    CounterHitOptions counterHitOptions;
    HitOptions hitOptions;
    bool pveEnemyDownHit = false, pveEnemyStandUpHit = false, downArmored = false, standUpArmored = false;
    float substitutionCD = 3; // seconds between two changes of the player's hero
    float aoYiCD = 1;
    float rollInvincableTime = 0.4f;
    bool showRollInvincableEffect = false;

    // State of the battle
    bool lockInputs = false, lockMovements = false; // true: no fighter can use buttons, or move
    double lastSubstitutionTime = -100, lastaoYiTime = -100; // in seconds of physics steps
};

/// Stores the rules of the present battle and whether it is running, and sends messages about its fighters.
class Ostrel : public BaseISingleton<Ostrel> {
public:
    /// The rules of the present battle. Null outside of battles.
    static inline Ptr<GlobalInfo> config;
    static inline bool gameRunning = false;

    /// Unlocks input and movement for all fighters.
    static void StartFight();
    static void EndGame() { gameRunning = false; }

    // Send messages on the MessageBus. Their keys are in ConstUtility.

    /// Sends an event of a move to the features that react to it.
    static void FireInGameEvent(Battle::Character& sender, InGameEvent event);
    static void FireCombo(Battle::Character& character, int32_t combo);
    /// Reports that a combo of this many hits has ended.
    static void FireResetCombo(Battle::Character& character, int32_t combo);
    static void FireOnCharacterHit(Ref<Battle::BattleStageObject> hit, Ref<Battle::BattleStageObject> hurt, float hurtValue);
    static void FireOnCharacterDied(Ref<Battle::BattleStageObject> died, Ref<Battle::BattleStageObject> killer);
    static void FireOnCharacterDestroy(Battle::BattleStageObject& character, bool byScene = false);
    /// Shakes the player's camera if it is within `distance` of the position. In a room, only the owner's camera shakes.
    static void ShakeCam(BaseClass::StageObject& owner, const glm::vec3& position, float distance, Enums::ShakeType shakeType,
        float shakeDensity, float time);

private:
    void OnCreate() override;
    void OnDestroy() override;

    Hold speed_; // time scale `gameSpeed` of the rules
};

/// Data of the messages about one fighter.
struct ComboMessage {
    Ref<Battle::Character> character;
    int32_t combo = 0;
};
struct DestroyMessage {
    Ref<Battle::BattleStageObject> character;
    bool byScene = false;
};
struct StartDiedMessage {
    Ref<Battle::BattleStageObject> died, killer;
};

}
