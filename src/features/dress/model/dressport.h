#pragma once

#include "data/base/cachedtable.h"
#include "data/base/recordlist.h"
#include "data/ports/port.h"
#include "data/tables/dresses.h"

struct User_dress;
struct User_dress_discount;
struct User_dress_pieces;
struct User_dress_suit;

/// The player's costumes, which all belong to the main role, their suits and their pieces. A costume for ever and those of the same
/// kind for some days are one family: `head` is the id of the family, and pieces are counted under it.
class DressPort : public Port {
public:
    using Dresses = std::vector<Ptr<User_dress>>;
    using Suits = std::vector<Ptr<User_dress_suit>>;

    DressPort();

    void Load(const json::value& value);
    void LoadPieces(const json::value& value);
    void LoadUserLimit(const json::value& value);
    void Destroy() override;

    const Dresses& GetUserDresses() const { return queue.All(); }
    Dresses GetUserDresses(int32_t career) const;
    /// The worn ones that are in use.
    Dresses GetEquipedUserDresses() const;
    Ptr<User_dress> GetUserDressId(int32_t did) const { return queue.Find(did); }
    bool IsContainDressId(int32_t did) const { return bool(queue.Find(did)); }
    /// The player has a costume of that family that hasn't ended.
    bool IsUserHaveSameDresses(const Base_dress& row) const;
    /// The player has gained this very look for ever.
    bool IsOwnedForGood(const Base_dress& row) const;
    /// Costumes that activities give aren't for sale, nor those that ask for a higher VIP level.
    static bool IsDressCanBuy(const Base_dress& row);
    /// Takes a costume away that has ended, by its `did`, or else by the id of its record.
    void DelectDress(int32_t id);

    const Suits& GetUserDressSuits() const { return suits_; }
    Suits GetUserDressSuits(int32_t career) const;
    /// Those with more than one costume.
    Suits GetIsCollectedUserDressSuits() const;
    Ptr<User_dress_suit> GetUserDressSuitId(int32_t dsid) const;
    bool IsContainDressSuitId(int32_t dsid) const { return bool(GetUserDressSuitId(dsid)); }

    /// How many pieces there are of a family, whose id is a text.
    int32_t GetDressPieces(std::string_view head) const;
    /// The pieces are enough to make the costume.
    bool IsReadyToMerge(const Base_dress& row) const;
    /// The piece of that costume, or null without such a costume.
    Ptr<Base_dress_chip> GetDressChip(int32_t did) const { return ListBaseDress.Find(did) ? New<Base_dress_chip>(did) : nullptr; }

    Ptr<Base_dress_discount> GetBaseDressDiscount(int32_t id) const { return discounts_.Find(id); }
    /// The offer for a limited time still runs.
    bool IsShowDressDiscount() const;

    /// Raised once for each reply with costumes.
    Signal<> onValueChanged;
    Signal<Ptr<User_dress_discount>> onValueChangedDiscount;
    RecordList<User_dress> queue;
    RecordList<User_dress_pieces> queuePieces;
    Ptr<User_dress_discount> userDressDiscount;
    bool bUpgradeShow = false; // the window of the offer has to open by itself
    /// Called when the window of the main role has closed.
    std::function<void()> OnCloseDress;

    CachedTable<Base_dress> ListBaseDress { "base_dress" };

private:
    void AddToSuit(const Ptr<User_dress>& dress);

    Suits suits_; // in the order in which they appeared
    CachedTable<Base_dress_discount> discounts_ { "base_dress_discount" };
};
