#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/player/rows.h"

struct User_vip;

/// The player's VIP level and the advantages of each level. VipLv() is calculated from the recharges; the server stores a level of its own,
/// `User::vip`, which decides about limits.
class VipPort : public Port {
public:
    void Load(const json::value& value);
    void Destroy() override { onValueChange.RemoveAll(); }

    /// Returns the level that results from all recharges of the player.
    int32_t VipLv() const;
    Ptr<Base_vip> SelectFirstBase(int32_t lv);
    /// Returns the row of the level that the server has stored.
    Ptr<Base_vip> GetCurrLvBase();
    /// Returns the next level with which the player gets more souls than `soulSP` over time.
    Ptr<Base_vip> SelectFirstBaseSoulSP(int32_t soulSP);
    /// Returns whether the player can claim the prize of a level that he has reached.
    bool CanReceiveAwards() const;
    /// Returns the lowest level whose prize contains an award such as "i_1001", or 0 if there is none.
    int32_t AwardInVipLv(std::string_view thing) const;

    Signal<Ptr<User_vip>> onValueChange;
    Ptr<User_vip> userVipPower;

    CachedTable<Base_vip> ListBase { "base_vip" };

private:
    CachedTable<Base_vip> byPrice_ { "base_vip", "needspar" };
};
