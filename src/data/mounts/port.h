#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/mounts/rows.h"
#include "data/things/newthings.h"

enum class FormationType : int32_t;
struct User_ride;
struct User_ride_beast;
struct User_ride_chip;
struct User_skill;

/// The player's mounts, pieces from which mounts can be made, and souls, which are items that improve mounts.
class RidePort : public Port {
public:
    using Rides = std::vector<Ptr<User_ride>>;

    void Load(const json::value& value);
    void LoadChip(const json::value& value);
    void LoadSoul(const json::value& value);
    void _FightEndChipCheck() { newChips.HandOver(TipType::ride_chip); }
    void Destroy() override;

    /// Returns the player's mounts. Eggs are only included if `includeSpecial` is true.
    Rides GetUserRides(bool includeSpecial) const;
    /// Returns the player's mount with this row, which may still be an egg, or null.
    Ptr<User_ride> GetUserRideId(int32_t rid) const;
    bool IsContainRideId(int32_t rid) const { return bool(GetUserRideId(rid)); }
    /// Returns whether the player has this mount, also as an egg or in another form. He can't get a second one then.
    bool HasMount(const Base_ride& row) const;
    /// Returns whether the player has enough pieces for a mount that he doesn't have yet.
    bool CanMake(const User_ride_chip& pieces) const;
    Ptr<User_ride> GetUserRidesInMaid() const;
    /// Returns the mount that is ridden in a mode of the game. `guildTeam` is only used for the guild war.
    Ptr<User_ride> GetEquipedUserRide(FormationType formationType, int32_t guildTeam = 0) const;
    /// Returns the latest form in a group of forms that the player has hatched.
    Ptr<User_ride> GetLastestUserRide(int32_t groupID, const Rides& listUr) const;
    /// Returns the form in a group that the player uses at the moment.
    Ptr<User_ride> GetLastStatusUserRide(int32_t groupID, const Rides& listUr) const;
    /// Returns the number of a form within its group: 1 for the first one, 2 for the one into which it grows, and so on.
    int32_t RideStep(int32_t id) const;

    std::vector<Ptr<User_ride_chip>> GetAllUserChip() const;
    int32_t GetChipNum(int32_t rid) const;
    /// Requests that the server makes a mount from its pieces.
    void ToHeCheng(Component& owner, int32_t rid, std::function<void(const json::object&)> cb = {});

    /// Returns the souls that no mount uses.
    std::vector<Ptr<User_ride_beast>> GetUserByBagEquip() const;
    /// Returns the soul in a place of a mount, or null. Places are counted from 1.
    Ptr<User_ride_beast> GetUserByPosEquip(int32_t pos, int32_t rid) const;

    /// Returns whether the mount is for sale and the player has reached the floor of the tower that it needs.
    static bool IsCanBuyRide(const Base_ride& row);
    /// These two return an older price of a level, which nobody pays: the server takes, and the stable shows, Base_ride_exp::cost.
    static int32_t GetRideNextCostCoin(const Base_ride& row, int32_t lv) { return NextCost(row.coin, lv); }
    static int32_t GetRideNextCostFood(const Base_ride& row, int32_t lv) { return NextCost(row.food, lv); }
    /// Returns the attributes that a mount adds to a skill. Only the skills of mounts get any.
    static Property GetSkillNeedProperty(const User_ride& ride, const User_skill& skill);

    Ptr<Base_ride> SelectFirstBase(int32_t rid) const { return ListBase.Find(rid); }
    Ptr<Base_ride_beast> SelectFirstBaseBeast(int32_t bid) const { return ListBaseBeast.Find(bid); }

    /// Each is called once for a reply that contains such records.
    Signal<> onValueChanged, onValueChangedChip, onValueChangedSoul;
    /// Called for each new mount or egg.
    Signal<Ptr<User_ride>> OnGetNewRide;
    NewThings<User_ride_chip> newChips; // pieces of which the player now has enough for a mount
    RecordList<User_ride> queue;
    RecordList<User_ride_chip> queueChip;
    RecordList<User_ride_beast> queueSoul;

    /// The mounts that players can have; other rows of this table are hidden.
    CachedTable<Base_ride> ListBase { "base_ride", "", "isShow = 1" };
    CachedTable<Base_ride_beast> ListBaseBeast { "base_ride_beast" };

private:
    static int32_t NextCost(float factor, int32_t lv);
    /// Returns the forms of a group in the order in which they grow.
    std::vector<Ptr<Base_ride>> Group(int32_t groupID) const;
    void LoadOneChip(const json::object& row);
};
