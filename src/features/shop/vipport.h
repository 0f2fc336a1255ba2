#pragma once

#include "data/ports/cachedtable.h"
#include "data/ports/port.h"
#include "data/tables/levels.h"

struct User_vip;

/// The player's VIP level and what each level grants.
class VipPort : public Port {
public:
    void Load(const json::value& value);
    Ptr<Base_vip> SelectFirstBase(int32_t lv);

    Signal<Ptr<User_vip>> onValueChange;
    Ptr<User_vip> userVip;

    CachedTable<Base_vip> ListBase { "base_vip" };
};
