#include "data/shop/cardport.h"

#include "data/base/loads.h"
#include "data/shop/records.h"

static const bool registered = DataPort::chargeCard.Register() && Loads("user_charge_card", DataPort::chargeCard, &ChargeCardPort::Load);

void ChargeCardPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { Refresh(userChargeCard, row); });
    onValueChanged();
}
