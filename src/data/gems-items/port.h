#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/gems-items/rows.h"
#include "data/things/newthings.h"
#include "platform/any.h"

#include <span>

class Component;
class Widget;
struct User_item;

/// The player's bag, with one stack for each kind of item. It also returns how much the player has of any item or currency.
class ItemPort : public Port {
public:
    using Items = std::vector<Ptr<User_item>>;

    ItemPort();

    /// Loads the stacks in a reply, and reports which items have changed.
    void Load(const json::value& value);
    /// Shows the items that the player got while there was no main screen, for example in a battle.
    void _FightEndCheck() { newItems.HandOver(TipType::item); }
    void Destroy() override;
    void CleanQueue() { queue.Clear(); }

    const Items& GetAllUserBag() const { return queue.All(); }
    Items GetAllUserByType(std::span<const int32_t> types) const;
    Items GetAllUserByType(std::initializer_list<int32_t> types) const { return GetAllUserByType(std::span(types.begin(), types.size())); }
    /// Returns the items in the bag whose ids are in this set, in the order of the set.
    Items GetAllItemsInSet(std::span<const int32_t> iids) const;
    Items GetAllExpBottle() const;
    Items GetAllEquipRefineDust() const;
    Items GetAllLuckyPaper() const;
    /// Returns the items that strengthen equipment.
    Items GetAllEquipBalls() const;
    /// Sorts items by type, the highest one first, and then by item id.
    static void ItemSort(Items& items);

    /// Returns the stack of an item, or null. For an item that represents a currency, the stack contains the player's amount.
    Ptr<User_item> GetUserBag(int32_t iid) const;
    /// Returns the number of items in that stack, or 0.
    int32_t CountInBag(int32_t iid) const;
    /// Returns the first stack of hero letters that belong to this player.
    Ptr<User_item> GetUserItemByUID(int32_t uid) const;
    // Removes a stack, or `count` items of it, from the bag without emitting a signal.
    void RemoveUserBag(int32_t iid);
    void RemoveUserBag(const User_item& item);
    void RemoveUserBag(int32_t iid, int32_t count);

    /// Returns how much the player has of something, by its award code: "i_1001", "e_30101", "gold", "pf_1002" for a hero's cards, or "pf"
    /// for those of the main hero. A number after the code ("i_1001:5") is ignored.
    int64_t GetUserHasNum(std::string_view thing) const;
    int64_t GetUserHasNum(const Base_item& row) const;
    int64_t GetUserHasNum(const User_item& item) const;
    int64_t GetUserHasNum(const Base_rune& row) const;
    /// Returns how much the player has of the thing that a value of any type stands for, such as the content of a cell. 0 for types that
    /// can't be counted.
    int64_t GetUserHasNum(const std::same_as<Any> auto& thing) const { return CountOf(thing); }
    /// Returns whether the player has everything in a list such as "i_1001:5,gold:100". With `isTip`, a message names the first thing that
    /// is missing.
    bool GetUserIsHasNum(std::string_view costs, bool isTip) const;
    /// Return the player's amount of a currency, by the id of its item or by its key. -1 if there is no such currency.
    static int64_t getCoinByID(int32_t id);
    static int64_t getCoinByID(std::string_view key);

    /// Uses one item of the stack with this record id, and shows what it contained.
    static void UseItemOneBox(int32_t id, Component& owner, std::function<void()> done = {});
    /// Uses all items of the stack with this record id.
    static void UseItemOneKey(int32_t id, Component& owner, std::function<void()> done = {});
    /// Shows the awards from used items: a message for a monthly or permanent card, and the usual window for everything else.
    static void TipAwardCard(const std::string& awards);

    /// Emitted for each entry of a reply, with the changed stack, or with null if the stack is new or was removed.
    Signal<Ptr<User_item>> onValueChanged;
    Signal<int32_t> onValueChanged_iid;
    /// Emitted once for each reply, with the ids of all changed items. Screens are redrawn then.
    Signal<std::vector<int32_t>> OnItemValueChange;

    NewThings<User_item> newItems;
    RecordList<User_item> queue;

    CachedTable<Base_item> ListBaseItem { "base_item" };

private:
    void AddUserBag(const json::object& row);
    int64_t CountOf(const Any& thing) const;
};
