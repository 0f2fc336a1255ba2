#pragma once

#include "data/base/property.h"

#include <cstdint>
#include <vector>

struct User_equip;

/// The two masters of a full set of equipment: one follows the lowest level in it, the other the lowest refine rank.
enum class EquipMasterType : int32_t { Strengthen, Refine };

/// How far a set of equipment has come with one of them.
struct EquipMasterState {
    using Equips = std::vector<Ptr<User_equip>>;
    static EquipMasterState Of(const Equips& list, EquipMasterType type);
    /// The bonus of a tier.
    Property Bonus(int32_t tier) const;
    /// The look that the main role has from a tier on: 1 to 3.
    int32_t Look(int32_t tier) const;

    EquipMasterType type = EquipMasterType::Strengthen;
    int32_t range = 0, tiers = 0; // levels for each tier, and how many tiers there are
    int32_t lowest = 0; // level or rank in the set
    int32_t current = 0, next = 0; // tiers
    int32_t needed = 0; // level or rank for the next tier
    bool isBelowFirst = true, isComplete = false;
};
