#pragma once

#include "platform/ref.h"

#include <array>
#include <cstdint>
#include <vector>

struct User_equip;
struct User_pet;

/// Tells whether a spare piece is better than the one that a hero wears in the same place.
enum class EquipMark : int32_t { None, Better, NotBetter };

/// A piece of equipment in a sorted list.
struct EquipsDisplayInfo {
    EquipMark type = EquipMark::None;
    Ptr<User_equip> ue;
};

/// Sorts equipment for lists. The numbers of types are those of base_equip: 1 weapon, 2 shield, 3 coat, 4 cap, 5 ring, 6 boots. -1 means
/// all types.
class EquipOrder {
public:
    using Pieces = std::vector<Ptr<User_equip>>;
    using Infos = std::vector<EquipsDisplayInfo>;

    /// The order of the types in lists that contain all of them.
    static constexpr std::array<int32_t, 6> types { 1, 3, 4, 6, 2, 5 };

    static Pieces Owned(int32_t type);
    /// Returns the pieces that nobody wears and that this hero could wear. Only the main role can use weapons of any career.
    static Pieces SpareFor(const User_pet& hero, int32_t type);

    /// Sorts worn pieces first, then the others by quality.
    static Infos SortOwned(const Pieces& list);

    struct Spare {
        int32_t type = -1;
        int32_t firstType = 0; // in a list of all types: the one that comes first
        bool isByQuality = false; // whether a list of all types is sorted by quality instead of by type
    };
    /// Sorts spare pieces for a hero. Within a type, those that are better than the hero's own come first.
    static Infos SortSpare(const Pieces& list, const User_pet& hero, const Spare& by);
};
