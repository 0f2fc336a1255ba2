#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/newthings.h"
#include "data/ports/port.h"
#include "data/base/recordlist.h"
#include "data/tables/rides.h"

struct User_ride;
struct User_ride_beast;
struct User_ride_chip;

/// The player's mounts, their fragments and souls.
class RidePort : public Port {
public:
    void Load(const json::value& value);
    void LoadChip(const json::value& value);
    void LoadSoul(const json::value& value);
    void _FightEndChipCheck() { newChips.HandOver(TipType::ride_chip); }
    void Destroy() override;

    /// Without those that still hatch, if `includeSpecial` is false.
    std::vector<Ptr<User_ride>> GetUserRides(bool includeSpecial) const;
    Ptr<Base_ride> SelectFirstBase(int32_t rid) { return ListBase.Find(rid); }
    Ptr<Base_ride_beast> SelectFirstBaseBeast(int32_t bid) { return ListBaseBeast.Find(bid); }

    Signal<> onValueChanged, onValueChangedChip, onValueChangedSoul;
    NewThings<User_ride_chip> newChips;
    RecordList<User_ride> queue;
    RecordList<User_ride_chip> queueChip;
    RecordList<User_ride_beast> queueSoul;

    /// Those that players can have.
    CachedTable<Base_ride> ListBase { "base_ride", "", "isShow = 1" };
    CachedTable<Base_ride_beast> ListBaseBeast { "base_ride_beast" };
};
