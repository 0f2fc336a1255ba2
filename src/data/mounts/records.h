#pragma once

#include "data/base/record.h"
#include "data/base/row.h"
#include "data/fights/property.h"

struct Base_ride;
struct Base_ride_beast;
struct User_skill;

/// A mount.
struct User_ride : Record<User_ride> {
    void Update(const json::object& row);
    /// Returns a mount of the same kind and level, without stars and growth.
    Ptr<User_ride> Copy() const;

    Ptr<Base_ride> BaseRide() const;
    /// Return the attributes that the mount adds now, and those after its next step.
    const ::Property& Property() const;
    const ::Property& PropertyNextLV() const;
    /// Returns the attributes that the player gains by owning the mount.
    const ::Property& PropertyCollect() const;
    /// Returns the skill that the mount gives to the main role.
    Ptr<User_skill> UserSkill() const;
    bool IsHatching() const { return lv == 0 && hatchTime > 0; }

    /// Returns the attributes from the player's whole collection of mounts. The result is cached, so call UpdatePerminentProperty when the
    /// collection has changed.
    static const ::Property& PerminentProperty();
    static void UpdatePerminentProperty();

    int32_t id = 0, uid = 0, rid = 0, lv = 0; // `lv` 0 means that it is still an egg
    int32_t equip = 0; // above 0 if the normal line-up rides it
    int32_t status = 0; // 1 if this is the active form among the forms of the same mount
    int32_t exp = 0, grade = 0, star = 0, starAdd = 0, grow = 0;
    bool equipTower = false, isUsed = false, equipPig = false, equipMaid = false, equipLadder = false;
    int32_t equipGuild = 0, revival = 0, hatchTime = 0;

private:
    ::Property At(int32_t levels, int32_t stars) const;

    struct Derived {
        Kept<::Property> now, next, collect;
        Kept<Ptr<User_skill>> skill;
    };
    Derived derived_;
};

/// A soul that improves a mount.
struct User_ride_beast : Record<User_ride_beast> {
    Ptr<Base_ride_beast> BaseData() const;

    // `rid` is the mount that the beast belongs to, and `pos` its place there
    int32_t id = 0, uid = 0, bid = 0, lv = 0, exp = 0, rid = 0, pos = 0;
};

/// The player's pieces of one mount.
struct User_ride_chip : Record<User_ride_chip> {
    Ptr<Base_ride> BaseRide() const;

    int32_t id = 0, uid = 0, rfid = 0, num = 0;
};

struct User_riding {
    int32_t id = 0;
    std::string uid;
    int32_t iid = 0, slv = 0, card = 0;
};
