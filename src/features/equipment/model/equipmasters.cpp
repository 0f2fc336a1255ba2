#include "features/equipment/model/equipmasters.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/equipment/masterport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/fights/growth.h"
#include "data/player/constantsport.h"

EquipMasterState EquipMasterState::Of(const Equips& list, EquipMasterType type)
{
    const bool isRank = type == EquipMasterType::Refine;
    const auto number = [](const char* name, int32_t index) { return DataPort::gameConfig->GetIntValue(name, index); };
    EquipMasterState state { .type = type };
    // The setting contains two numbers for each kind of bonus: how many tiers there are, and the levels from one tier to the next.
    state.tiers = number(GameConfigName::EQUIP_MASTER_DATA, isRank ? 2 : 0);
    state.range = number(GameConfigName::EQUIP_MASTER_DATA, isRank ? 3 : 1);
    const auto weakest = Port_EquipMaster::IsEquipsEnough(list) ? EquipPort::GetLowLevelEquip(list, static_cast<int32_t>(type)) : nullptr;
    state.lowest = !weakest ? 0 : isRank ? weakest->rank : weakest->lv;
    if (state.range < 1)
        return state;
    state.current = state.lowest / state.range;
    state.next = std::min(state.tiers, state.current + 1);
    state.needed = state.range * state.next;
    state.isBelowFirst = !weakest || state.current < 1;
    state.isComplete
        = !state.isBelowFirst && state.lowest == number(isRank ? GameConfigName::EQUIP_REFINE_LV_MAX : GameConfigName::EQUIP_LV_MAX, 0);
    return state;
}

int32_t EquipMasterState::Look(int32_t tier) const
{
    const auto row = DataPort::equipMaster->ListBaseEquipMaster.First(
        [&](const Base_equip_master& each) { return each.type == int32_t(type) && each.level == range * tier; });
    return row ? row->phase : 1;
}

Property EquipMasterState::Bonus(int32_t tier) const
{
    return type == EquipMasterType::Refine ? Formula::Formula_equipMasterRefineProperty(range * tier)
                                           : Formula::Formula_equipMasterStrengthenProperty(range * tier);
}
