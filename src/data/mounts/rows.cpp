/*
 * Binds the mount tables' columns to the row structs and parses their JSON text columns on demand.
 * The attribute columns stay strings when a row is loaded; an accessor turns one into a Property
 * or JSON object and keeps the result in the row, so the returned reference must not outlive that
 * row.
 */
#include "data/mounts/rows.h"

#include "data/base/derive.h"
#include "data/base/table.h"

using namespace tables;

TABLE("base_ride", Base_ride, id, name, groupId, grade, quality, rare, typeinfo, lvMax, exId, nextId, skillId, property, collectProperty,
    propertyUp, propertyGradeUp, shopId, achvId, activityId, info, urlPic, urlSwf, coin, stone, showMan, sound, vip, getway, synnum,
    cam_pos, signId, firstRecharge, tower, food, isPokedex, cost, upcost, isHatch, move, jump, nobuyinfo, beast, isShow)

const Property& Base_ride::PropertyBase() const
{
    return base_([this] { return Property::Read(property); });
}
const json::object& Base_ride::PropertyData() const
{
    return data_([this] { return ObjectOf(property); });
}
const json::object& Base_ride::PropertyDataUp_JS() const
{
    return up_([this] { return ObjectOf(propertyUp); });
}
const json::object& Base_ride::PropertyGradeUp_JS() const
{
    return gradeUp_([this] { return ObjectOf(propertyGradeUp); });
}

TABLE("base_ride_beast", Base_ride_beast, id, name, quality, info, property, propertyUp, urlPic, urlSwf)

const json::object& Base_ride_beast::PropertyData() const
{
    return data_([this] { return ObjectOf(property); });
}
const json::object& Base_ride_beast::PropertyDataUp() const
{
    return up_([this] { return ObjectOf(propertyUp); });
}

TABLE("base_ride_exp", Base_ride_exp, grow, lv, rolelv, isupgrade, grade, star, exp, cost)

DESCRIBE(Base_RideChip, id, rid)

const Ptr<Base_ride>& Base_RideChip::BaseRide() const
{
    // The fragment's `rid`, not its own `id`, is bound to `id=?`. A mount whose `isShow` is 0
    // therefore gives null, which callers must check.
    return ride_([this] { return DBH().SelectFirstDB<Base_ride>("base_ride", "id=? and isShow=1", {}, { rid }); });
}
