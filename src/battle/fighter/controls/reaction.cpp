#include "battle/actors/hits/hitboxesscript.h"
#include "battle/fighter/character.h"
#include "battle/fighter/controls/reception.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "platform/vectors.h"

using M::Enums::BasicMoveReference, M::Enums::HitStrengh, M::Enums::HitType, M::Enums::PossibleStates, M::Enums::Sizes, M::Enums::SubStates;

namespace M {

/// Reduction for each hit of a combo, indexed by Enums::Sizes: seconds of stun, and share of the upward force.
static constexpr float stunLoss[] { 0, -0.01f, -0.02f, -0.04f, 0 }, juggleLoss[] { 0, -0.04f, -0.1f, -0.3f, 0 };

/// Selects the animation that shows the reaction. `missing` names it in the error message if the fighter doesn't have it.
void Reception::Call(const BasicMoveInfo& move, std::string_view missing)
{
    if (!move.Exists())
        spdlog::error("({}) {} animation not found! Make sure you have it set on Character -> Basic Moves -> Hit Reactions",
            info_.characterName, missing);
    move_ = &move;
    if (move.invincible && fighter_.Physics()->IsGrounded())
        fighter_.HitBoxes()->HideHitBoxes(true);
}

/// Counts how often in a row the fighter has crumpled.
void Reception::CountCrumple()
{
    if (!hit_.resetCrumples)
        ++fighter_.consecutiveCrumple;
}

void Reception::ChooseReaction()
{
    const bool isCrumple = hit_.hitStrength == HitStrengh::Crumple;
    const HitBox* struck = fighter_.HitBoxes()->GetStrokeHitBox();
    if (!fighter_.Physics()->IsGrounded()) {
        isSentUp_ = true;
        Call(isCrumple && basic_.getHitKnockBack.Exists() ? basic_.getHitKnockBack : basic_.getHitAir, "Air Juggle");
    } else if (isCrumple) {
        Call(basic_.getHitCrumple.Exists() ? basic_.getHitCrumple : basic_.getHitKnockBack, "Crumple");
        CountCrumple();
    } else if (hit_.hitType == HitType::Launcher) {
        isSentUp_ = true;
        Call(basic_.getHitAir, "Air Juggle");
    } else if (hit_.hitType == HitType::KnockBack) {
        isSentUp_ = true;
        Call(basic_.getHitKnockBack.Exists() ? basic_.getHitKnockBack : basic_.getHitAir, "Air Juggle & Knock Back");
    } else if (hit_.hitType == HitType::HighKnockdown) {
        isKnockedDown_ = true;
        Call(basic_.getHitHighKnockdown, "Standing High Hit [Knockdown]");
    } else if (hit_.hitType == HitType::MidKnockdown) {
        isKnockedDown_ = true;
        Call(basic_.getHitMidKnockdown, "Standing Mid Hit [Knockdown]");
    } else if (hit_.hitType == HitType::Sweep) {
        isKnockedDown_ = true;
        Call(basic_.getHitSweep, "Sweep [Knockdown]");
    } else if (fighter_.currentState == PossibleStates::Crouch) {
        Call(basic_.getHitCrouching, "Crouching Hit");
    } else if (struck && struck->type == Enums::HitBoxType::low && basic_.getHitLow.Exists()) {
        Call(basic_.getHitLow, "Standing Low Hit");
    } else {
        Call(basic_.getHitHigh, "Standing High Hit");
    }
    fighter_.currentHitAnimation = ControlsScript::GetHitAnimation(*move_, hit_.hitStrength);

    fighter_.Physics()->overrideStunAnimation = BasicMoveReference::None;
    if (!hit_.overrideHitAnimation)
        return;
    if (const BasicMoveInfo* other = fighter_.MoveSet()->GetBasicAnimationInfo(hit_.newHitAnimation)) {
        move_ = other;
        fighter_.currentHitAnimation = ControlsScript::GetHitAnimation(*other, hit_.hitStrength);
        fighter_.Physics()->overrideStunAnimation = other->reference;
    } else {
        spdlog::warn("({}) {} animation not found! Override not applied.", info_.characterName, fighter_.currentHitAnimation);
    }
}

/// Returns how long the hit stuns, which also depends on the number of hits in the combo.
float Reception::StunSeconds()
{
    const GlobalInfo& config = *Ostrel::config;
    const float least = config.comboOptions.minHitStun, fps = float(config.fps);
    float seconds;
    if (hit_.hitStunType == Enums::HitStunType::Seconds) {
        if (hit_.hitStunOnHit <= 0)
            hit_.hitStunOnHit = 0.5f;
        seconds = std::max(hit_.hitStunOnHit, least);
    } else {
        const bool isAdvantage = hit_.hitStunType == Enums::HitStunType::FrameAdvantage;
        int32_t frames = std::max(1, isAdvantage ? hit_.frameAdvantageOnHit + data_.framesLeft : int32_t(hit_.hitStunOnHit));
        if (float(frames) / fps < least)
            frames = int32_t(least * fps);
        seconds = float(frames) / fps;
    }
    if (!hit_.resetPreviousHitStun)
        seconds += float(fighter_.comboHits) * stunLoss[size_t(config.comboOptions.hitStunDeterioration)];
    return std::max(seconds, fighter_.deltaTime); // at least one step, as a stun of 0 seconds would never end
}

bool Reception::Rise(float& push, bool isThrown)
{
    const ComboOptions& combo = Ostrel::config->comboOptions;
    const PhysicsScript& physics = *fighter_.Physics();
    const float own = hit_.realPushForce.y;
    push = isThrown ? 1 : own;
    if (push <= 0 && (isKnockedDown_ || isThrown || !fighter_.isDead))
        return false;
    const float up = physics.GetPossibleAirTime(push).up;
    // A flight lower than 0.2 metres doesn't count as being in the air.
    const bool isInAir = !physics.IsGrounded() || (up > 0 && std::abs(physics.actorController->Gravity.y * up * up / 2) >= 0.2f);
    if (!isInAir) {
        push += combo.minPushForce;
        return true;
    }
    if (combo.airJuggleDeteriorationType == AirJuggleDeteriorationType::ComboHits)
        fighter_.airJuggleHits = fighter_.comboHits - 1;
    const Sizes size = hit_.airJuggleDeterioration ? combo.airJuggleDeterioration : Sizes::None;
    if (size != Sizes::Custom)
        push = own + own * float(fighter_.airJuggleHits) * juggleLoss[size_t(size)];
    push = std::max(push, combo.minPushForce);
    ++fighter_.airJuggleHits;
    return true;
}

float Reception::Stun()
{
    fighter_.currentSubState = SubStates::Stunned;
    fighter_.airRecoveryType = hit_.overrideAirRecoveryType ? hit_.newAirRecoveryType : Ostrel::config->comboOptions.airRecoveryType;
    return stunFactor_ * StunSeconds();
}

bool Reception::IsThrown() const { return fighter_.consecutiveCrumple > Ostrel::config->comboOptions.maxConsecutiveCrumple; }

const BasicMoveInfo* Reception::StandingDeath() const
{
    return fighter_.isDead && fighter_.Physics()->IsGrounded() && basic_.diedFromStanding.Exists() ? &basic_.diedFromStanding : nullptr;
}

bool Reception::RecoversAtOnce() const { return fighter_.airRecoveryType == Enums::AirRecoveryType::CantMove && hit_.instantAirRecovery; }

/// Lets the fighter fly, stagger or die, as the hit requires.
void Reception::React()
{
    ChooseReaction();
    const ComboOptions& combo = Ostrel::config->comboOptions;
    float stun = Stun(), push = 0;
    const bool isThrown = IsThrown(), rises = Rise(push, isThrown);
    const BasicMoveInfo* death = rises && push <= 0 ? StandingDeath() : nullptr;
    if (info_.physics.fixJuggleWeight) {
        if (hit_.overrideJuggleWeight)
            fighter_.Physics()->ApplyNewWeight(hit_.newJuggleWeight);
        else if (combo.fixJuggleWeight)
            fighter_.Physics()->ApplyNewWeight(combo.juggleWeight);
    }
    bool isLaunched = isThrown || isSentUp_;
    if (fighter_.isDead) {
        fighter_.BeginDeath(attacker_, wasDead_);
        stun = forever;
        if (push <= 0 && !death) { // without an animation of dying on the ground, it dies in the air
            push = combo.minPushForce * 1.5f;
            isLaunched = true;
        }
    }
    if (isLaunched && RecoversAtOnce())
        stun = instant;
    if (!death && push > 0 && (isLaunched || fighter_.airRecoveryType == Enums::AirRecoveryType::DontRecover))
        Fly(push, stun);
    else
        Stagger(death, push, stun);
}

/// Returns the length of the reaction's animation in seconds.
float Reception::Length() const { return fighter_.MoveSet()->GetAnimationLengh(fighter_.currentHitAnimation); }

void Reception::Push(const glm::vec3& force, bool stopsXZ, bool stopsY)
{
    fighter_.Physics()->ResetForces(stopsXZ, stopsY);
    fighter_.Physics()->AddForce(force);
}

/// Pushes the fighter horizontally as the hit defines, and upwards with the force `up`.
void Reception::Push(float up)
{
    const float upwards = up < 0 && fighter_.Physics()->IsGrounded() ? 0 : up;
    Push({ hit_.realPushForce.x, upwards, hit_.realPushForce.z }, hit_.resetPreviousXZPush, hit_.resetPreviousYPush);
}

void Reception::Play(const BasicMoveInfo& move, float speed, bool isShare) const
{
    BasicPlay how { .clipName = fighter_.currentHitAnimation, .replay = Ostrel::config->hitOptions.resetAnimationOnHit };
    if (hit_.overrideHitAnimationBlend)
        how.blendingTime = hit_.newHitBlendingIn;
    if (speed > 0) {
        how.autoSpeed = isShare ? BasicPlay::Speed::SetNormalized : BasicPlay::Speed::Set;
        how.speed = speed;
    }
    fighter_.PlayBasicMove(move, how);
}

/// Chooses the animation for a fighter whom the hit sends into the air.
const BasicMoveInfo& Reception::ChooseFlight()
{
    PhysicsScript& physics = *fighter_.Physics();
    const BasicMoveInfo* move = nullptr;
    const auto choose = [&](const BasicMoveInfo& chosen) {
        move = &chosen;
        fighter_.currentHitAnimation = ControlsScript::GetHitAnimation(chosen, hit_.hitStrength);
    };
    if (!basic_.getHitAir.Exists()) {
        spdlog::error("Get Hit Air animation not found! Make sure you have it set on Character -> Basic Moves -> Get Hit Air");
        if (fighter_.isDead && (basic_.diedFromAirHit.Exists() || basic_.diedFromStanding.Exists()))
            choose(basic_.diedFromAirHit.Exists() ? basic_.diedFromAirHit : basic_.diedFromStanding);
    }
    if (basic_.getHitAir.invincible)
        fighter_.HitBoxes()->HideHitBoxes(true);
    const BasicMoveReference other = physics.overrideStunAnimation;
    if (other == BasicMoveReference::HitAirJuggle || other == BasicMoveReference::HitKnockBack)
        choose(*fighter_.MoveSet()->GetBasicAnimationInfo(other));
    else
        physics.overrideStunAnimation = BasicMoveReference::None;
    if (basic_.getHitKnockBack.Exists() && glm::length(vectors::Flat(hit_.realPushForce)) > Ostrel::config->comboOptions.knockBackMinForce)
        choose(basic_.getHitKnockBack);
    else if (basic_.getHitAir.Exists())
        choose(basic_.getHitAir);
    return move ? *move : *move_;
}

/// Sends the fighter into the air, with an animation that lasts as long as the flight.
void Reception::Fly(float push, float stun)
{
    Push(push);
    const BasicMoveInfo& move = ChooseFlight();
    fighter_.KillCurrentMove();
    const PhysicsScript::AirTime flight = fighter_.Physics()->GetPossibleAirTime(push);
    if (move.autoSpeed && flight.whole > 0) {
        const bool dontRecover = fighter_.airRecoveryType == Enums::AirRecoveryType::DontRecover;
        fighter_.stunTime2 = stun > flight.whole || dontRecover ? flight.whole : stun;
        const bool isJuggle = &move == &basic_.getHitAir && basic_.fallingFromAirHit.Exists();
        Play(move, Length() / (isJuggle && flight.up > 0.05f ? flight.up : flight.whole), isJuggle);
    } else {
        Play(move);
    }
    fighter_.stunTime1 = std::max(fighter_.stunTime1, stun);
}

/// Plays the reaction of a fighter that stays on the ground: staggering, falling down or dying.
void Reception::Stagger(const BasicMoveInfo* death, float push, float stun)
{
    fighter_.KillCurrentMove(); // must come first, as ending a move lets a lying fighter stand
    const KnockDownOptions& down = Ostrel::config->knockDownOptions;
    const auto fall = [this](const BasicMoveInfo& move, const SubKnockdownOptions& options) {
        Push({ options.predefinedPushForce.x, options.predefinedPushForce.y, 0 }, /*stopsXZ=*/true, /*stopsY=*/true);
        fighter_.currentState = PossibleStates::Down;
        return Length() / std::max(std::abs(move.animationSpeed), 0.01f) + options.knockedOutTime + options.standUpTime;
    };
    fighter_.hitAnimationSpeed = 0;
    float lying = 0;
    if (death) {
        fighter_.hitAnimationSpeed = 1;
        fighter_.currentHitAnimation = death->name;
        Push(push);
        stun = forever;
        move_ = death;
    } else if (hit_.hitType == HitType::Sweep) {
        lying = fall(basic_.getHitSweep, down.sweep);
    } else if (hit_.hitType == HitType::MidKnockdown) {
        lying = fall(basic_.getHitMidKnockdown, down.highLow);
    } else if (hit_.hitType == HitType::HighKnockdown) {
        lying = fall(basic_.getHitHighKnockdown, down.high);
    } else if (hit_.hitStrength == HitStrengh::Crumple) {
        lying = down.crumple.standUpTime;
    } else {
        // A dead fighter is stunned forever, so its clip plays at normal speed. The body is removed when the clip has ended.
        fighter_.hitAnimationSpeed
            = fighter_.isDead ? 1 : Length() / std::max(hit_.overrideHitAnimationSpeed ? hit_.newHitAnimationSpeedTime : stun, 0.01f);
        Push(push);
        if (hit_.overrideHitAcceleration)
            fighter_.hitStunDeceleration = fighter_.hitAnimationSpeed / 3;
    }
    fighter_.stunTime2 = lying;
    fighter_.stunTime1 = std::max(fighter_.stunTime1, stun);
    Play(*move_, move_->autoSpeed ? fighter_.hitAnimationSpeed : 0);
}

}
