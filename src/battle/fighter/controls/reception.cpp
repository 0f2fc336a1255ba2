#include "battle/fighter/controls/reception.h"

#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hiteffects.h"
#include "battle/actors/hits/hitrecords.h"
#include "battle/buffs/kinds/kind.h"
#include "battle/fighter/character.h"
#include "battle/fighter/characterbattledata.h"
#include "battle/fighter/moves/messages.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "core/delayedactions.h"
#include "core/messagebus.h"
#include "data/fights/fightrolevo.h"
#include "data/fights/skilldata.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "platform/vectors.h"

using M::Battle::BattleStageObject, M::Battle::BattleUtility::GetSpaceBetweenHits;
using M::Enums::HitStrengh, M::Enums::PossibleStates;

namespace M {

namespace {

/// Reduction of damage for each hit of a combo, indexed by Enums::Sizes.
constexpr float damageLoss[] { 0, -0.1f, -0.2f, -0.4f, 0 };

/// Returns the effects and the freezing time for hits of this strength.
const HitTypeOptions& OptionsOf(HitStrengh strength)
{
    const HitOptions& options = Ostrel::config->hitOptions;
    const HitTypeOptions* const byStrength[] { &options.weakHit, &options.mediumHit, &options.heavyHit, &options.crumpleHit,
        &options.customHit1, &options.customHit2, &options.customHit3 };
    return *byStrength[std::clamp(int32_t(strength), 0, 6)];
}

}

std::string ControlsScript::GetHitAnimation(const BasicMoveInfo& move, HitStrengh strength)
{
    static constexpr int32_t clips[] { 1, 2, 3, 1, 4, 5, 6 }; // number of the clip for each strength
    return MoveSetScript::GetAnimationString(move, clips[std::clamp(int32_t(strength), 0, 6)]);
}

/// Returns the length of the hit stop in seconds for hits of this strength; 0 for custom strengths.
float ControlsScript::GetHitFreezingTime(HitStrengh strength) const
{
    return strength > HitStrengh::Crumple ? 0 : OptionsOf(strength).freezingTime;
}

bool ControlsScript::DamageMe(float damage, bool doesntKill)
{
    const float life = character->CurrentLifePoints();
    if (life <= 0)
        return true;
    const float left = doesntKill && damage >= life ? 1 : life - damage;
    character->CurrentLifePoints(std::max(left, 0.f));
    return left <= 0;
}

void ControlsScript::GetHit(Ref<BaseClass::StageObject> from, const HitData& data)
{
    if (auto* attacker = dynamic_cast<BattleStageObject*>(from.Get()); attacker && data.hit)
        Reception(*this, *attacker, data).Take();
}

Reception::Reception(ControlsScript& fighter, BattleStageObject& attacker, const HitData& data)
    : fighter_(fighter)
    , character_(*fighter.character)
    , attacker_(attacker)
    , info_(fighter.Info())
    , data_(data)
    , hit_(*data.hit)
    , basic_(*fighter.MoveSet()->basicMoves)
    , wasDead_(fighter.isDead)
    , options_(hit_.overrideHitEffects ? &hit_.hitEffects : &OptionsOf(hit_.hitStrength))
    , running_(fighter.currentMove)
{
}

void Reception::Take()
{
    const bool isHelp = hit_.hitConfirmType == Enums::HitConfirmType::HelpOrBuff;
    if (!character_.isActivated() || (!isHelp && IsInvincible()))
        return;
    fighter_.hitStunDeceleration = -9999; // the animation of the reaction doesn't slow down
    fighter_.currentHit = data_.hit;
    TakeSkillDamage();
    if (!isHelp && IsCountered())
        return;
    PullToAttacker();
    if (hit_.resetCrumples)
        fighter_.consecutiveCrumple = 0;
    if (!isHelp)
        return Hurt();
    Battle::BattleUtility::CreateHitEffect(attacker_, character_, hit_, data_.points, *options_, /*isOwnPlace=*/true);
    Battle::BattleUtility::PlayHitEffectSound(character_, *options_);
    AddBuffs();
    hit_.hitScenodeInfo->Space(hit_, character_);
}

void Reception::TakeSkillDamage()
{
    DamageValue& value = hit_.damageValue;
    const Ptr<SkillData> skill = hit_.currentMoveInfo ? hit_.currentMoveInfo->skillData : nullptr;
    if (value.user_Skill_Damage || !skill || !skill->us)
        return;
    const User_skill::Damages& damages = skill->us->DamageDic();
    const Ptr<User_skill_damage>* row = damages.Find(value.damageId);
    if (value.damageId < 0 && damages.begin() != damages.end()) // the move names no row, so the skill's first one is taken
        row = &damages.begin()->second;
    if (row) {
        value.user_Skill_Damage = *row;
        value.UpdateData();
    } else {
        value.atkType = skill->us->AtkType();
    }
}

/// Whether a hit counts as heavy regardless of its strength, because it belongs to a skill or a charged attack.
static bool IsEffort(const Hit& hit)
{
    const std::string mode = hit.currentMoveInfo ? hit.currentMoveInfo->moveMode : "";
    return mode.starts_with("Skill") || mode == ConstUtility::MOVEFORCE || mode == ConstUtility::MOVEWEAPONSKILL || mode == "Ultimate";
}

bool Reception::IsCountered()
{
    if (!running_)
        return false;
    const HitBox* struck = fighter_.HitBoxes()->GetStrokeHitBox();
    const auto isOf = [this](Enums::HitStrengh strength) {
        return strength == hit_.hitStrength || (strength == Enums::HitStrengh::Heavy && IsEffort(hit_));
    };
    for (FrameLink& link : running_->frameLinks) {
        if (link.linkType != Enums::LinkType::CounterMove || !link.IsOpen(running_->currentFrame))
            continue;
        if (link.ignoreOldShots && hit_.currentMoveInfo && hit_.currentMoveInfo->begunAt < running_->begunAt)
            continue;
        const bool matches = link.counterMoveType == Enums::CounterMoveType::SpecificMove
            ? link.counterMoveFilterName == running_->moveName
            : (link.anyHitStrength || isOf(link.hitStrength)) && (link.anyStrokeHitBox || (struck && link.hitBoxType == struck->type))
                && (link.anyHitType || link.hitType == hit_.hitType);
        if (!matches)
            continue;
        link.counterCancelable = true;
        running_->cancelable(true);
        if (link.disableHitImpact)
            return true;
    }
    return false;
}

/// If the hit pulls the fighter, begins to move it to the attacker.
void Reception::PullToAttacker()
{
    const PullIn* pull = hit_.pullEnemyIn.get();
    if (pull && character_.IsLockPullInOwner(&hit_)) // another attack is already pulling the fighter
        return;
    fighter_.activePullIn = nullptr;
    if (!pull || pull->enemyBodyPart == Enums::BodyPart::none || pull->characterBodyPart == Enums::BodyPart::none)
        return;
    const glm::vec3 own = fighter_.HitBoxes()->GetPosition(pull->enemyBodyPart);
    if (own == ConstUtility::Vector3Null)
        return;
    const auto way = New<PullIn>();
    way->position = character_.transform->WorldPosition() + attacker_.GetPosition(pull->characterBodyPart) - own;
    way->speed = pull->speed;
    way->targetDistance = pull->targetDistance;
    way->forceStand = pull->forceStand;
    if (pull->forceStand) {
        fighter_.Physics()->ForceGrounded();
        way->position.y = character_.transform->WorldPosition().y;
    }
    fighter_.activePullIn = way;
    character_.LockPullIn(&hit_);
}

/// Gives the fighter the buffs with which the attacker's skill affects those whom it hits.
void Reception::AddBuffs()
{
    const Ptr<SkillData> skill = hit_.currentMoveInfo ? hit_.currentMoveInfo->skillData : nullptr;
    if (!skill || !skill->us)
        return;
    for (const int32_t id : hit_.damageValue.BuffIds()) {
        const auto& buffs = skill->us->UserSkillBuffs();
        const auto buff
            = std::ranges::find(buffs, id, [](const auto& each) { return each->BaseSkillBuff() ? each->BaseSkillBuff()->id : 0; });
        if (buff != buffs.end())
            character_.buff->AddBuff(Buff::SourceType::Hit, **buff);
    }
}

/// Returns the place at which the damage number appears: the head or, if the figure has none, the point that was struck.
glm::vec3 Reception::HeadOrHit() const
{
    const glm::vec3 head = fighter_.HitBoxes()->GetPosition(Enums::BodyPart::head);
    constexpr size_t struckPart = 1; // see HitData::points
    if (head != ConstUtility::Vector3Null)
        return head;
    return data_.points.size() > struckPart ? data_.points[struckPart] : character_.centerPosition();
}

void Reception::Hurt()
{
    const bool hadPoise = info_.currentHitRecover() > 0;
    const float lifeBefore = character_.CurrentLifePoints();
    TellBuffsBefore();
    const Battle::DamageResult result = Calculate();
    if (result.miss)
        return Miss(result.damage);

    const bool isPoised = TakePoise(result, hadPoise);
    const float damage = damageFactor_ * Deteriorated(hit_.currentDamageOnHit);
    CountCombo(damage);
    const float lost = TakeLife(damage, lifeBefore);
    Ostrel::FireOnCharacterHit(attacker_, character_, damage);
    if (damage > 0) {
        Score();
        AddBuffs();
    }
    ShowNumber(damage, lost);
    info_.lastDamageValue = damage;
    if (attacker_.characterInfo)
        fighter_.OnGetHit(*attacker_.characterInfo, info_);
    hit_.hitScenodeInfo->Space(hit_, character_);

    const MoveInfo* now = fighter_.currentMove.get();
    const bool isOpen = MoveInfo::IsInCancelableFrame(now) || !now->hitAnimationOverride;
    if ((!isPoised && !isArmoured_ && isOpen) || fighter_.isDead) // dead fighters always react, even if their move would prevent it
        React();
    const float space = GetSpaceBetweenHits(hit_.spaceBetweenHits, hit_.customSpaceBetweenHits);
    Common::DelayActionManager& later = *Common::DelayActionManager::I();
    later.DelayAction(Action<>(*fighter_.HitBoxes(), &HitBoxesScript::ResetHit),
        space * (options_->autoHitStop ? options_->freezingTime : options_->hitStop));
}

void Reception::TellBuffsBefore()
{
    attacker_.buff->ResetHit();
    character_.buff->ResetHit();
    if (hit_.currentMoveInfo && hit_.currentMoveInfo->skillData && hit_.currentMoveInfo->skillData->us)
        hit_.buffSkillType = hit_.currentMoveInfo->skillData->us->Type();
    attacker_.buff->BeforeHitUpdate(attacker_, character_, hit_);
    character_.buff->BeforeHurtUpdate(attacker_, character_, hit_);
}

bool Reception::WearsArmour() const
{
    const Buff::BuffController& own = *character_.buff;
    const int32_t kind = hit_.damageValue.atkType; // 0: physical, 1: magic
    return character_.armored() || (kind == 0 && own.physicalArmor) || (kind == 1 && own.magicArmor);
}

bool Reception::IsArmoured() const
{
    const GlobalInfo& config = *Ostrel::config;
    return WearsArmour() || (config.downArmored && fighter_.currentState == PossibleStates::Down)
        || (config.standUpArmored && fighter_.currentState == PossibleStates::StandUp);
}

Battle::DamageResult Reception::Calculate()
{
    const Buff::BuffController& own = *character_.buff;
    const int32_t kind = hit_.damageValue.atkType;
    const bool isPhysical = kind == 0, isMagic = kind == 1;
    isArmoured_ = IsArmoured();
    isCrit_ = Battle::BattleUtility::CalculateCrit(hit_, character_) && !own.physicalImmunity && !own.magicImmunity;
    hit_.buffCrit = isCrit_;
    hit_.buffMiss = false;
    if (isCrit_)
        attacker_.buff->CritUpdate(attacker_, character_, hit_, fighter_.isDead, 0);
    const Battle::DamageResult result = Battle::BattleUtility::CalculateTheDamage(hit_, character_, isCrit_);
    if (!result.miss) {
        isImmune_ = (isPhysical && own.physicalImmunity) || (isMagic && own.magicImmunity);
        hit_.currentDamageOnHit = isImmune_ ? 0 : result.damage;
    }
    return result;
}

/// Reports a hit that has missed: to the buffs of both fighters, and on the screen.
void Reception::Miss(float damage)
{
    attacker_.buff->AfterHitUpdate(attacker_, character_, hit_, fighter_.isDead, damage);
    character_.buff->HurtUpdate(attacker_, character_, hit_, fighter_.isDead, damage);
    MessageBus::SendMessage(
        ConstUtility::MESSAGEHITNUMBER, com::Oxbrel::Messages::HitNumberMessage { .miss = true, .crit = isCrit_, .position = HeadOrHit() });
}

bool Reception::TakePoise(const Battle::DamageResult& result, bool hadPoise)
{
    const float attackersOwn = attacker_.characterInfo ? attacker_.characterInfo->currentHitRecoverAttack : 0;
    info_.currentHitRecover(info_.currentHitRecover() - (result.hitRecover < 0 ? attackersOwn : float(result.hitRecover)));
    const bool isPoised = info_.currentHitRecover() > 0;
    if (isPoised || ArmourHolds())
        character_.WhiteShine();
    else
        character_.RedShine();
    const bool isBroken = hadPoise && !isPoised && info_.useHitRecoverBreakerEffect;
    if (isBroken)
        options_ = &info_.hitRecoverBreakerEffect;
    TestArmour(isPoised);
    ShowEffect(!isBroken);
    return isPoised;
}

void Reception::ShowEffect(bool isWhereHitSays)
{
    Battle::BattleUtility::CreateHitEffect(attacker_, character_, hit_, data_.points, *options_, isWhereHitSays);
    Battle::BattleUtility::PlayHitEffectSound(character_, *options_);
    if (options_->shakeCameraOnHit)
        Battle::BattleUtility::HitEffectShakeCamera(attacker_, character_, *options_);
    if (options_->shakeCharacterOnHit && !character_.isBuilding)
        Jolt();
}

/// Throws the figure back, the farther the harder the blow and the lighter the fighter. The weapon of an attacker who is near, and still
/// strikes, stops in it for a moment.
void Reception::Jolt()
{
    constexpr float weakest = 0.22f, perSecond = 2.4f, usual = 70, near = 4;
    const glm::vec3 way = vectors::Flat(character_.transform->WorldPosition() - attacker_.transform->WorldPosition());
    const float strength = (weakest + perSecond * options_->freezingTime) * std::clamp(usual / character_.weight(), 0.3f, 1.2f);
    character_.Jolt(vectors::Direction(way) * strength);
    auto* striker = dynamic_cast<Battle::Character*>(&attacker_);
    if (striker && glm::length(way) < near && striker->currentMove().get() == hit_.currentMoveInfo)
        striker->Halt(options_->freezingTime);
}

bool Reception::IsOfSkill() const { return hit_.currentMoveInfo && hit_.currentMoveInfo->isSkill(); }

/// Counts the hit in the fighter's and the attacker's combo. For the attacker, a hit of a skill counts each time that it strikes, and any
/// other hit only once.
void Reception::CountCombo(float damage)
{
    fighter_.lastComboHitTime = ControlsScript::resetComboHitTime;
    ++fighter_.comboHits;
    fighter_.comboDamage += damage;
    fighter_.comboHitDamage = damage;
    if (hit_.isSetCombo && !IsOfSkill())
        return;
    hit_.isSetCombo = true;
    attacker_.comboAttack(attacker_.comboAttack() + 1);
    attacker_.buff->ComboUpdate(attacker_, character_);
    if (auto* hero = dynamic_cast<Battle::Character*>(&attacker_))
        Ostrel::FireCombo(*hero, attacker_.comboAttack());
}

void Reception::Reward()
{
    const Ptr<MoveInfo> move = attacker_.currentMove();
    if (!move)
        return;
    attacker_.AddGauge(float(attacker_.GetMoveGaugeKill(move->gaugeGainOnKill)));
    attacker_.AddRage(float(move->rageOnKill));
}

float Reception::TakeLife(float damage, float before)
{
    const bool wasDead = fighter_.isDead;
    fighter_.isDead = fighter_.DamageMe(damage, hit_.doesntKill);
    const float lost = before - character_.CurrentLifePoints();
    attacker_.buff->AfterHitUpdate(attacker_, character_, hit_, fighter_.isDead, lost);
    character_.buff->HurtUpdate(attacker_, character_, hit_, fighter_.isDead, lost); // a buff may prevent the death
    if (lost > 0 && attacker_.buff->suckingBlood > 0)
        Buff::ChangeLife(attacker_, lost * attacker_.buff->suckingBlood);
    hit_.reduceHp += lost;
    if (!wasDead && fighter_.isDead)
        Reward();
    return lost;
}

void Reception::TestArmour(bool isPoised)
{
    const bool isFree = MoveInfo::IsInCancelableFrame(running_.get()), isWorn = ArmourHolds();
    if (!hit_.armorBreaker && !isFree) {
        ArmorOptions& armour = running_->armorOptions;
        const bool absorbs = !isWorn && armour.hitAbsorption >= 1 && armour.IsOpen(running_->currentFrame);
        if (absorbs) {
            --armour.hitAbsorption;
            damageFactor_ = 1 - float(armour.damageAbsorption) * 0.01f;
            isArmoured_ = true;
        }
        if (isWorn || absorbs) {
            if (armour.overrideHitEffects && (isWorn || !isPoised))
                options_ = &armour.hitEffects;
            return;
        }
    }
    if (isPoised || isWorn || isFree || running_->hitAnimationOverride)
        return;
    const CounterHitOptions& counter = Ostrel::config->counterHitOptions;
    const Enums::CurrentFrameData phase = running_->currentFrameData;
    if ((phase == Enums::CurrentFrameData::StartupFrames && counter.startUpFrames)
        || (phase == Enums::CurrentFrameData::ActiveFrames && counter.activeFrames)
        || (phase == Enums::CurrentFrameData::RecoveryFrames && counter.recoveryFrames)) {
        damageFactor_ = 1 + counter.damageIncrease * 0.01f;
        stunFactor_ = 1 + counter.hitStunIncrease * 0.01f;
    }
    fighter_.SetStoredMove(nullptr);
    fighter_.KillCurrentMove();
}

float Reception::Deteriorated(float damage) const
{
    const ComboOptions& combo = Ostrel::config->comboOptions;
    if (hit_.damageValue.damageScaling)
        damage += damage * float(fighter_.comboHits) * damageLoss[size_t(combo.damageDeterioration)];
    return std::max(damage, isImmune_ ? 0 : combo.minDamage);
}

void Reception::CountHurt()
{
    if (info_.characterBattleData)
        info_.characterBattleData->SetHurt(fighter_.isDead, attacker_.fightRoleVo().get());
}

/// Counts a hit that does damage in the statistics and the score, and gives the fighter rage.
void Reception::Score()
{
    CountHurt();
    fighter_.AddRage(info_.rageOnHurt);
    if (!std::exchange(hit_.isSetHitScore, true))
        MessageBus::SendMessage(ConstUtility::MESSAGEHITSCORE, com::Oxbrel::Messages::HitScoreMessage { attacker_, hit_.buffSkillType });
}

/// Shows the damage beside the fighter. A hit without damage shows only if the fighter is immune.
void Reception::ShowNumber(float damage, float lost)
{
    if (damage <= 0 && !isImmune_)
        return;
    MessageBus::SendMessage(ConstUtility::MESSAGEHITNUMBER,
        com::Oxbrel::Messages::HitNumberMessage { .obj = attacker_,
            .hurtObj = character_,
            .hurt = int32_t(damage),
            .lost = lost,
            .crit = isCrit_,
            .isMagic = hit_.damageValue.atkType == 1,
            .position = HeadOrHit() });
}

}
