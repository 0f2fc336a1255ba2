#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "platform/orderedmap.h"

struct Base_planShop;
struct User_planShop;

/// What the shops of the running plans sell, and what the player has bought there.
class Port_PlanShop : public Port {
public:
    void LoadShopBase(const json::value& rows);
    void LoadActivityShop(const json::value& rows);
    void Destroy() override;

    const std::vector<Ptr<Base_planShop>>& listData() const { return baseActShop; }
    /// Returns the record of the player's purchases of an article, or null if there are none.
    Ptr<User_planShop> GetUserShop(int32_t pid, int32_t aid) const;

    /// The articles of all plans, sorted by type, then by id.
    std::vector<Ptr<Base_planShop>> baseActShop;
    OrderedMap<int32_t, RecordList<User_planShop>> dicUserActShop;
};
