#pragma once

#include "data/base/port.h"

#include <optional>

struct Base_charge;

/// Offers that players buy with real money.
class Port_Charge : public Port {
public:
    void Load(const json::value& value);
    const std::vector<Ptr<Base_charge>>& GetListBaseCharge() const { return listBaseCharge; }

    std::vector<Ptr<Base_charge>> listBaseCharge;
    std::optional<int64_t> purse; // the cents with which the server pays for purchases, unless these cost real money
};
