#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_charge_card;

/// The player's record of the monthly card and the permanent card.
class ChargeCardPort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    Ptr<User_charge_card> userChargeCard;
};
