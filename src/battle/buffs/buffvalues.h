#pragma once

#include <cstdint>

namespace M::Buff {

/// Totals of what a fighter's buffs change. They are reset in every frame, and each buff adds its share again. Until all have done so, the
/// totals are incomplete: a buff that depends on others while it is updated, such as in its `tick`, asks these buffs and not the totals.
/// Names without a suffix are added to a value of the fighter. `Mul`, `Multiple`, `Multiply` and `M` are factors: 0.1 means 10 % more.
struct FrameTotals {
    float totalPropertyM = 0; // reduces attack, defence and similar values by this share
    int32_t maxHp = 0;
    int32_t atkPhy = 0, atkMag = 0, defPhy = 0, defMag = 0, penPhy = 0, penMag = 0;
    float atkPhyMul = 0, atkMagMul = 0, defPhyMul = 0, defMagMul = 0, penPhyMul = 0, penMagMul = 0;
    float critRate = 0, critRateMultiple = 0;
    float critNew = 0, crit = 0, critMultiple = 0; // critical damage
    float tenacity = 0, tenacityMultiple = 0;
    float hurt = 0, hurtMultiply = 0; // damage dealt
    float bearHurt = 0, bearHurtMultiply = 0; // damage taken
    float moveSpeedAdd = 0, moveSpeedMultiply = 0;
    bool canNormalAttack = true, canUseSkill = true, canMovement = true;
    bool isChaos = false;
    float suckingBlood = 0;
    bool isInvincible = false, isSuperArmor = false, isFreeze = false;
    bool physicalArmor = false, magicArmor = false; // blows of this kind don't interrupt the fighter
    bool physicalImmunity = false, magicImmunity = false;
    float cd = 0, cdMultiple = 0;
    float moveTimesCD = 0, moveTimesCDMultiple = 0;
    int32_t moveTimes = 0;
    float moveTimesMultiple = 0;
    float maxMp = 0, maxMpM = 0;
    int32_t gaugeUsage = 0, gaugeHit = 0, gaugeHurt = 0, gaugeKill = 0;
    float gaugeUsageMultiple = 0, gaugeHitMultiple = 0, gaugeHurtMultiple = 0, gaugeKillMultiple = 0;

    bool operator==(const FrameTotals&) const = default;
};

/// Totals that buffs change for a single hit.
struct HitTotals {
    int32_t atkPhyTemp = 0, atkMagTemp = 0, defPhyTemp = 0, defMagTemp = 0, penPhyTemp = 0, penMagTemp = 0;
    float atkPhyMulTemp = 0, atkMagMulTemp = 0, defPhyMulTemp = 0, defMagMulTemp = 0, penPhyMulTemp = 0, penMagMulTemp = 0;
    float critRateTemp = 0, critRateMultipleTemp = 0;
    float critNewTemp = 0, critTemp = 0, critMultipleTemp = 0;
    float hurtTemp = 0, hurtMultiplyTemp = 0;
    float bearHurtTemp = 0, bearHurtMultiplyTemp = 0;
    float cdTemp = 0, cdMultipleTemp = 0;
    float moveTimesCDTemp = 0, moveTimesCDMultipleTemp = 0;
    int32_t moveTimesTemp = 0;
    float moveTimesMultipleTemp = 0;
    int32_t gaugeUsageTemp = 0, gaugeHitTemp = 0, gaugeHurtTemp = 0, gaugeKillTemp = 0;
    float gaugeUsageMultipleTemp = 0, gaugeHitMultipleTemp = 0, gaugeHurtMultipleTemp = 0, gaugeKillMultipleTemp = 0;
};

/// All totals of one fighter. The initial values have no effect.
struct BuffValues : FrameTotals, HitTotals {
    void ResetFrame()
    {
        static_cast<FrameTotals&>(*this) = {};
        ResetHit();
    }
    void ResetHit() { static_cast<HitTotals&>(*this) = {}; }
};

}
