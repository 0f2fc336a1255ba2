#pragma once

#include "data/base/cachedtable.h"
#include "data/base/recordlist.h"
#include "data/ports/newthings.h"
#include "data/ports/port.h"
#include "data/tables/rides.h"

enum class FormationType : int32_t;
struct User_ride;
struct User_ride_beast;
struct User_ride_chip;
struct User_skill;

/// The player's mounts, the pieces that make them, and the souls that they carry.
class RidePort : public Port {
public:
    using Rides = std::vector<Ptr<User_ride>>;

    void Load(const json::value& value);
    void LoadChip(const json::value& value);
    void LoadSoul(const json::value& value);
    void _FightEndChipCheck() { newChips.HandOver(TipType::ride_chip); }
    void Destroy() override;

    /// Leaves out eggs that still hatch, unless `includeSpecial` is true.
    Rides GetUserRides(bool includeSpecial) const;
    /// The player's mount of that row, or its egg.
    Ptr<User_ride> GetUserRideId(int32_t rid) const;
    bool IsContainRideId(int32_t rid) const { return bool(GetUserRideId(rid)); }
    /// Whether the player has this mount, perhaps as an egg or in a later form. There can't be a second one.
    bool HasMount(const Base_ride& row) const;
    /// Returns whether there are enough pieces for a mount that the player lacks.
    bool CanMake(const User_ride_chip& pieces) const;
    Ptr<User_ride> GetUserRidesInMaid() const;
    /// The mount that is ridden in a mode of play. Only guild fights ask for the number of a team.
    Ptr<User_ride> GetEquipedUserRide(FormationType formationType, int32_t guildTeam = 0) const;
    /// The most advanced form in a group of forms that has hatched.
    Ptr<User_ride> GetLastestUserRide(int32_t groupID, const Rides& listUr) const;
    /// The active form in a group. A group with a single form has no other.
    Ptr<User_ride> GetLastStatusUserRide(int32_t groupID, const Rides& listUr) const;
    /// 1 for the first form of its kind, 2 for the one that grows from it, and so on.
    int32_t RideStep(int32_t id) const;

    std::vector<Ptr<User_ride_chip>> GetAllUserChip() const;
    int32_t GetChipNum(int32_t rid) const;
    /// Makes a mount of its pieces.
    void ToHeCheng(Component& owner, int32_t rid, std::function<void(const json::object&)> cb = {});

    /// The souls that no mount carries.
    std::vector<Ptr<User_ride_beast>> GetUserByBagEquip() const;
    /// The soul in one place of a mount. Places count from 1.
    Ptr<User_ride_beast> GetUserByPosEquip(int32_t pos, int32_t rid) const;

    /// It is for sale, and the player has climbed the tower high enough for it.
    static bool IsCanBuyRide(const Base_ride& row);
    /// Returns what it costs to reach a level.
    static int32_t GetRideNextCostCoin(const Base_ride& row, int32_t lv) { return NextCost(row.coin, lv); }
    static int32_t GetRideNextCostFood(const Base_ride& row, int32_t lv) { return NextCost(row.food, lv); }
    /// A mount lends its attributes to skills of type 4 only.
    static Property GetSkillNeedProperty(const User_ride& ride, const User_skill& skill);

    Ptr<Base_ride> SelectFirstBase(int32_t rid) const { return ListBase.Find(rid); }
    Ptr<Base_ride_beast> SelectFirstBaseBeast(int32_t bid) const { return ListBaseBeast.Find(bid); }

    /// Each is raised once for each reply.
    Signal<> onValueChanged, onValueChangedChip, onValueChangedSoul;
    /// Raised for each mount or egg that the player didn't have.
    Signal<Ptr<User_ride>> OnGetNewRide;
    NewThings<User_ride_chip> newChips; // pieces that have become enough for a mount
    RecordList<User_ride> queue;
    RecordList<User_ride_chip> queueChip;
    RecordList<User_ride_beast> queueSoul;

    /// The mounts that players can have.
    CachedTable<Base_ride> ListBase { "base_ride", "", "isShow = 1" };
    CachedTable<Base_ride_beast> ListBaseBeast { "base_ride_beast" };

private:
    static int32_t NextCost(float factor, int32_t lv);
    /// The forms of a group, the first one first.
    std::vector<Ptr<Base_ride>> Group(int32_t groupID) const;
    void LoadOneChip(const json::object& row);
};
