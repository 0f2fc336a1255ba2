#pragma once

#include "data/fights/property.h"

#include <cstdint>
#include <vector>

struct User_equip;

/// The two bonuses for a full set of equipment. One depends on the lowest level in the set, the other on the lowest refine rank.
enum class EquipMasterType : int32_t { Strengthen, Refine };

/// The progress of a set of equipment towards the next tier of such a bonus.
struct EquipMasterState {
    using Equips = std::vector<Ptr<User_equip>>;
    /// Returns the progress of the pieces in `list`. The weakest one counts.
    static EquipMasterState Of(const Equips& list, EquipMasterType type);
    /// Returns the attributes that a tier gives.
    Property Bonus(int32_t tier) const;
    /// Returns the number of the main role's look in a tier, from 1 to 3.
    int32_t Look(int32_t tier) const;

    EquipMasterType type = EquipMasterType::Strengthen;
    int32_t range = 0, tiers = 0; // range: levels from one tier to the next; tiers: number of tiers
    int32_t lowest = 0; // the lowest level or rank in the set
    int32_t current = 0, next = 0; // the reached tier and the next one
    int32_t needed = 0; // the level or rank that all pieces need for the next tier
    bool isBelowFirst = true, isComplete = false;
};
