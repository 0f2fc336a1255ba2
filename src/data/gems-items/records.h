#pragma once

#include "data/base/record.h"
#include "data/gems-items/goods.h"

struct Base_item;
struct Base_pet_star_item;

/// A stack of items.
struct User_item : Record<User_item>, IEquipStrengthenable, ISell {
    User_item() = default;
    User_item(int32_t iid, int32_t num)
        : iid(iid)
        , num(num)
    {
    }

    Ptr<Base_item> BaseItem() const;
    Ptr<User_item> Copy() const;

    int32_t EquipableId() const override { return iid; }
    bool IsCanSthrengthen() const override;
    int32_t EquipStrengthenExp() const override;
    int32_t EquipStrengthenPartType() const override;
    float EquipStrengthenPartExpEx() const override;
    int32_t EquipStrengthenBaseExp() const override { return EquipStrengthenExp(); }
    Kind EquipStrengthenType() const override { return Item; }
    // only pieces of equipment compare themselves with materials
    bool IsEquipStrengthenTypeSame(const IEquipStrengthenable&) const override { return false; }
    std::string price() const override;
    std::string sellValue() const override;

    int32_t id = 0, uid = 0, iid = 0, num = 0;
};

/// A star part, an item that improves the main role. `pos` is the place where it is worn, or 0.
struct User_pet_star_item : Record<User_pet_star_item> {
    Ptr<Base_pet_star_item> BaseData() const;

    int32_t id = 0, uid = 0, sid = 0, pos = 0, refine_lv = 0;
    double add_success = 0;
    bool isNew = false;
};

/// The player's bonds between heroes, and their levels.
struct User_fetters : Record<User_fetters> {
    int32_t id = 0, uid = 0;
    std::vector<std::string> fid;
    std::vector<std::string> lv; // one entry for each bond, beginning with id 1; "0" if it isn't active
};

struct User_genius {
    int32_t id = 0;
    std::string uid;
    int32_t gid = 0, lv = 0, isUse = 0;
};
