#pragma once

#include "data/base/property.h"

/// How values grow with levels. The numbers behind them are game constants (table base_game_data).
class Formula {
public:
    /// Main roles grow over 20 levels, everybody else over 60.
    static float Formula_Skill_HP(float data, int32_t lv, bool isRole = true);
    static float Formula_Skill_buff(float baseData, int32_t lv);
    static int32_t Formula_CD(int32_t baseData, int32_t lv);
    static float Formula_ATK(float baseData, float atkUp, int32_t lv);
    /// Growth over 20 levels (role type 0) or 60 (1); any other type doesn't grow.
    static float Formula_ATK2(float baseData, int32_t lv, int32_t roleType = 0);
    /// The same for attributes. The result is a set of rates, and `data` is changed into it, too.
    static Property Formula_PRO(Property& data, int32_t lv, int32_t roleType = 0);

    static Property Formula_equipProperty(const Base_equip& row, int32_t lv);
    static Property Formula_equipProperty(const Property& data, int32_t lv);
    static Property Formula_equipMasterStrengthenProperty(const Property& data, int32_t lv);
    static Property Formula_equipMasterRefineProperty(const Property& data, int32_t lv);
    /// What a master level gives; nothing when it gives none.
    static Property Formula_equipMasterStrengthenProperty(int32_t lv);
    static Property Formula_equipMasterRefineProperty(int32_t lv);
};
