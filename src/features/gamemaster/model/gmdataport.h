#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/texts/rows.h"

/// The commands of the game masters' tool.
class GM_DataPort : public Port {
public:
    const std::vector<Ptr<Base_GMData>>& listData() { return listData_.All(); }
    /// Returns the command with this id, or null.
    Ptr<Base_GMData> getBaseDataFirst(int32_t id) { return listData_.Find(id); }
    void Destroy() override { listData_.Clear(); }

private:
    CachedTable<Base_GMData> listData_ { "base_GMData" };
};
