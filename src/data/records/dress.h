#pragma once

#include "data/base/row.h"
#include "data/base/property.h"
#include "data/base/record.h"

struct Base_dress;
struct Base_dress_chip;
struct Base_dress_suit;

/// A costume.
struct User_dress : Record<User_dress> {
    Ptr<Base_dress> BaseDress() const;
    /// What it gives while worn, and what for having it.
    const ::Property& Property() const;
    const ::Property& PropertyCollect() const;

    /// What the player's costumes give to every hero. Kept until somebody says that it changed.
    static const ::Property& PerminentProperty();
    static void UpdatePerminentProperty();
    /// What costumes give to a main role of that sex and its heroes: all that are worn, and the collection.
    static ::Property SumOf(const std::vector<Ptr<User_dress>>& dresses, int32_t sex);
    /// The shares that all worn ones add: "pAtk%".
    static ::Property SharesOf(const std::vector<Ptr<User_dress>>& dresses, int32_t sex);

    int32_t id = 0, uid = 0, did = 0, equip = 0;
    bool isshow = false;
    int32_t validtime = 0; // when it ends; -1 never
    bool isgain = false, isequip = false;

private:
    Kept<::Property> property_, propertyCollect_;
};

/// A discount on costumes for a limited time.
struct User_dress_discount : Record<User_dress_discount> {
    int32_t id = 0, uid = 0, discount = 0, limittime = 0;
};

struct User_dress_pieces : Record<User_dress_pieces> {
    Ptr<Base_dress_chip> GetDressChip() const;

    int32_t id = 0, uid = 0, did = 0, num = 0;
};

/// The player's costumes of one suit; suit 0 holds those without one.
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
    bool IsCollected() const { return dsid != 0 && dresses->size() > 1; }
    /// Shares the list of costumes.
    Ptr<User_dress_suit> Copy() const { return New<User_dress_suit>(*this); }

    int32_t uid = 0, dsid = 0;
    Ptr<Dresses> dresses = New<Dresses>();
    int32_t carrer = 0;
};

struct User_dress_new : Record<User_dress_new> {
    int32_t id = 0, uid = 0, pieces = 0, validtime = 0, isgain = 0, isequip = 0;
};
