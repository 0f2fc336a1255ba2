#pragma once

#include "data/records/goods.h"
#include "platform/any.h"

#include <string>
#include <vector>

struct User_equip;
struct User_item;

/// A material that was chosen to strengthen a piece.
struct EquipStrengthenMatCellVo {
    std::string mid; // "item_1401" or "equip_12", by item or by record
    Any data; // the User_item or User_equip
    int32_t num = 0; // units; a piece is always one

    Ptr<IEquipStrengthenable> strengthenData() const;
};

/// The rules for strengthening equipment, which the panel, the list of materials and the tests share.
class Strengthening {
public:
    using Materials = std::vector<Ptr<EquipStrengthenMatCellVo>>;

    static constexpr size_t maxSelectNum = 6; // different materials at a time

    static Ptr<EquipStrengthenMatCellVo> Material(const Ptr<User_item>& chip, int32_t num);
    static Ptr<EquipStrengthenMatCellVo> Material(const Ptr<User_equip>& piece);

    /// What the materials bring to a piece, all units together.
    static int32_t Experience(const User_equip& piece, const Materials& materials);

    /// The player's chips with at least one unit: those for the piece's own type first, then those for all types.
    static std::vector<Ptr<User_item>> ChipsFor(const User_equip& piece);
    /// Chooses chips for the way to the highest level. They are taken in their order.
    static Materials Choose(const User_equip& piece, const std::vector<Ptr<User_item>>& chips);

    /// All that the player could choose: chips, then pieces that nobody wears, the least valuable first.
    static Materials Offers(const User_equip& piece);
};
