#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/port.h"
#include "data/base/recordlist.h"
#include "data/tables/dresses.h"

struct User_dress;
struct User_dress_discount;
struct User_dress_pieces;

/// The player's costumes.
class DressPort : public Port {
public:
    DressPort();

    void Load(const json::value& value);
    void LoadPieces(const json::value& value);
    void LoadUserLimit(const json::value& value);
    void Destroy() override;

    const std::vector<Ptr<User_dress>>& GetUserDresses() const { return queue.All(); }
    /// Returns the suit number of the costume that the player wears, or 0.
    int32_t WornSuit() const;
    /// The piece of that costume; none without such a costume.
    Ptr<Base_dress_chip> GetDressChip(int32_t did) const { return ListBaseDress.Find(did) ? New<Base_dress_chip>(did) : nullptr; }

    Signal<> onValueChanged;
    Signal<Ptr<User_dress_discount>> onValueChangedDiscount;
    RecordList<User_dress> queue;
    RecordList<User_dress_pieces> queuePieces;
    Ptr<User_dress_discount> userDressDiscount;
    bool bUpgradeShow = false;
    /// The main role's window has closed.
    std::function<void()> OnCloseDress;

    CachedTable<Base_dress> ListBaseDress { "base_dress" };
};
