/*
 * Computes the bonus for a full set of equipment from its weakest pieces: the lowest level and the
 * lowest refine rank are found separately, rounded down to a step, and turned into attributes that
 * are added up.
 */
#include "data/equipment/masterport.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/fights/growth.h"
#include "data/player/port.h"

static const bool registered = DataPort::equipMaster.Register();

int32_t Port_EquipMaster::GetLowStrengthenEquipLv(const Equips& list)
{
    const auto lowest = EquipPort::GetLowLevelEquip(list, 0); // 0: by level
    return lowest ? lowest->lv : -1;
}

int32_t Port_EquipMaster::GetLowRefineEquipRank(const Equips& list)
{
    const auto lowest = EquipPort::GetLowLevelEquip(list, 1); // 1: by refine rank
    return lowest ? lowest->rank : -1;
}

Property Port_EquipMaster::GetProperty(const Equips& list, int32_t lv)
{
    // This check must come first: it guarantees a list that isn't empty, so the lookups below
    // don't return their -1.
    if (!IsEquipsEnough(list) || !IsLvOpen(lv == -1 ? DataPort::user->Lv() : lv))
        return {};
    // the attributes grow only in steps of this size
    const auto step = [](int32_t reached, int32_t range) { return reached - reached % range; };
    const int32_t strengthened = step(GetLowStrengthenEquipLv(list), GameConfig::EQUIP_MASTER_STRENGTHEN_RANGE);
    const int32_t refined = step(GetLowRefineEquipRank(list), GameConfig::EQUIP_MASTER_REFINE_RANGE);
    return (strengthened > 0 ? Formula::Formula_equipMasterStrengthenProperty(strengthened) : Property())
        + (refined > 0 ? Formula::Formula_equipMasterRefineProperty(refined) : Property());
}
