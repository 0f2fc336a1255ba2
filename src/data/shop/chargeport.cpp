#include "data/shop/chargeport.h"

#include "core/above/publisher.h"
#include "data/base/loads.h"
#include "data/shop/rows.h"
#include "platform/values/members.h"

static const bool registered = DataPort::charge.Register() && Loads("base_charge", DataPort::charge, &Port_Charge::Load)
    && OnReplyKey(
        "user_purse", [](const json::value& purse, auto&) { DataPort::charge->purse = values::LongIn(purse.as_object(), "cents"); })
    && OnReplyKey("(prices)", [](auto&, auto&) { above::publisher->AskPrices(); }); // asks the app store for its prices

void Port_Charge::Load(const json::value& value)
{
    listBaseCharge.clear();
    ForEachRow(value, [this](const json::object& row) { listBaseCharge.push_back(NewRecord<Base_charge>(row)); });
}
