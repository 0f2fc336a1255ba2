#pragma once

#include <cstdint>

namespace M {

struct Hit;

namespace Battle {

class BattleStageObject;

struct DamageResult {
    float damage = 0;
    int32_t hitRecover = 0; // taken from what lets a fighter bear blows
    bool miss = false;
};

/// How much a blow does. For skills of heroes and enemies the formulas of the tables decide, otherwise what the hit itself says.
namespace BattleUtility {

bool CalculateCrit(const Hit& hit, const BattleStageObject& target);
DamageResult CalculateTheDamage(const Hit& hit, const BattleStageObject& target, bool isCrit);
/// What fighters of one type do to those of another is multiplied by this.
float GetHeroTypeValue(int32_t selfType, int32_t targetType);

}

}

}
