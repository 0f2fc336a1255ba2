#include "data/dress/records.h"

#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"

namespace {

/// Reads a number that may be written as text.
int32_t TextOrInt(const json::value& from) { return from.is_string() ? values::ParsedInt(from) : values::Int(from); }

/// For keys whose presence counts, whatever their value is.
int32_t IsThere(const json::value&) { return 1; }

}

RECORD(User_dress)
{
    KEYS(Int, id);
    KEYS(ParsedInt, uid);
    KEYS(Int, did);
    KEYS(IsThere, equip, isshow);
    KEYS(Int, validtime);
    KEYS(ParsedBool, isgain, isequip);
}

RECORD(User_dress_discount)
{
    KEYS(ParsedInt, id, uid);
    KEYS(TextOrInt, discount, limittime);
}

RECORD(User_dress_pieces) { KEYS(ParsedInt, id, uid, did, num); }

RECORD(User_dress_new) { REQUIRED(ParsedInt, id, uid, pieces, validtime, isgain, isequip); }

Ptr<Base_dress> User_dress::BaseDress() const { return Rows<Base_dress>().Find(did); }
Ptr<Base_dress_chip> User_dress_pieces::GetDressChip() const { return DataPort::dress->GetDressChip(did); }
Ptr<Base_dress_suit> User_dress_suit::BaseDressSuit() const { return Rows<Base_dress_suit>().Find(dsid); }

const ::Property& User_dress::Property() const
{
    return property_([this] { return ::Property(*BaseDress()); });
}

const ::Property& User_dress::PropertyCollect() const
{
    return propertyCollect_([this] {
        ::Property one;
        if (const Ptr<Base_dress> row = BaseDress())
            one.InitValueFromJson(row->collectProperty);
        return one;
    });
}

/// Returns whether a main role of this sex can wear the costume. Costumes without a sex fit both; -1 means that there is no main role yet.
static bool IsFor(const Base_dress& row, int32_t sex) { return row.sex == sex || (row.sex == 0 && sex != -1); }

::Property User_dress::SumOf(const std::vector<Ptr<User_dress>>& dresses, int32_t sex)
{
    ::Property sum;
    for (const auto& dress : dresses) {
        const Ptr<Base_dress> row = dress->BaseDress();
        if (!row)
            continue;
        if (dress->isequip && IsFor(*row, sex))
            sum += dress->Property();
        if (dress->isgain && row->IsForGood() && row->sex == sex)
            sum += dress->PropertyCollect();
    }
    return sum;
}

::Property User_dress::SharesOf(const std::vector<Ptr<User_dress>>& dresses, int32_t sex)
{
    ::Property sum;
    for (const auto& dress : dresses) {
        const Ptr<Base_dress> row = dress->isequip ? dress->BaseDress() : nullptr;
        if (!row || !IsFor(*row, sex))
            continue;
        ::Property shares;
        shares.InitValueFromJson(row->property, "%", /*isUpRate=*/true);
        sum += shares;
    }
    sum.isUpRate = true;
    return sum;
}

// Attributes that the player's costumes add to all heroes, cached until the next login.

namespace {

std::optional<::Property> permanent;
const bool registered = DataPort::OfAccount([] { permanent.reset(); });

}

const ::Property& User_dress::PerminentProperty()
{
    if (!permanent) {
        const Ptr<User_pet> role = DataPort::user->Role();
        const Ptr<Base_pet> row = role ? role->BasePet() : nullptr;
        permanent = SumOf(DataPort::dress->GetUserDresses(), row ? row->sex : -1);
    }
    return *permanent;
}

void User_dress::UpdatePerminentProperty() { permanent.reset(); }
