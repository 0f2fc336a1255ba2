#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/port.h"
#include "data/base/recordlist.h"
#include "data/tables/items.h"

struct User_gem;

/// The player's gems.
class Port_gem : public Port {
public:
    Port_gem();

    void Load(const json::value& value);
    const std::vector<Ptr<User_gem>>& GetAllUserGem() const { return queue.All(); }
    /// A stack that the port doesn't know. The player's, if `uid` is -1.
    Ptr<User_gem> GetNewUserGem(int32_t gid, int32_t num, int32_t uid = -1) const;
    void Destroy() override;

    Signal<> onValueChanged;
    RecordList<User_gem> queue;

    CachedTable<Base_gem> ListBaseGem { "base_gem" };
};
