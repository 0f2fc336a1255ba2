#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/gems-items/rows.h"

struct User_equip;
struct User_gem;

/// The gems in the player's bag, with one stack for each kind and level, and the tables of gems. Gems in the sockets of equipment are part
/// of the equipment's records.
class Port_gem : public Port {
public:
    using Gems = std::vector<Ptr<User_gem>>;

    Port_gem();

    /// Loads the gems in a reply. Gems that this version of the game doesn't know are ignored.
    void Load(const json::value& value);
    void Destroy() override;

    const Gems& GetAllUserGem() const { return queue.All(); }
    /// Returns a copy of the list with the highest level first, then by kind.
    Gems Sorted() const;
    Ptr<User_gem> GetUserGemByGid(int32_t gid) const { return queue.Find(gid); }
    /// Returns how many gems with this id the player has, in the bag and in equipment.
    int32_t GetGemAllNumByGid(int32_t gid) const;
    /// Returns the stacks of the types that the text lists, such as "1,4".
    Gems GetTypeUserGem(std::string_view types) const;
    /// Returns the gems in the sockets of these pieces of equipment, as new stacks.
    static Gems GetUserGemByEquips(const std::vector<Ptr<User_equip>>& pieces);
    /// Creates a stack that isn't in the bag. With `uid` -1, it belongs to the player.
    static Ptr<User_gem> GetNewUserGem(int32_t gid, int32_t num, int32_t uid = -1);
    // Removes a stack of gems from the bag, without emitting a signal.
    void RemoveUserBag(int32_t gid);
    void RemoveUserBag(const User_gem& gem);

    Ptr<Base_gem> GetBaseByID(int32_t id) const { return ListBaseGem.Find(id); }
    /// Returns the gem of the next level, which is composed from gems with this id. Null for the highest level.
    Ptr<Base_gem> GetNextOf(int32_t gid) const;
    /// Returns the greatest number of gems that can be composed into one.
    static int32_t HeChengNum();
    /// Returns the chance, from 0 to 1, that composing this number of gems succeeds.
    static float ComposeChance(int32_t count);

    /// Returns the row with the price for opening the next socket of a piece of equipment, or null.
    Ptr<Base_gem_punching> GetPunching(const User_equip& piece) const;

    /// Composes all gems that can be composed, after a confirmation by the player. Messages show the result, or why nothing can be
    /// composed; they are left out if `isTip` is false.
    void OneKeyComposeGemAPI(std::function<void(const json::object& reply)> toApiCompositeCB, bool isTip);

    /// Emitted for each entry of a reply, with the changed stack, or with null if the stack is new or was removed.
    Signal<Ptr<User_gem>> onValueChanged;
    /// Emitted once for each reply that contains gems. Screens are redrawn then.
    Signal<> OnGemValueChange;

    RecordList<User_gem> queue;
    CachedTable<Base_gem> ListBaseGem { "base_gem" };
    CachedTable<Base_gem_compose> ListBaseGemCompose { "base_gem_compose" };
    CachedTable<Base_gem_change> ListBasegemChange { "base_gem_change" };
    CachedTable<Base_gem_punching> ListBaseGemPunching { "base_gem_punching" };

private:
    void AddUserGem(const json::object& row);
};
