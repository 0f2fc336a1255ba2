#include "sdk/records.h"

#include "platform/describe.h"
#include "platform/values/members.h"

DESCRIBE(ZephykPayInfo, cporderid, price, fpid, openid, productName, productInfo, paytype, userId, userName, userLv, userVipLv,
    userPartyName, userSpar, userServerId, userServerName, userCreateT, extra, sparName, property, isTestServer)
DESCRIBE(ZephykExtendDataInfo, type, openid, userId, userName, userLv, userServerId, userServerName, userSpar, userCreateT, userVipLv,
    userPartyId, userPartyName, power, sparName, gender, professionid, profession, partyroleid, partyrolename, friendlist, purchase_price,
    isTestServer)

json::object ZephykExtendDataInfo::Json() const
{
    json::object all;
    for (const char* event : { Type_FirstOpen, Type_SignUp, Type_CreateRole, Type_EnterGame, Type_LvUp, Type_Tutorial, Type_Purchase,
             Type_OpenCharge, Type_CheckoutStart, Type_Share })
        all[event] = event;
    const json::value members = ToJson(*this);
    for (const auto& [name, value] : members.as_object())
        all[name] = value;
    return all;
}

void ZephykSkuDetail::setData(const json::value& detail)
{
    const auto read = [&](std::string_view name) { return values::TextIn(detail.as_object(), name); };
    fpid = read("fpid");
    price_info = read("price_info");
    price = read("price");
    currency = read("currency");
}
