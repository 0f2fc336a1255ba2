#include "battle/actors/hits/damage.h"

#include "battle/actors/battlestageobject.h"
#include "battle/actors/formulas.h"
#include "battle/actors/hits/hit.h"
#include "battle/fighter/moves/moveinfo.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "data/base/rows.h"
#include "data/fights/fightrolevo.h"
#include "data/heroes/rows.h"
#include "data/skills/records.h"

using M::RPN::RPNManager;

namespace M::Battle {

namespace {

/// Ids in the table of formulas.
constexpr int32_t isCritical = 12, normalDamage = 13, criticalDamage = 14;

BattleStageObject* AttackerOf(const Hit& hit) { return dynamic_cast<BattleStageObject*>(hit.owner.Get()); }

bool HasData(const BattleStageObject* object) { return object && object->fightRoleVo(); }

bool IsSkillOfTables(const Hit& hit, const BattleStageObject& target)
{
    return hit.currentMoveInfo && hit.currentMoveInfo->skillData && hit.currentMoveInfo->fightRoleVo && HasData(&target);
}

/// Calculates a formula of the tables. If it fails, this is logged and the value is 0.
template <class T>
T Formula(int32_t id, const Hit& hit, const BattleStageObject& target)
{
    const std::optional<T> value = RPNManager::I()->Calculate<T>(id, hit, AttackerOf(hit), &target);
    if (!value)
        spdlog::error("RPN 计算错误 (the damage can't be calculated)");
    return value.value_or(T());
}

/// Calculates the damage of a skill with the formulas of the tables.
DamageResult ByTables(const Hit& hit, const BattleStageObject& target, bool isCrit)
{
    const BattleStageObject* attacker = AttackerOf(hit);
    const DamageValue& value = hit.damageValue;
    if (!attacker)
        return {};
    if (value.damageType == DamageType::FixedValue)
        return { .damage = value.damageOnHit };
    if (value.damageType == DamageType::Percentage)
        return { .damage = target.LifePoints() * value.damageOnHit / 100 };
    if (!HasData(attacker))
        return {};
    const double damage = RPNManager::IsValid() ? Formula<double>(isCrit ? criticalDamage : normalDamage, hit, target) : 0;
    return { .damage = float(damage) * BattleUtility::GetHeroTypeValue(attacker->fightRoleVo()->heroType, target.fightRoleVo()->heroType),
        .hitRecover = value.hitRecoverOnHit / std::max(hit.totalHits, 1) };
}

}

bool BattleUtility::CalculateCrit(const Hit& hit, const BattleStageObject& target)
{
    return IsSkillOfTables(hit, target) && RPNManager::IsValid() && Formula<bool>(isCritical, hit, target);
}

DamageResult BattleUtility::CalculateTheDamage(const Hit& hit, const BattleStageObject& target, bool isCrit)
{
    if (IsSkillOfTables(hit, target))
        return ByTables(hit, target, isCrit);
    const DamageValue& value = hit.damageValue;
    // Traps and the like take a percentage of the target's life. Bosses have so much that a tenth of it is enough.
    const float share = target.object->tag == ConstUtility::TagBoss ? 0.1f : 1;
    const float base
        = value.damageType == DamageType::Percentage ? target.CurrentLifePoints() * share * value.damageOnHit / 100 : value.damageOnHit;
    DamageResult result { .damage = base * value.damagePercentage, .hitRecover = value.hitRecoverOnHit };
    if (value.damageType != DamageType::Points)
        return result;
    const BattleStageObject* attacker = AttackerOf(hit);
    if (!attacker || !attacker->characterInfo) {
        result.damage = 1;
        return result;
    }
    const CharacterInfo& own = *attacker->characterInfo;
    const float defence = target.characterInfo ? target.characterInfo->currentDefensivePhy() : 0;
    // The attacker's own defence is intended here: a high one also pierces more of the target's.
    result.damage *= own.currentAttackPhy() * (1 - defence / (own.currentDefensivePhy() + float(GlobalData::I()->hurtFactor)));
    if (own.crit * 10000 > float(attacker->world.random.Below(10000))) // `crit` is the probability of a critical hit
        result.damage *= 2;
    return result;
}

float BattleUtility::GetHeroTypeValue(int32_t selfType, int32_t targetType)
{
    const Ptr<Base_herotype> row = Rows<Base_herotype>().First([selfType](const Base_herotype& each) { return each.type == selfType; });
    return row ? row->GetValue(targetType) : 1;
}

}
