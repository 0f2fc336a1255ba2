#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/newthings.h"
#include "data/ports/port.h"
#include "data/base/recordlist.h"
#include "data/tables/items.h"

struct User_item;

/// What is in the player's bag.
class ItemPort : public Port {
public:
    ItemPort();

    void Load(const json::value& value);
    void _FightEndCheck() { newItems.HandOver(TipType::item); }
    void Destroy() override;

    const std::vector<Ptr<User_item>>& GetAllUserItem() const { return queue.All(); }
    /// What strengthens equipment.
    std::vector<Ptr<User_item>> GetAllEquipBalls() const;
    /// The experience potions that are there, the weakest first.
    std::vector<Ptr<User_item>> GetAllExpBottle() const;
    /// None when there is none of it. Currencies count as items, too.
    Ptr<User_item> GetUserBag(int32_t iid) const;
    /// How many there are of "i_1001", "e_30101" or "gold", or of a hero's cards ("pf_1002") and souls ("wh_1002"); a count behind it
    /// ("i_1001:5") is not looked at.
    int64_t GetUserHasNum(std::string_view thing) const;
    /// Whether all of "i_1001:5,gold:100" is there. `isTip` names what is short.
    bool GetUserIsHasNum(std::string_view costs, bool isTip) const;
    /// What the use of an item has brought: cards for a month or for ever are a line each, the rest rises as awards do.
    static void TipAwardCard(const std::string& awards);

    Signal<> OnValueChange;
    NewThings<User_item> newItems;
    RecordList<User_item> queue;

    CachedTable<Base_item> ListBaseItem { "base_item" };
};
