#pragma once

#include "data/gems-items/goods.h"
#include "platform/any.h"

#include <string>
#include <vector>

struct User_equip;
struct User_item;

/// A material that was chosen to strengthen a piece.
struct EquipStrengthenMatCellVo {
    std::string mid; // "item_1401" with the id of an item, or "equip_12" with the id of a record
    Any data; // the record, a User_item or User_equip
    int32_t num = 0; // the number of items; 1 for equipment

    Ptr<IEquipStrengthenable> strengthenData() const;
};

/// The rules for strengthening equipment. A piece gains experience when other pieces or "chips" are used up. Chips are all items for this
/// purpose, also whetstones and rivets.
class Strengthening {
public:
    using Materials = std::vector<Ptr<EquipStrengthenMatCellVo>>;

    static constexpr size_t maxSelectNum = 6; // how many different materials can be used at once

    static Ptr<EquipStrengthenMatCellVo> Material(const Ptr<User_item>& chip, int32_t num);
    static Ptr<EquipStrengthenMatCellVo> Material(const Ptr<User_equip>& piece);

    /// Returns the experience that a piece gains from these materials.
    static int32_t Experience(const User_equip& piece, const Materials& materials);

    /// Returns the player's chips in the order in which this piece should use them: those for its type, those for all types, then the rest.
    static std::vector<Ptr<User_item>> ChipsFor(const User_equip& piece);
    /// Chooses as many chips as the piece needs to reach its highest level, in the order of `chips`.
    static Materials Choose(const User_equip& piece, const std::vector<Ptr<User_item>>& chips);

    /// Returns all materials that the player can choose: chips, then spare equipment, the least valuable first.
    static Materials Offers(const User_equip& piece);
};
