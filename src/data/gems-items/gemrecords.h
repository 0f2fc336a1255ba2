#pragma once

#include "data/base/record.h"
#include "data/gems-items/goods.h"

struct Base_gem;

/// A stack of gems.
struct User_gem : Record<User_gem>, ISell {
    User_gem() = default;
    User_gem(int32_t gid, int32_t num)
        : gid(gid)
        , num(num)
    {
    }
    User_gem(int32_t uid, int32_t gid, int32_t num)
        : uid(uid)
        , gid(gid)
        , num(num)
    {
    }

    Ptr<Base_gem> BaseGem() const;
    Ptr<User_gem> Copy() const;
    std::string price() const override;
    /// Always throws, because gems can't be sold.
    std::string sellValue() const override;

    int32_t id = 0, uid = 0, gid = 0, num = 0;
};
