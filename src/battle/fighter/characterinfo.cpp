#include "battle/fighter/characterinfo.h"

#include "battle/actors/hits/hit.h"
#include "battle/fighter/character.h"
#include "battle/fighter/characterbattledata.h"
#include "data/fights/fightrolevo.h"
#include "data/heroes/records.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "platform/values/numbers.h"
#include "presentation/camera/settings.h"

DESCRIBE(M::HitBox, bodyPart, bone, customPart, type, shape, radius, size, offSet, rotation, collisionType, defaultVisibility)
DESCRIBE(M::PhysicsData, walkForwardSpeed, runForwardSpeed, runToDashTime, dashForwardSpeed, rotateMoveToDir, rotateSpeed, friction_C,
    canCrouch, crouchDelay, standingDelay, useHorizontalAxisFB, useHorizontalAxisLR, canJump, jumpForce, jumpDistance, cumulativeForce,
    multiJumps, fixJuggleWeight, weight, simulatedMass, airResistance_S, airResistance_C, ignoreGravity, jumpDelay, landingDelay,
    groundingStartOffset, groundingDistance, minSlopeAngle, maxSlopeAngle, stepUpSpeed, stepDownSpeed, maxStepHeight, allowPushBack,
    allowOtherPushBack, pushBackWeights, bodyRadius, bodyHeight)
DESCRIBE(M::CharacterInfo, name, look, dataId, characterName, militaryRank, characterDescription, career, camp, gender, portraitTexture,
    hitBoxes, moves, combatStance, physics, lifePoints, attack, defensive, crit, tenacity, armored, hitRecover, hitRecoverAttack,
    hitRecoverTime, maxGaugePoints, maxRagePoint, rageRecover, rageOnHurt, executionTiming, possibleAirMoves, blendingTime,
    landingMinDistanceFromAir, applyRootMotion, canUseInGameEvent, canUseSlowMotionEffect, canUseAlterSceneBackGround,
    canUseCinematicOptions, useHitRecoverBreakerEffect, overrideFalldownEffect, hitRecoverBreakerEffect, FallDownLowEffect,
    FallDownHightEffect, overrideaCameraSetting)

namespace M {

text::Records<CharacterInfo> fighters("fighter", /*order=*/2);

double CharacterInfo::Now() { return TheWorld().clock.StepNow(); }

const Buff::BuffValues& CharacterInfo::Buffs() const
{
    static const Buff::BuffValues neutral;
    return character && character->buff ? *character->buff : neutral;
}

void CharacterInfo::InitCharacterData(Ptr<FightRoleVo> record)
{
    fightRoleVo = std::move(record);
    characterBattleData = New<CharacterBattleData>(fightRoleVo.get());
    if (fightRoleVo)
        return;
    currentLifePoints(lifePoints);
    currentAttack = float(attack);
    currentDefensive = float(defensive);
    currentHitRecover(float(hitRecover));
    lastHitRecoverTime = -1;
    currentHitRecoverAttack = float(hitRecoverAttack);
}

void CharacterInfo::ResetData()
{
    currentLifePoints(LifePoints());
    currentHitRecover(HitRecover());
    currentHitRecoverAttack = float(hitRecoverAttack);
    currentGaugePoints(GaugePoints());
    lastHitRecoverTime = -1;
    currentRagePoint = float(maxRagePoint);
}

// Life

float& CharacterInfo::Life() { return fightRoleVo ? fightRoleVo->hp : life_; }

float CharacterInfo::LifePoints() const { return float(Buffs().maxHp) + (fightRoleVo ? fightRoleVo->maxHp : lifePoints); }
void CharacterInfo::LifePoints(float value) { (fightRoleVo ? fightRoleVo->maxHp : lifePoints) = value; }

float CharacterInfo::currentLifePoints() const
{
    const float shields = character && character->buff ? character->buff->hp() : 0;
    return shields + (fightRoleVo ? fightRoleVo->hp : life_);
}

void CharacterInfo::currentLifePoints(float value)
{
    const float before = currentLifePoints();
    if (!character || value == before)
        return;
    value = std::max(value, 0.f);
    const float shields = character->buff ? character->buff->hp() : 0;
    const float loss = before - value;
    if (loss < 0) {
        Life() = value - shields;
    } else if (shields >= loss) {
        character->buff->DoUpdateHpAdd(loss);
    } else {
        if (shields > 0)
            character->buff->DoUpdateHpAdd(shields);
        Life() = value;
    }
}

// Attack, defence and penetration

namespace {

/// Returns a value changed by buffs, which add an amount and a share of the value.
float Changed(float base, int32_t added, float multiple) { return float(added) + (1 + multiple) * base; }

}

float CharacterInfo::AttackPhy() const { return fightRoleVo ? fightRoleVo->property->pAtk : float(attack); }
float CharacterInfo::AttackMag() const { return fightRoleVo ? fightRoleVo->property->mAtk : float(attack); }
float CharacterInfo::DefensivePhy() const { return fightRoleVo ? fightRoleVo->property->pDef : float(defensive); }
float CharacterInfo::DefensiveMag() const { return fightRoleVo ? fightRoleVo->property->mDef : float(defensive); }
float CharacterInfo::PenPhy() const { return fightRoleVo ? fightRoleVo->property->pArP : 0; }
float CharacterInfo::PenMag() const { return fightRoleVo ? fightRoleVo->property->mArP : 0; }
float CharacterInfo::Crit() const { return fightRoleVo ? fightRoleVo->property->crit : crit; }
float CharacterInfo::Tenacity() const { return fightRoleVo ? fightRoleVo->property->tenacity : tenacity; }

float CharacterInfo::currentAttackPhy() const
{
    const Buff::BuffValues& buffs = Buffs();
    return Changed(fightRoleVo ? AttackPhy() : currentAttack, buffs.atkPhy + buffs.atkPhyTemp, buffs.atkPhyMul + buffs.atkPhyMulTemp);
}

float CharacterInfo::currentAttackMag() const
{
    const Buff::BuffValues& buffs = Buffs();
    return Changed(fightRoleVo ? AttackMag() : currentAttack, buffs.atkMag + buffs.atkMagTemp, buffs.atkMagMul + buffs.atkMagMulTemp);
}

float CharacterInfo::currentDefensivePhy() const
{
    const Buff::BuffValues& buffs = Buffs();
    return Changed(fightRoleVo ? DefensivePhy() : currentDefensive, buffs.defPhy + buffs.defPhyTemp, buffs.defPhyMul + buffs.defPhyMulTemp);
}

float CharacterInfo::currentDefensiveMag() const
{
    const Buff::BuffValues& buffs = Buffs();
    return Changed(fightRoleVo ? DefensiveMag() : currentDefensive, buffs.defMag + buffs.defMagTemp, buffs.defMagMul + buffs.defMagMulTemp);
}

float CharacterInfo::currentPenPhy() const
{
    const Buff::BuffValues& buffs = Buffs();
    return Changed(fightRoleVo ? PenPhy() : currentPen, buffs.penPhy + buffs.penPhyTemp, buffs.penPhyMul + buffs.penPhyMulTemp);
}

float CharacterInfo::currentPenMag() const
{
    const Buff::BuffValues& buffs = Buffs();
    return Changed(fightRoleVo ? PenMag() : currentPen, buffs.penMag + buffs.penMagTemp, buffs.penMagMul + buffs.penMagMulTemp);
}

// Energy

float CharacterInfo::GaugePointOrig() const { return fightRoleVo ? fightRoleVo->maxEnergy : float(maxGaugePoints); }

void CharacterInfo::GaugePointOrig(float value)
{
    if (fightRoleVo)
        fightRoleVo->maxEnergy = value;
    else
        maxGaugePoints = values::ToWhole(value);
}

float CharacterInfo::GaugePoints() const { return Buffs().maxMp + (1 + Buffs().maxMpM) * GaugePointOrig(); }
float CharacterInfo::currentGaugePoints() const { return fightRoleVo ? fightRoleVo->energy : energy_; }
void CharacterInfo::currentGaugePoints(float value) { (fightRoleVo ? fightRoleVo->energy : energy_) = std::min(value, GaugePoints()); }

/// Returns an amount of energy changed by buffs, which add an amount and a share of it.
int32_t CharacterInfo::Gauge(int32_t gauge, int32_t added, float multiple)
{
    return gauge + added + values::ToWhole(multiple * float(gauge));
}

int32_t CharacterInfo::GetMoveGaugeUsage(int32_t gauge) const
{
    const Buff::BuffValues& buffs = Buffs();
    return Gauge(gauge, buffs.gaugeUsage + buffs.gaugeUsageTemp, buffs.gaugeUsageMultiple + buffs.gaugeUsageMultipleTemp);
}

int32_t CharacterInfo::GetMoveGaugeHit(int32_t gauge) const
{
    const Buff::BuffValues& buffs = Buffs();
    return Gauge(gauge, buffs.gaugeHit + buffs.gaugeHitTemp, buffs.gaugeHitMultiple + buffs.gaugeHitMultipleTemp);
}

int32_t CharacterInfo::GetMoveGaugeHurt(int32_t gauge) const
{
    const Buff::BuffValues& buffs = Buffs();
    return Gauge(gauge, buffs.gaugeHurt + buffs.gaugeHurtTemp, buffs.gaugeHurtMultiple + buffs.gaugeHurtMultipleTemp);
}

int32_t CharacterInfo::GetMoveGaugeKill(int32_t gauge) const
{
    const Buff::BuffValues& buffs = Buffs();
    return Gauge(gauge, buffs.gaugeKill + buffs.gaugeKillTemp, buffs.gaugeKillMultiple + buffs.gaugeKillMultipleTemp);
}

// Poise, which keeps hits from interrupting the fighter

float CharacterInfo::HitRecover() const { return fightRoleVo ? fightRoleVo->hitRecoverMax : float(hitRecover); }
float CharacterInfo::HitRecoverTime() const { return fightRoleVo ? fightRoleVo->hitRecoverTime : hitRecoverTime; }

void CharacterInfo::HitRecover(float value)
{
    if (fightRoleVo)
        fightRoleVo->hitRecoverMax = value;
    else
        hitRecover = values::ToWhole(value);
}

float CharacterInfo::currentHitRecover()
{
    float& left = fightRoleVo ? fightRoleVo->hitRecover : hitRecover_;
    const float time = HitRecoverTime();
    if (time > 0 && lastHitRecoverTime >= 0 && float(Now() - lastHitRecoverTime) <= time)
        return 0;
    if (time > 0 && left <= 0 && HitRecover() > 0)
        left = HitRecover();
    return left <= 0 && Buffs().isSuperArmor ? 1 : left; // super armour: never broken
}

void CharacterInfo::currentHitRecover(float value)
{
    if (Buffs().isSuperArmor)
        return;
    float& left = fightRoleVo ? fightRoleVo->hitRecover : hitRecover_;
    if (HitRecoverTime() > 0 && value <= 0 && left > 0)
        lastHitRecoverTime = Now();
    left = value;
}

// Speed

/// Returns a speed with the changes of all buffs. It is at least 0, as several buffs together may slow the fighter by more than 100 %.
float CharacterInfo::Speed(float base) const
{
    return movementScale * std::max(0.f, base + Buffs().moveSpeedAdd + base * Buffs().moveSpeedMultiply);
}

float CharacterInfo::currentWalkForwardSpeed() const
{
    return Speed(fightRoleVo ? fightRoleVo->WalkForwardSpeed : physics.walkForwardSpeed);
}
float CharacterInfo::currentRunForwardSpeed() const { return Speed(fightRoleVo ? fightRoleVo->RunForwardSpeed : physics.runForwardSpeed); }
float CharacterInfo::currentDashForwardSpeed() const
{
    return Speed(fightRoleVo ? fightRoleVo->DashForwardSpeed : physics.dashForwardSpeed);
}
float CharacterInfo::currentRunToDashTime() const { return fightRoleVo ? fightRoleVo->RunToDashTime : physics.runToDashTime; }
float CharacterInfo::currentRotateSpeed() const { return (fightRoleVo ? fightRoleVo->RotateSpeed : physics.rotateSpeed) * rotateScale; }

int32_t CharacterInfo::lv() const
{
    return fightRoleVo && fightRoleVo->userPet ? fightRoleVo->userPet->lv : fightRoleVo ? fightRoleVo->lv : lv_;
}
std::string CharacterInfo::CurrentCharacterName() const { return fightRoleVo ? fightRoleVo->nameInfo : characterName; }

// Cooldowns and stored uses of moves

/// Returns the cooldown data of a move. It is copied from the move at the first call, so later changes of the move have no effect.
CharacterInfo::Move& CharacterInfo::Find(const std::string& fullName, const std::string& moveName)
{
    Move& used = usedMoves_[currentCombatStance_][fullName];
    const Ptr<MoveInfo> move = used.exists || !character ? nullptr : character->GetMove(moveName);
    if (!move)
        return used;
    used.exists = true;
    used.cd = move->cdOnUsage;
    used.times = move->times;
    used.timesCD = move->timesCD;
    const std::string id = move->ignoreSqlCd || !fightRoleVo ? "" : move->CurrentDataID1();
    const Ptr<SkillData>* skill = id.empty() ? nullptr : fightRoleVo->skills.Find(id);
    if (skill && (*skill)->us)
        used.cd = float((*skill)->bs()->cd);
    return used;
}

float CharacterInfo::GetCD(const std::string& fullName, const std::string& moveName)
{
    const Move& move = Find(fullName, moveName);
    if (!move.exists)
        return Never;
    const Buff::BuffValues& buffs = Buffs();
    // At least 0, as buffs may reduce the cooldown by more than 100 %, and negative values mean an unknown move.
    return std::max(0.f, move.cd + buffs.cd + buffs.cdTemp + move.cd * (buffs.cdMultiple + buffs.cdMultipleTemp));
}

float CharacterInfo::GetLaveCD(const std::string& moveName, float cd)
{
    return cd < 0 ? -1 : std::clamp(cd - float(Now() - Find(moveName, moveName).usedTime), 0.f, cd);
}

int32_t CharacterInfo::GetMoveTimes(const std::string& moveName)
{
    const int32_t times = Find(moveName, moveName).times;
    if (times < 1)
        return -1;
    const Buff::BuffValues& buffs = Buffs();
    const int32_t more = values::ToWhole((buffs.moveTimesMultiple + buffs.moveTimesMultipleTemp) * float(times));
    return std::max(0, times + buffs.moveTimes + buffs.moveTimesTemp + more);
}

float CharacterInfo::GetMoveTimesCD(const std::string& moveName)
{
    const Move& move = Find(moveName, moveName);
    if (!move.exists)
        return Never;
    const Buff::BuffValues& buffs = Buffs();
    const int32_t more = values::ToWhole(move.timesCD * (buffs.moveTimesCDMultiple + buffs.moveTimesCDMultipleTemp));
    return move.timesCD + buffs.moveTimesCD + buffs.moveTimesCDTemp + float(more);
}

int32_t CharacterInfo::GetCurrentMoveTimes(const std::string& moveName)
{
    const int32_t most = GetMoveTimes(moveName);
    if (most < 0)
        return 1;
    const float each = GetMoveTimesCD(moveName);
    return each <= 0 ? most : std::min(most, values::ToWhole(float(Now() - Find(moveName, moveName).timesUsedTime) / each));
}

float CharacterInfo::GetCurrentMoveTimesCD(const std::string& moveName)
{
    const int32_t most = GetMoveTimes(moveName);
    const float each = GetMoveTimesCD(moveName), passed = float(Now() - Find(moveName, moveName).timesUsedTime);
    return most <= 0 || each <= 0 || passed / each >= float(most) ? 0 : each - std::fmod(passed, each);
}

void CharacterInfo::ForgetUsedMoves() { usedMoves_.clear(); }

double CharacterInfo::UseMove(const std::string& moveName)
{
    const int32_t now = GetCurrentMoveTimes(moveName), most = GetMoveTimes(moveName);
    const float each = GetMoveTimesCD(moveName);
    Move& move = Find(moveName, moveName);
    move.usedTime = Now();
    // GetCurrentMoveTimes calculates the stored uses from `timesUsedTime`; a later time means fewer uses.
    move.timesUsedTime = now < most ? move.timesUsedTime + each : Now() - each * float(now - 1);
    return Now();
}

double CharacterInfo::MoveUsedTime(const std::string& moveName) { return Find(moveName, moveName).usedTime; }

void CharacterInfo::CollectSkillData(const MoveInfo* move)
{
    if (characterBattleData)
        characterBattleData->SetSkill(move);
}

}
