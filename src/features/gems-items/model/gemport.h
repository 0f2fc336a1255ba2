#pragma once

#include "data/base/cachedtable.h"
#include "data/base/recordlist.h"
#include "data/ports/port.h"
#include "data/tables/items.h"

struct User_equip;
struct User_gem;

/// The player's loose gems, with one stack for each gem, and the tables of gems. Gems that are set into equipment belong to its
/// records.
class Port_gem : public Port {
public:
    using Gems = std::vector<Ptr<User_gem>>;

    Port_gem();

    void Load(const json::value& value);
    void Destroy() override;

    const Gems& GetAllUserGem() const { return queue.All(); }
    /// Returns a copy of the list with the highest level first, then by kind.
    Gems Sorted() const;
    Ptr<User_gem> GetUserGemByGid(int32_t gid) const { return queue.Find(gid); }
    /// Returns how many there are in the bag and in equipment.
    int32_t GetGemAllNumByGid(int32_t gid) const;
    /// Returns the stacks of all kinds that a text such as "1,4" names.
    Gems GetTypeUserGem(std::string_view types) const;
    /// Returns the gems that are set into these pieces, as new stacks.
    static Gems GetUserGemByEquips(const std::vector<Ptr<User_equip>>& pieces);
    /// Creates a stack that isn't in the bag. It belongs to the player if `uid` is -1.
    static Ptr<User_gem> GetNewUserGem(int32_t gid, int32_t num, int32_t uid = -1);
    // These raise no signals.
    void RemoveUserBag(int32_t gid);
    void RemoveUserBag(const User_gem& gem);

    Ptr<Base_gem> GetBaseByID(int32_t id) const { return ListBaseGem.Find(id); }
    /// Returns the gem that is made of gems with this id, or null if they have the highest level.
    Ptr<Base_gem> GetNextOf(int32_t gid) const;
    /// Returns how many gems can be composed at a time.
    static int32_t HeChengNum();
    /// Returns the chance, from 0 to 1, that so many gems become a better one.
    static float ComposeChance(int32_t count);

    /// Returns what it costs to open the next socket of a piece, or null.
    Ptr<Base_gem_punching> GetPunching(const User_equip& piece) const;

    /// Asks the player, then composes whatever can be composed. Without anything to compose, it only says so. `isTip` shows notices.
    void OneKeyComposeGemAPI(std::function<void(const json::object& reply)> toApiCompositeCB, bool isTip);

    /// Sent for each entry of a reply, with the changed stack, or null if it is new or gone.
    Signal<Ptr<User_gem>> onValueChanged;
    /// Sent once for each reply that has gems. Screens redraw here.
    Signal<> OnGemValueChange;

    RecordList<User_gem> queue;
    CachedTable<Base_gem> ListBaseGem { "base_gem" };
    CachedTable<Base_gem_compose> ListBaseGemCompose { "base_gem_compose" };
    CachedTable<Base_gem_change> ListBasegemChange { "base_gem_change" };
    CachedTable<Base_gem_punching> ListBaseGemPunching { "base_gem_punching" };

private:
    void AddUserGem(const json::object& row);
};
