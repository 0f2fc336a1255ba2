#pragma once

#include "battle/fighter/input/inputreferences.h"
#include "battle/fighter/moves/effects.h"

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

/// Which hits make it harder to keep a fighter in the air.
enum class AirJuggleDeteriorationType : int32_t { ComboHits, AirHits };

struct ComboOptions {
    ComboDisplayMode comboDisplayMode {};
    float maxComboTime = 1; // seconds between two hits
    int32_t maxCombo = 99;
    Enums::Sizes hitStunDeterioration {}, damageDeterioration {}, airJuggleDeterioration {};
    float minHitStun = 0.1f, minDamage = 1, minPushForce = 0;
    bool resetFallingForceOnHit = true; // a blow upwards ends a fall
    float knockBackMinForce = 0;
    bool fixJuggleWeight = true;
    float juggleWeight = 70;
    bool neverAirRecover = false;
    Enums::AirRecoveryType airRecoveryType {};
    AirJuggleDeteriorationType airJuggleDeteriorationType {};
    int32_t maxConsecutiveCrumple = 2; // after so many a fighter is thrown instead
};

/// What a fighter does that hits the ground in a stun.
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
    float parryTiming = 0.3f; // seconds
    Enums::ParryStunType parryStunType {};
    int32_t parryStunFrames = 10;
    bool allowAirBlock = false, allowAirParry = false, easyParry = false, highlightWhenParry = false, resetButtonSequence = false,
         ignoreAppliedForceBlock = false, ignoreAppliedForceParry = false;
    glm::vec4 parryColor { 1 };
    HitTypeOptions blockHitEffects, parryHitEffects;
};

struct SubKnockdownOptions {
    float knockedOutTime = 0.5f, standUpTime = 0.6f; // seconds
    bool hideHitBoxes = true; // while it stands up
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

/// The rules of all fights. Texts describe them as `rules Battle`; a battle works on a copy.
struct GlobalInfo {
    std::string name;
    int32_t fps = 30; // physics steps a second, and pictures at the most
    float gameSpeed = 1;
    int32_t executionBufferTime = 10; // frames for which a button is remembered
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
    float substitutionCD = 3; // seconds between two changes of the hero
    float aoYiCD = 1;
    float rollInvincableTime = 0.4f;
    bool showRollInvincableEffect = false;

    // Now
    bool lockInputs = false, lockMovements = false; // of everybody
    double lastSubstitutionTime = -100, lastaoYiTime = -100; // by the clock of physics steps
};

/// The fight as a whole: its rules, whether it runs, and what it tells everybody.
class Ostrel : public BaseISingleton<Ostrel> {
public:
    /// Null outside of battles.
    static inline Ptr<GlobalInfo> config;
    static inline bool gameRunning = false;

    /// Everybody may move now.
    static void StartFight();
    static void EndGame() { gameRunning = false; }

    // Messages. Their keys are in ConstUtility.

    static void FireInGameEvent(Battle::Character& sender, InGameEvent event);
    static void FireCombo(Battle::Character& character, int32_t combo);
    static void FireResetCombo(Battle::Character& character, int32_t combo);
    static void FireOnCharacterHit(Ref<Battle::BattleStageObject> hit, Ref<Battle::BattleStageObject> hurt, float hurtValue);
    static void FireOnCharacterDied(Ref<Battle::BattleStageObject> died, Ref<Battle::BattleStageObject> killer);
    static void FireOnCharacterDestroy(Battle::BattleStageObject& character, bool byScene = false);
    /// Shakes the camera of whoever is nearer than that; in a room only the owner's.
    static void ShakeCam(BaseClass::StageObject& owner, const glm::vec3& position, float distance, Enums::ShakeType shakeType,
        float shakeDensity, float time);

private:
    void OnCreate() override;
    void OnDestroy() override;

    Hold speed_; // of game time, as the rules say
};

/// What the messages about one fighter hold.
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
