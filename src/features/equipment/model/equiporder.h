#pragma once

#include "platform/ref.h"

#include <array>
#include <cstdint>
#include <vector>

struct User_equip;
struct User_pet;

/// How a spare piece compares with the one that a hero wears in its place.
enum class EquipMark : int32_t { None, Better, NotBetter };

/// One piece of a sorted list.
struct EquipsDisplayInfo {
    EquipMark type = EquipMark::None;
    Ptr<User_equip> ue;
};

/// The order in which lists show equipment. Types are those of base_equip: 1 weapon, 2 shield, 3 coat, 4 cap, 5 ring, 6 boots;
/// -1 stands for all of them.
class EquipOrder {
public:
    using Pieces = std::vector<Ptr<User_equip>>;
    using Infos = std::vector<EquipsDisplayInfo>;

    /// The order in which lists of all types group them.
    static constexpr std::array<int32_t, 6> types { 1, 3, 4, 6, 2, 5 };

    static Pieces Owned(int32_t type);
    /// What nobody wears and this hero could. Only the main role may wear weapons of any career.
    static Pieces SpareFor(const User_pet& hero, int32_t type);

    /// Worn pieces first, then the best.
    static Infos SortOwned(const Pieces& list);

    struct Spare {
        int32_t type = -1;
        int32_t firstType = 0; // the type that comes first among all
        bool isByQuality = false; // sorts across the types
    };
    /// What is better than the hero's own comes first.
    static Infos SortSpare(const Pieces& list, const User_pet& hero, const Spare& by);
};
