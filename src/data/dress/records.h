#pragma once

#include "data/base/record.h"
#include "data/base/row.h"
#include "data/fights/property.h"

struct Base_dress;
struct Base_dress_chip;
struct Base_dress_suit;

/// A costume that the player owns.
struct User_dress : Record<User_dress> {
    Ptr<Base_dress> BaseDress() const;
    /// Return the attributes that the costume adds while it is worn, and those that it adds by being owned.
    const ::Property& Property() const;
    const ::Property& PropertyCollect() const;

    /// Returns what the player's costumes add to every hero. The result is cached, so call UpdatePerminentProperty when the costumes have
    /// changed.
    static const ::Property& PerminentProperty();
    static void UpdatePerminentProperty();
    /// Returns what costumes add to a main role of that sex and its heroes: the attributes of all worn costumes, and those for owning
    /// costumes that never expire.
    static ::Property SumOf(const std::vector<Ptr<User_dress>>& dresses, int32_t sex);
    /// Returns the percentages ("pAtk%") that all worn costumes add.
    static ::Property SharesOf(const std::vector<Ptr<User_dress>>& dresses, int32_t sex);

    int32_t id = 0, uid = 0, did = 0, equip = 0;
    bool isshow = false;
    int32_t validtime = 0; // when the costume expires; -1 if never
    bool isgain = false, isequip = false;

private:
    Kept<::Property> property_, propertyCollect_;
};

/// A discount on costumes for a limited time.
struct User_dress_discount : Record<User_dress_discount> {
    int32_t id = 0, uid = 0, discount = 0, limittime = 0;
};

/// The player's fragments of one costume.
struct User_dress_pieces : Record<User_dress_pieces> {
    Ptr<Base_dress_chip> GetDressChip() const;

    int32_t id = 0, uid = 0, did = 0, num = 0;
};

/// The player's costumes that belong to one suit; suit 0 contains those that belong to none.
struct User_dress_suit {
    using Dresses = std::vector<Ptr<User_dress>>;

    User_dress_suit() = default;
    User_dress_suit(int32_t uid, int32_t dsid, int32_t carrer)
        : uid(uid)
        , dsid(dsid)
        , carrer(carrer)
    {
    }

    Ptr<Base_dress_suit> BaseDressSuit() const;
    /// Returns whether the player has several costumes of the suit.
    bool IsCollected() const { return dsid != 0 && dresses->size() > 1; }
    /// Returns a copy that shares the list of costumes.
    Ptr<User_dress_suit> Copy() const { return New<User_dress_suit>(*this); }

    int32_t uid = 0, dsid = 0;
    Ptr<Dresses> dresses = New<Dresses>();
    int32_t carrer = 0;
};

struct User_dress_new : Record<User_dress_new> {
    int32_t id = 0, uid = 0, pieces = 0, validtime = 0, isgain = 0, isequip = 0;
};
