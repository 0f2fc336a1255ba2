#pragma once

#include "data/base/row.h"
#include "data/fights/property.h"

/// A mount. It adds the attributes in `property`, and those in `collectProperty` by being owned. `coin` and `food` only belong to an older
/// price of its levels; Base_ride_exp has the present one.
struct Base_ride {
    int32_t id = 0;
    std::string name;
    int32_t groupId = 0, grade = 0, quality = 0, rare = 0;
    std::string typeinfo;
    int32_t lvMax = 0, exId = 0, nextId = 0, skillId = 0;
    std::string property, collectProperty, propertyUp, propertyGradeUp;
    int32_t shopId = 0, achvId = 0, activityId = 0;
    std::string info, urlPic, urlSwf;
    float coin = 0;
    int32_t stone = 0, showMan = 0;
    std::string sound;
    int32_t vip = 0;
    std::string getway;
    int32_t synnum = 0;
    std::string cam_pos;
    int32_t signId = 0, firstRecharge = 0, tower = 0;
    float food = 0;
    int32_t isPokedex = 0;
    std::string cost, upcost;
    int32_t isHatch = 0;
    float move = 0;
    std::string jump, nobuyinfo, beast;
    int32_t isShow = 0;

    /// Returns the attributes at level 1.
    const Property& PropertyBase() const;
    const json::object& PropertyData() const;
    const json::object& PropertyDataUp_JS() const;
    const json::object& PropertyGradeUp_JS() const;

private:
    Kept<Property> base_;
    Kept<json::object> data_, up_, gradeUp_;
};

/// A soul that the player can place in a mount, with its attributes.
struct Base_ride_beast {
    int32_t id = 0;
    std::string name;
    int32_t quality = 0;
    std::string info, property, propertyUp, urlPic, urlSwf;

    const json::object& PropertyData() const;
    const json::object& PropertyDataUp() const;

private:
    Kept<json::object> data_, up_;
};

/// One growth step of a mount. `cost` is the price of one feeding; four of them raise the mount. Nothing reads `isupgrade`: a star always
/// comes after ten levels (User_ride::PropertyNextLV).
struct Base_ride_exp {
    int32_t grow = 0, lv = 0, rolelv = 0;
    bool isupgrade = false;
    int32_t grade = 0, star = 0, exp = 0;
    std::string cost;
};

/// A mount's fragment, as an entry of type "rf" in a list of rewards refers to it.
struct Base_RideChip {
    int32_t id = 0, rid = 0;

    Base_RideChip() = default;
    explicit Base_RideChip(int32_t rid)
        : rid(rid)
    {
    }

    /// Returns the mount, or null if it is disabled.
    const Ptr<Base_ride>& BaseRide() const;

private:
    Kept<Ptr<Base_ride>> ride_;
};
