#include "vipport.h"

#include "data/ports/loads.h"
#include "data/records/account.h"

static const bool known = DataPort::vip.Register() && Loads("user_vip", DataPort::vip, &VipPort::Load);

void VipPort::Load(const json::value& value)
{
    const bool isFirst = !userVip;
    Refresh(userVip, value);
    if (!isFirst)
        onValueChange(userVip);
}

Ptr<Base_vip> VipPort::SelectFirstBase(int32_t lv)
{
    return ListBase.First([&](const Base_vip& row) { return row.lv == lv; });
}
