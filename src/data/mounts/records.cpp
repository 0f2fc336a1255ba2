#include "data/mounts/records.h"

#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/records.h"

RECORD(User_ride)
{
    KEYS(Int, id, uid, rid, exp, grade, grow, star, starAdd, equip);
    KEYS(Bool, equipTower, isUsed, equipPig, equipMaid, equipLadder);
    KEYS(Int, equipGuild, revival, lv);
    KEYS(Bool, status);
    KEYS(Int, hatchTime);
}

RECORD(User_ride_beast) { REQUIRED(ParsedInt, id, uid, bid, lv, exp, rid, pos); }

RECORD(User_ride_chip)
{
    KEYS(Int, id);
    KEYS(ParsedInt, uid);
    KEYS(Int, rfid, num);
}

namespace {

/// Returns the table row of a mount, or null if the mount is disabled there.
Ptr<Base_ride> ShownRide(int32_t id)
{
    const Ptr<Base_ride> row = Rows<Base_ride>().Find(id);
    return row && row->isShow == 1 ? row : nullptr;
}

}

void User_ride::Update(const json::object& row)
{
    Fill(row);
    derived_ = {};
}

Ptr<User_ride> User_ride::Copy() const
{
    const Ptr<User_ride> copy = New<User_ride>();
    copy->id = id;
    copy->uid = uid;
    copy->rid = rid;
    copy->equip = equip;
    copy->lv = lv;
    return copy;
}

Ptr<Base_ride> User_ride::BaseRide() const { return ShownRide(rid); }
Ptr<Base_ride> User_ride_chip::BaseRide() const { return ShownRide(rfid); }
Ptr<Base_ride_beast> User_ride_beast::BaseData() const { return Rows<Base_ride_beast>().Find(bid); }

/// Returns the attributes of the mount with so many levels above the first one, and so many stars.
::Property User_ride::At(int32_t levels, int32_t stars) const
{
    const Ptr<Base_ride> row = BaseRide();
    ::Property base, perLevel, perStar;
    if (!row)
        return base;
    base.InitValueFromJson(row->property);
    perLevel.InitValueFromJson(row->propertyUp, "", /*isUpRate=*/true);
    perStar.InitValueFromJson(row->propertyGradeUp, "", /*isUpRate=*/true);
    return base + perLevel * static_cast<float>(levels) + perStar * static_cast<float>(stars);
}

const ::Property& User_ride::Property() const
{
    return derived_.now([this] { return At(lv - 1, starAdd); });
}

const ::Property& User_ride::PropertyNextLV() const
{
    return derived_.next([this] {
        if (lv % 10 != 0)
            return At(lv, starAdd);
        // Every tenth level leads to the next star. The level rises at the same time only if the next growth step belongs to another level.
        const Ptr<Base_ride_exp> step = Rows<Base_ride_exp>().First([this](const auto& row) { return row.grow == grow + 1; });
        return At(step && step->lv != lv ? lv : lv - 1, starAdd + 1);
    });
}

const ::Property& User_ride::PropertyCollect() const
{
    return derived_.collect([this] {
        ::Property one;
        if (const Ptr<Base_ride> row = BaseRide())
            one.InitValueFromJson(row->collectProperty);
        return one;
    });
}

Ptr<User_skill> User_ride::UserSkill() const
{
    static constexpr int32_t place = 5; // in the list of the main role's skills
    return derived_.skill([this] { return New<User_skill>(lv, DataPort::user->data->roleId, BaseRide()->skillId, place); });
}

// Attributes that all mounts in the player's collection add, cached until the account changes.

namespace {

std::optional<::Property> collection;
const bool registered = DataPort::OfAccount([] { collection.reset(); });

}

const ::Property& User_ride::PerminentProperty()
{
    if (!collection) {
        collection.emplace();
        for (const auto& ride : DataPort::ride->GetUserRides(/*includeSpecial=*/false))
            *collection += ride->PropertyCollect();
    }
    return *collection;
}

void User_ride::UpdatePerminentProperty() { collection.reset(); }
