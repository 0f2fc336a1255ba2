#pragma once

#include "data/base/cachedtable.h"
#include "data/base/recordlist.h"
#include "data/ports/newthings.h"
#include "data/ports/port.h"
#include "data/tables/items.h"
#include "platform/any.h"

#include <span>

class Component;
class Widget;
struct User_item;

/// The player's bag, with one stack for each kind of item, and the answer to how much the player has of anything.
class ItemPort : public Port {
public:
    using Items = std::vector<Ptr<User_item>>;

    ItemPort();

    void Load(const json::value& value);
    /// Hands over the items that were gained while the main screen was away.
    void _FightEndCheck() { newItems.HandOver(TipType::item); }
    void Destroy() override;
    void CleanQueue() { queue.Clear(); }

    const Items& GetAllUserBag() const { return queue.All(); }
    Items GetAllUserByType(std::span<const int32_t> types) const;
    Items GetAllUserByType(std::initializer_list<int32_t> types) const { return GetAllUserByType(std::span(types.begin(), types.size())); }
    /// Returns those items of a set that are in the bag, in the order of the set.
    Items GetAllItemsInSet(std::span<const int32_t> iids) const;
    Items GetAllExpBottle() const;
    Items GetAllEquipRefineDust() const;
    Items GetAllLuckyPaper() const;
    /// Returns the items that strengthen equipment.
    Items GetAllEquipBalls() const;
    /// Sorts by type, the highest first, then by item id.
    static void ItemSort(Items& items);

    /// Returns a stack, or null. Items that stand for a currency get a stack with the player's amount.
    Ptr<User_item> GetUserBag(int32_t iid) const;
    /// Returns the first stack of hero letters with that owner.
    Ptr<User_item> GetUserItemByUID(int32_t uid) const;
    // These raise no signals.
    void RemoveUserBag(int32_t iid);
    void RemoveUserBag(const User_item& item);
    void RemoveUserBag(int32_t iid, int32_t count);

    /// Returns how much the player has of a thing, by its code: "i_1001", "e_30101", "gold", "pf_1002" for cards of a hero, "pf" for
    /// those of the main role. A count behind it ("i_1001:5") is ignored.
    int64_t GetUserHasNum(std::string_view thing) const;
    int64_t GetUserHasNum(const Base_item& row) const;
    int64_t GetUserHasNum(const User_item& item) const;
    int64_t GetUserHasNum(const Base_rune& row) const;
    /// The same for any of these, such as the content of a cell. Other things count 0.
    int64_t GetUserHasNum(const std::same_as<Any> auto& thing) const { return CountOf(thing); }
    /// Returns whether the player has all of "i_1001:5,gold:100". With `isTip` a notice names the first thing that is short.
    bool GetUserIsHasNum(std::string_view costs, bool isTip) const;
    /// Returns the player's amount of a currency by the id of its item or by its key, or -1 if there is no such currency.
    static int64_t getCoinByID(int32_t id);
    static int64_t getCoinByID(std::string_view key);

    /// Uses one item of a stack, by the id of its record, and shows what it brings.
    static void UseItemOneBox(int32_t id, Component& owner, std::function<void()> done = {});
    /// Uses the whole stack.
    static void UseItemOneKey(int32_t id, Component& owner, std::function<void()> done = {});
    /// Shows awards of used items: a notice for each card, the usual pop-up for the rest.
    static void TipAwardCard(const std::string& awards);

    /// Sent for each entry of a reply, with the changed stack, or null if it is new or gone.
    Signal<Ptr<User_item>> onValueChanged;
    Signal<int32_t> onValueChanged_iid;
    /// Sent once for each reply, with the item ids of its entries. Screens redraw here.
    Signal<std::vector<int32_t>> OnItemValueChange;

    NewThings<User_item> newItems;
    RecordList<User_item> queue;

    CachedTable<Base_item> ListBaseItem { "base_item" };

private:
    void AddUserBag(const json::object& row);
    int64_t CountOf(const Any& thing) const;
};
