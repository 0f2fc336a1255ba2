#pragma once

#include "data/ports/port.h"

struct Base_charge;

/// Offers that players buy with real money.
class Port_Charge : public Port {
public:
    void Load(const json::value& value);
    const std::vector<Ptr<Base_charge>>& GetListBaseCharge() const { return listBaseCharge; }

    std::vector<Ptr<Base_charge>> listBaseCharge;
};
