#include "battle/fighter/ostrel.h"

#include "battle/fighter/character.h"
#include "battle/fighter/moves/messages.h"
#include "battle/net/utility.h"
#include "core/messagebus.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "presentation/camera/ingamecameramanager.h"

DESCRIBE(M::ComboOptions, comboDisplayMode, maxComboTime, maxCombo, hitStunDeterioration, damageDeterioration, airJuggleDeterioration,
    minHitStun, minDamage, minPushForce, resetFallingForceOnHit, knockBackMinForce, fixJuggleWeight, juggleWeight, neverAirRecover,
    airRecoveryType, airJuggleDeteriorationType, maxConsecutiveCrumple)
DESCRIBE(M::BounceOptions, bounceForce, bounceTemplet, bounceKillTime, minimumBounceForce, maximumBounces, shakeCamOnBounce, shakeType,
    shakeDistance, shakeDensity, shakeTime, bounceSound, dynamicSound, key, busName, volume, followTr)
DESCRIBE(M::BlockOptions, blockType, parryType, parryTiming, parryStunType, parryStunFrames, allowAirBlock, allowAirParry, easyParry,
    highlightWhenParry, resetButtonSequence, ignoreAppliedForceBlock, ignoreAppliedForceParry, parryColor, blockHitEffects, parryHitEffects)
DESCRIBE(M::SubKnockdownOptions, knockedOutTime, standUpTime, hideHitBoxes, hasQuickStand, hasDelayedStand, predefinedPushForce)
DESCRIBE(M::KnockDownOptions, air, high, highLow, sweep, crumple, wallbounce)
DESCRIBE(M::CounterHitOptions, startUpFrames, activeFrames, recoveryFrames, damageIncrease, hitStunIncrease)
DESCRIBE(M::HitOptions, weakHit, mediumHit, heavyHit, crumpleHit, customHit1, customHit2, customHit3, FallDownLowEffect,
    FallDownHightEffect, FallDownLowEffectMinDistance, FallDownHightEffectMinDistance, resetAnimationOnHit, useHitStunDeceleration)
DESCRIBE(M::GlobalInfo, name, fps, gameSpeed, executionBufferTime, executionBufferType, plinkingDelay, airDensity, gravity,
    allowMovementBeforeFight, comboOptions, groundBounceOptions, wallBounceOptions, blockOptions, knockDownOptions, counterHitOptions,
    hitOptions, pveEnemyDownHit, pveEnemyStandUpHit, downArmored, standUpArmored, substitutionCD, aoYiCD, rollInvincableTime,
    showRollInvincableEffect)
DESCRIBE(M::Ostrel)

namespace M {

namespace {

text::Records<GlobalInfo> rules("rules", 1); // all definitions `rules NAME ...`
const bool isForgotten = OnFreshStart([] {
    Ostrel::config = nullptr;
    Ostrel::gameRunning = false;
});

}

/// Copies the rules for this battle. Until StartFight is called, nobody can act.
void Ostrel::OnCreate()
{
    if (!CheckInstance())
        return;
    const Ptr<const GlobalInfo> written = rules.Find("Battle");
    config = written ? New<GlobalInfo>(*written) : New<GlobalInfo>();
    config->lockInputs = config->lockMovements = true;
    if (config->fps >= 1)
        speed_ = world.clock.Scale(*this, config->gameSpeed);
}

void Ostrel::OnDestroy()
{
    if (I().Get() == this) {
        config = nullptr;
        gameRunning = false;
    }
    BaseISingleton<Ostrel>::OnDestroy();
}

void Ostrel::StartFight()
{
    config->lockInputs = config->lockMovements = false;
    gameRunning = true;
}

void Ostrel::FireInGameEvent(Battle::Character& sender, InGameEvent event)
{
    if (!event.sender)
        event.sender = sender;
    const std::string type(NameOf(event.eventType));
    MessageBus::SendMessage(ConstUtility::MESSAGEINGAMEEVENT,
        com::Oxbrel::Messages::InGameEventMessage { New<const InGameEvent>(std::move(event)) }, sender, type);
}

void Ostrel::FireCombo(Battle::Character& character, int32_t combo)
{
    MessageBus::SendMessage(ConstUtility::MESSAGECOMBO, ComboMessage { character, combo }, character);
}

void Ostrel::FireResetCombo(Battle::Character& character, int32_t combo)
{
    MessageBus::SendMessage(ConstUtility::MESSAGERESETCOMBO, ComboMessage { character, combo }, character);
}

void Ostrel::FireOnCharacterHit(Ref<Battle::BattleStageObject> hit, Ref<Battle::BattleStageObject> hurt, float hurtValue)
{
    MessageBus::SendMessage(
        ConstUtility::MESSAGECHARACTERHIT, com::Oxbrel::Messages::CharacterOnHitEveneMessage { hit, hurt, hurtValue }, hit);
}

void Ostrel::FireOnCharacterDied(Ref<Battle::BattleStageObject> died, Ref<Battle::BattleStageObject> killer)
{
    MessageBus::SendMessage(ConstUtility::MESSAGECHARACTERDIED, com::Oxbrel::Messages::CharacterDiedEveneMessage { died, killer }, died);
}

void Ostrel::FireOnCharacterDestroy(Battle::BattleStageObject& character, bool byScene)
{
    MessageBus::SendMessage(ConstUtility::MESSAGEONCHARACTERDESTROY, DestroyMessage { character, byScene }, character);
}

void Ostrel::ShakeCam(
    BaseClass::StageObject& owner, const glm::vec3& position, float distance, Enums::ShakeType shakeType, float shakeDensity, float time)
{
    if (Battle::InGameCameraManager::IsValid())
        Battle::InGameCameraManager::I()->ShakeNear(owner, position, distance, shakeType, shakeDensity, time);
}

}
