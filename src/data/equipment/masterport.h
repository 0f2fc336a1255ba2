#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/equipment/rows.h"
#include "data/fights/property.h"

struct User_equip;

/// Attributes that the main role gains from wearing a full set of equipment. They depend on the lowest level and the lowest refine rank in
/// the set.
class Port_EquipMaster : public Port {
public:
    static constexpr int32_t NEED_EQUIP_NUM = 6, OPEN_LV = 7;
    using Equips = std::vector<Ptr<User_equip>>;

    static bool IsEquipsEnough(const Equips& list) { return static_cast<int32_t>(list.size()) >= NEED_EQUIP_NUM; }
    static bool IsLvOpen(int32_t roleLv) { return roleLv >= OPEN_LV; }
    /// Always false: the strengthening screen has no entry for this feature.
    static bool IsOpen(const Equips&, int32_t) { return false; }
    /// Returns -1 for an empty list.
    static int32_t GetLowStrengthenEquipLv(const Equips& list);
    static int32_t GetLowRefineEquipRank(const Equips& list);

    /// Returns the bonus for the lowest level and the lowest rank among the pieces. `lv` is the main role's level; -1 means that of the
    /// player.
    Property GetProperty(const Equips& list, int32_t lv);
    void Destroy() override { ListBaseEquipMaster.Clear(); }

    CachedTable<Base_equip_master> ListBaseEquipMaster { "base_equip_master" };
};
