#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/dress/rows.h"

struct User_dress;
struct User_dress_discount;
struct User_dress_pieces;
struct User_dress_suit;

/// The player's costumes, the suits that they form, and pieces of costumes. All of them are for the main role. A permanent costume and its
/// versions for some days are one family; `head` is the family's id, under which pieces are counted.
class DressPort : public Port {
public:
    using Dresses = std::vector<Ptr<User_dress>>;
    using Suits = std::vector<Ptr<User_dress_suit>>;

    DressPort();

    /// Loads the costumes in a reply. New ones are added to their suits.
    void Load(const json::value& value);
    void LoadPieces(const json::value& value);
    /// Loads the costume offers in a reply, and keeps only the one with the highest `discount`, which is the id of its row in
    /// base_dress_discount.
    void LoadUserLimit(const json::value& value);
    void Destroy() override;

    const Dresses& GetUserDresses() const { return queue.All(); }
    Dresses GetUserDresses(int32_t career) const;
    /// Returns the worn costumes. Costumes that this version of the game doesn't use (`isopen`) are left out.
    Dresses GetEquipedUserDresses() const;
    Ptr<User_dress> GetUserDressId(int32_t did) const { return queue.Find(did); }
    bool IsContainDressId(int32_t did) const { return bool(queue.Find(did)); }
    /// Returns whether the player has a costume of this family that hasn't expired.
    bool IsUserHaveSameDresses(const Base_dress& row) const;
    /// Returns whether the player has this costume permanently. It can have several ids, which share a picture.
    bool IsOwnedForGood(const Base_dress& row) const;
    /// Returns whether the player's VIP level is high enough for the costume, and it doesn't come from the collector's draw. This is also
    /// true for costumes without a price, which aren't sold; see DressRules::IsForSale.
    static bool IsDressCanBuy(const Base_dress& row);
    /// Removes an expired costume. `id` is its `did`, or else the id of its record.
    void DelectDress(int32_t id);

    const Suits& GetUserDressSuits() const { return suits_; }
    Suits GetUserDressSuits(int32_t career) const;
    /// Returns the suits of which the player has more than one costume.
    Suits GetIsCollectedUserDressSuits() const;
    Ptr<User_dress_suit> GetUserDressSuitId(int32_t dsid) const;
    bool IsContainDressSuitId(int32_t dsid) const { return bool(GetUserDressSuitId(dsid)); }

    /// Returns the number of pieces that the player has of a family.
    int32_t GetDressPieces(std::string_view head) const;
    /// Returns whether the player has enough pieces to make the costume.
    bool IsReadyToMerge(const Base_dress& row) const;
    /// Returns the piece that belongs to a costume, or null if there is no such costume.
    Ptr<Base_dress_chip> GetDressChip(int32_t did) const { return ListBaseDress.Find(did) ? New<Base_dress_chip>(did) : nullptr; }

    Ptr<Base_dress_discount> GetBaseDressDiscount(int32_t id) const { return discounts_.Find(id); }
    /// Returns whether there is an offer of costumes for a limited time.
    bool IsShowDressDiscount() const;

    /// Called once for each reply that contains costumes.
    Signal<> onValueChanged;
    Signal<Ptr<User_dress_discount>> onValueChangedDiscount;
    RecordList<User_dress> queue;
    RecordList<User_dress_pieces> queuePieces;
    Ptr<User_dress_discount> userDressDiscount;
    bool bUpgradeShow = false; // whether the window of the offer must open automatically
    /// Called when the window of the main role has closed.
    std::function<void()> OnCloseDress;

    CachedTable<Base_dress> ListBaseDress { "base_dress" };

private:
    void AddToSuit(const Ptr<User_dress>& dress);

    Suits suits_; // in the order in which the player got them
    CachedTable<Base_dress_discount> discounts_ { "base_dress_discount" };
};
