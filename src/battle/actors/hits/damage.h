#pragma once

#include <cstdint>

namespace M {

struct Hit;

namespace Battle {

class BattleStageObject;

struct DamageResult {
    float damage = 0;
    int32_t hitRecover = 0; // amount taken from the target's poise
    bool miss = false;
};

/// Calculates the damage of a blow. Skills of heroes and enemies use the formulas of the tables, all others the values of the hit.
namespace BattleUtility {

bool CalculateCrit(const Hit& hit, const BattleStageObject& target);
/// Returns the damage of a hit. Skills in the tables use their formulas, all others the values of the hit.
DamageResult CalculateTheDamage(const Hit& hit, const BattleStageObject& target, bool isCrit);
/// The factor for damage that fighters of one type do to those of another.
float GetHeroTypeValue(int32_t selfType, int32_t targetType);

}

}

}
