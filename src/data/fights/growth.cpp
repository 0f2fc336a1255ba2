/*
 * Computes values that depend on a level, from constants in the game configuration and rows of the
 * equipment tables. Several formulas follow one curve: they start at a fraction of the full value
 * and multiply by the same factor per level until the fraction is used up. Others grow in a
 * straight line or look up a table row. Nothing is kept between calls, but DataPort must be filled
 * before the first one.
 */
#include "data/fights/growth.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/equipment/masterport.h"
#include "data/equipment/rows.h"
#include "data/player/constantsport.h"
#include "platform/values/numbers.h"

#include <cmath>

namespace {

float Constant(const char* name, int32_t index = 0) { return DataPort::gameConfig->GetFloatValue(name, index); }

/// Returns the part of the whole growth that one level brings. Role type 0 grows over 20 levels, type 1 over 60.
float Share(int32_t roleType) { return roleType == 1 ? 1.f / 59 : 1.f / 19; }

Property Read(const std::string& text)
{
    Property made;
    made.InitValueFromJson(text);
    return made;
}

/// Returns the attributes for a full set of equipment with this lowest level (type 0) or refine rank (type 1).
Property OfMaster(int32_t type, int32_t lv)
{
    // Only an exact level matches; a level between two rows gets no attributes.
    for (const auto& row : DataPort::equipMaster->ListBaseEquipMaster.All()) {
        if (row->type == type && row->level == lv)
            return Read(row->property);
    }
    return {};
}

}

float Formula::Formula_Skill_HP(float data, int32_t lv, bool isRole)
{
    const float start = Constant(GameConfigName::RATIO_HP_PER);
    // With a start of 0.25 and `data` 100, level 1 gives 25. Each level multiplies by the 19th
    // root of 4 for main roles, so level 20 gives 100. There is no upper limit: higher levels
    // exceed `data`.
    return start * data * std::pow(std::pow(1 / start, Share(isRole ? 0 : 1)), float(lv - 1));
}

float Formula::Formula_Skill_buff(float baseData, int32_t lv)
{
    const float start = Constant(GameConfigName::RATIO_USER_SKILL_BUFF_START);
    // The root and the power cancel out above level 1, which leaves `baseData`. Level 1 needs its
    // own case because 1 / (lv - 1) would divide by 0.
    return lv == 1 ? start * baseData : start * baseData * std::pow(std::pow(1 / start, 1 / float(lv - 1)), float(lv - 1));
}

int32_t Formula::Formula_CD(int32_t baseData, int32_t lv)
{
    // The level is first turned into whole percents of 210: level 1 gives 0.48, so 0, and level 21
    // gives 10. The second constant is the reduction for each percent.
    const float shorter = Constant(GameConfigName::RATIO_SKILL_CD, 1) * std::nearbyint(float(lv) / 210 * 100);
    return values::ToWhole(float(baseData) / Constant(GameConfigName::RATIO_SKILL_CD) * (1 - shorter));
}

// Level 0 counts as level 1. With 100 and 5, level 3 gives 110.
float Formula::Formula_ATK(float baseData, float atkUp, int32_t lv) { return baseData + atkUp * float(lv == 0 ? 0 : lv - 1); }

float Formula::Formula_ATK2(float baseData, int32_t lv, int32_t roleType)
{
    const float start = Constant(GameConfigName::RATIO_ATK2);
    if (roleType != 0 && roleType != 1)
        return start * baseData;
    return start * baseData * std::pow(std::pow(1 / start, Share(roleType)), float(lv == 0 ? 0 : lv - 1));
}

Property Formula::Formula_PRO(Property& data, int32_t lv, int32_t roleType)
{
    const float start = Constant(GameConfigName::RATIO_SKILL_LV_PROPERTY);
    // Must come before the multiplications: only in a rate record does a number scale attributes
    // such as `crit`. Copies keep the flag, so it also holds for the second multiplication.
    data.isUpRate = true;
    const Property first = data * start;
    return roleType == 0 || roleType == 1 ? first * std::pow(std::pow(1 / start, Share(roleType)), float(lv - 1)) : first;
}

// Growth counts from level 1 on, not from level 2: `pAtk` 100 with a growth of 5 is 115 at level
// 3.
Property Formula::Formula_equipProperty(const Base_equip& row, int32_t lv) { return Read(row.property) + Read(row.propertyUp) * float(lv); }

Property Formula::Formula_equipProperty(const Property& data, int32_t lv)
{
    // The cast avoids a whole-number division, which would give 0 below the highest level.
    const float grown = float(lv) / float(DataPort::gameConfig->GetIntValue(GameConfigName::EQUIP_LV_MAX, 0));
    return data * Constant(GameConfigName::RATIO_EQUIP) + data * (Constant(GameConfigName::RATIO_EQUIP, 1) * grown);
}

Property Formula::Formula_equipMasterStrengthenProperty(const Property& data, int32_t lv)
{
    return data * (float(lv) / GameConfig::EQUIP_MASTER_STRENGTHEN_LV_MAX);
}

Property Formula::Formula_equipMasterRefineProperty(const Property& data, int32_t lv)
{
    return data * (float(lv) / GameConfig::EQUIP_MASTER_REFINE_LV_MAX);
}

Property Formula::Formula_equipMasterStrengthenProperty(int32_t lv) { return OfMaster(0, lv); }
Property Formula::Formula_equipMasterRefineProperty(int32_t lv) { return OfMaster(1, lv); }
