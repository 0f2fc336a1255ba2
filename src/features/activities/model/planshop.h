#pragma once

#include "data/ports/port.h"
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
    /// Null when the player has bought nothing of it.
    Ptr<User_planShop> GetUserShop(int32_t pid, int32_t aid) const;

    /// Of all plans: by type, then by id.
    std::vector<Ptr<Base_planShop>> baseActShop;
    OrderedMap<int32_t, RecordList<User_planShop>> dicUserActShop;
};
