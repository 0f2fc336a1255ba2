#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hiteffects.h"
#include "battle/actors/hits/hitrecords.h"
#include "battle/fighter/character.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "core/delayedactions.h"
#include "platform/stage/body.h"

using M::Battle::BattleStageObject;
using M::Enums::HitStunType, M::Enums::HitType, M::Enums::PossibleStates, M::Enums::SubStates;

/// The part of ControlsScript with the conditions under which a hit can strike a fighter, or be blocked or parried, and with what a block
/// or a parry does. Attack::Strike decides which of them happens.
namespace M {

bool ControlsScript::ValidateHit(const Hit& hit)
{
    if (hit.hitConfirmType == Enums::HitConfirmType::HelpOrBuff)
        return true; // friends can help a fighter in any state
    const GlobalInfo& config = *Ostrel::config;
    const bool isGrounded = physics_->IsGrounded();
    const bool isPlayer = dynamic_cast<Battle::Player*>(character.Get());
    if (comboHits >= config.comboOptions.maxCombo || (isGrounded ? !hit.groundHit : !hit.airHit)
        || (currentState == PossibleStates::Crouch && !hit.crouchingHit) || (currentSubState == SubStates::Stunned && !hit.stunHit)
        || (currentState == PossibleStates::Down && !hit.downHit && (isPlayer || !config.pveEnemyDownHit))
        || (currentState == PossibleStates::StandUp && !hit.standUpHit && (isPlayer || !config.pveEnemyStandUpHit)))
        return false;
    return moves_->ValidadeBasicMove(hit.opponentConditions, *character) && moves_->ValidateMoveStances(hit.opponentConditions, *character);
}

/// Whether the fighter's pose allows it to block or parry this type of hit: low hits only while crouching, hits from above only while
/// standing.
bool ControlsScript::TestStances(HitType hitType, bool isInAirToo) const
{
    const bool isCrouching = currentState == PossibleStates::Crouch;
    if (hitType == HitType::Low || hitType == HitType::Sweep
            ? !isCrouching
            : isCrouching && (hitType == HitType::Overhead || hitType == HitType::HighKnockdown))
        return false;
    return isInAirToo || physics_->IsGrounded();
}

bool ControlsScript::TestBlockStances(HitType hitType)
{
    const BlockOptions& options = Ostrel::config->blockOptions;
    return options.blockType != Enums::BlockType::None && TestStances(hitType, options.allowAirBlock);
}

bool ControlsScript::TestParryStances(HitType hitType)
{
    const BlockOptions& options = Ostrel::config->blockOptions;
    return options.parryType != Enums::ParryType::None && TestStances(hitType, options.allowAirParry);
}

void ControlsScript::RumqRPC_Highlight(bool isLit)
{
    const Ref<stage::Body> body = object->Find<stage::Body>();
    if (!body || !Ostrel::config)
        return;
    body->flash = isLit ? 1 : 0;
    body->flashColor = isLit ? glm::vec3(Ostrel::config->blockOptions.parryColor) : stage::Body::white;
}

void ControlsScript::HighlightOn(bool isLit) { character->Everywhere(*this, &ControlsScript::RumqRPC_Highlight, isLit); }

namespace {

/// The clips of a block or a parry, depending on the height of the blow and the fighter's pose.
struct Caught {
    const BasicMoveInfo &high, &low, &crouching, &air;
    bool isParry;
};

/// Chooses the animation for a blocked or parried hit.
const BasicMoveInfo& Choose(const ControlsScript& fighter, const Caught& moves)
{
    const HitBox* struck = fighter.HitBoxes()->GetStrokeHitBox();
    const bool isStanding = fighter.currentState == PossibleStates::Stand;
    if (isStanding && struck && struck->type == Enums::HitBoxType::low && moves.low.Exists())
        return moves.low;
    struct Place {
        const BasicMoveInfo& move;
        const char *name, *setting;
    };
    const Place place = fighter.currentState == PossibleStates::Crouch ? Place { moves.crouching, "Crouching", "Crouching" }
        : isStanding || fighter.Physics()->IsGrounded()                ? Place { moves.high, "High", "Standing" }
                                                                       : Place { moves.air, "Air", "Air" };
    constexpr std::string_view missing = "animation not found! Make sure you have it set on Character -> Basic Moves";
    if (!place.move.Exists() && moves.isParry)
        spdlog::error("Parry {} {} -> Parry Animations -> {}", place.name, missing, place.setting);
    else if (!place.move.Exists())
        spdlog::error("Blocking {} Hit {} -> Blocking Animations", place.name, missing);
    return place.move;
}

/// Returns how long a blocked or parried hit stuns the fighter. `share` is 1 for blocks; parries use a part of that time.
float Seconds(const Hit& hit, int32_t framesLeft, float share)
{
    const float fps = float(Ostrel::config->fps);
    switch (hit.hitStunType) {
    case HitStunType::FrameAdvantage: return float(std::max(1, int32_t(float(framesLeft + hit.frameAdvantageOnBlock) * share))) / fps;
    case HitStunType::Frames: return float(std::max(1, int32_t(float(int32_t(hit.hitStunOnBlock)) * share))) / fps;
    default: return hit.hitStunOnBlock * share;
    }
}

/// Plays sound, effect and camera shake of a blocked or parried hit.
void ShowCaught(BattleStageObject& attacker, Battle::Character& own, const HitData& data, const HitTypeOptions& options)
{
    Battle::BattleUtility::PlayHitEffectSound(own, options);
    Battle::BattleUtility::CreateHitEffect(attacker, own, *data.hit, data.points, options, /*isOwnPlace=*/true);
    if (options.shakeCameraOnHit)
        Battle::BattleUtility::HitEffectShakeCamera(attacker, own, options);
}

/// Begins the pause before this hit may strike the fighter again, and cancels its previous movement if the hit says so.
void EndCaught(ControlsScript& fighter, Hit& hit, const HitTypeOptions& options)
{
    hit.hitScenodeInfo->Space(hit, *fighter.character);
    const float space = Battle::BattleUtility::GetSpaceBetweenHits(hit.spaceBetweenHits, hit.customSpaceBetweenHits);
    const float freezing = fighter.GetHitFreezingTime(hit.hitStrength);
    Common::DelayActionManager::I()->DelayAction(
        Action<>(*fighter.HitBoxes(), &HitBoxesScript::ResetHit), space * (options.autoHitStop ? freezing : options.hitStop));
    fighter.Physics()->ResetForces(hit.resetPreviousXZPush, hit.resetPreviousYPush);
}

}

void ControlsScript::GetHitBlocking(Ref<BaseClass::StageObject> from, const HitData& data)
{
    auto* attacker = dynamic_cast<BattleStageObject*>(from.Get());
    if (!attacker || !data.hit || !character->isActivated() || isInvincable())
        return;
    Hit& hit = *data.hit;
    if (hit.damageValue.damageOnBlock >= character->CurrentLifePoints())
        return GetHit(from, data);
    DamageMe(hit.damageValue.damageOnBlock);
    blockStunned = true;
    currentSubState = SubStates::Blocking;
    hitStunDeceleration = -9999; // the animation doesn't slow down
    const float stun = std::max(Seconds(hit, data.framesLeft, 1), deltaTime);
    const HitTypeOptions& options = Ostrel::config->blockOptions.blockHitEffects;
    ShowCaught(*attacker, *character, data, options);
    const BasicMoves& basic = *moves_->basicMoves;
    const BasicMoveInfo& move
        = Choose(*this, { basic.blockingHighHit, basic.blockingLowHit, basic.blockingCrouchingHit, basic.blockingAirHit, false });
    currentHitAnimation = GetHitAnimation(move, hit.hitStrength);
    stunTime1 = std::max(stunTime1, stun);
    hitAnimationSpeed = moves_->GetAnimationLengh(currentHitAnimation)
        / std::max(hit.overrideHitAnimationSpeed ? hit.newHitAnimationSpeedTime : stun, 0.01f);
    PlayBasicMove(move,
        { .clipName = currentHitAnimation,
            .autoSpeed = move.autoSpeed ? BasicPlay::Speed::Set : BasicPlay::Speed::Keep,
            .speed = hitAnimationSpeed });
    if (hit.overrideHitAcceleration)
        hitStunDeceleration = hitAnimationSpeed / 3;
    EndCaught(*this, hit, options);
}

void ControlsScript::GetHitParry(Ref<BaseClass::StageObject> from, const HitData& data)
{
    auto* attacker = dynamic_cast<BattleStageObject*>(from.Get());
    if (!attacker || !data.hit || !character->isActivated() || isInvincable())
        return;
    Hit& hit = *data.hit;
    const BlockOptions& rules = Ostrel::config->blockOptions;
    InGameEvent event;
    event.stringParameter = "GetHitParry";
    Ostrel::FireInGameEvent(*character, event);
    currentSubState = SubStates::Blocking;
    blockStunned = true;
    if (!rules.easyParry)
        potentialParry = 0;
    if (rules.resetButtonSequence)
        moves_->ClearLastButtonSequence();
    const float stun = std::max(deltaTime,
        rules.parryStunType == Enums::ParryStunType::Fixed ? float(rules.parryStunFrames) / float(Ostrel::config->fps)
                                                           : Seconds(hit, data.framesLeft, float(rules.parryStunFrames) / 100));
    ShowCaught(*attacker, *character, data, rules.parryHitEffects);
    const BasicMoves& basic = *moves_->basicMoves;
    const BasicMoveInfo& move = Choose(*this, { basic.parryHigh, basic.parryLow, basic.parryCrouching, basic.parryAir, true });
    currentHitAnimation = GetHitAnimation(move, hit.hitStrength);
    stunTime1 = std::max(stunTime1, stun);
    KillCurrentMove();
    PlayBasicMove(move,
        { .clipName = currentHitAnimation,
            .autoSpeed = move.autoSpeed ? BasicPlay::Speed::Set : BasicPlay::Speed::Keep,
            .speed = moves_->GetAnimationLengh(currentHitAnimation) / stun });
    if (rules.highlightWhenParry) {
        HighlightOn(true);
        Common::DelayActionManager::I()->DelayAction(Action<>(*this, &ControlsScript::HighlightOff), 0.2f);
    }
    EndCaught(*this, hit, rules.parryHitEffects);
}

}
