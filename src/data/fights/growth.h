#pragma once

#include "data/fights/property.h"

/// How attributes and skill effects grow with levels. The constants in the formulas come from the table base_game_data.
class Formula {
public:
    /// Returns a skill's value at a level. It begins with a fraction of `data`, and reaches the whole at level 20 (main roles) or 60.
    static float Formula_Skill_HP(float data, int32_t lv, bool isRole = true);
    /// Returns the strength of a buff: a fraction of `baseData` at level 1, and the whole from level 2 on.
    static float Formula_Skill_buff(float baseData, int32_t lv);
    /// Returns a cooldown, which is shorter at higher levels.
    static int32_t Formula_CD(int32_t baseData, int32_t lv);
    /// Returns an attack value that grows by `atkUp` with each level above 1.
    static float Formula_ATK(float baseData, float atkUp, int32_t lv);
    /// Returns an attack value that grows over 20 levels (role type 0) or 60 (1); for any other type it doesn't grow.
    static float Formula_ATK2(float baseData, int32_t lv, int32_t roleType = 0);
    /// Computes how a set of attributes grows, in the same way as Formula_ATK2. The result is a rate record (see Property), and `data` is
    /// turned into one as well.
    static Property Formula_PRO(Property& data, int32_t lv, int32_t roleType = 0);

    static Property Formula_equipProperty(const Base_equip& row, int32_t lv);
    /// Returns the attributes at a level. `data` contains those at the highest level; a part of them is there from the start.
    static Property Formula_equipProperty(const Property& data, int32_t lv);
    /// Return the part of these attributes that a full set of equipment gives at a level, or at a refine rank. The highest one gives
    /// them whole.
    static Property Formula_equipMasterStrengthenProperty(const Property& data, int32_t lv);
    /// Returns the part of these attributes that a full set of equipment gives at a refine rank; the highest rank gives them whole.
    static Property Formula_equipMasterRefineProperty(const Property& data, int32_t lv);
    /// Returns the attributes that the main role gains at a master level; none if the table has no row for it.
    static Property Formula_equipMasterStrengthenProperty(int32_t lv);
    static Property Formula_equipMasterRefineProperty(int32_t lv);
};
