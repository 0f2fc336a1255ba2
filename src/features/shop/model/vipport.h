#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/port.h"
#include "data/tables/levels.h"

struct User_vip;

/// The player's VIP level and what each level grants. The server has its own level, `User::vip`: limits go by that one.
class VipPort : public Port {
public:
    void Load(const json::value& value);
    void Destroy() override { onValueChange.RemoveAll(); }

    /// Worked out from all that the player ever charged.
    int32_t VipLv() const;
    Ptr<Base_vip> SelectFirstBase(int32_t lv);
    /// The row of the server's level.
    Ptr<Base_vip> GetCurrLvBase();
    /// The next level that gives more souls than `soulSP`.
    Ptr<Base_vip> SelectFirstBaseSoulSP(int32_t soulSP);
    /// The prize of a level that was reached still waits.
    bool CanReceiveAwards() const;
    /// The lowest level whose prize has that thing, such as "i_1001"; 0 when there is none.
    int32_t AwardInVipLv(std::string_view thing) const;

    Signal<Ptr<User_vip>> onValueChange;
    Ptr<User_vip> userVipPower;

    CachedTable<Base_vip> ListBase { "base_vip" };

private:
    CachedTable<Base_vip> byPrice_ { "base_vip", "needspar" };
};
