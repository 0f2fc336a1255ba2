#pragma once

#include "platform/data.h"

#include <functional>

/// The award for the first recharge.
class PortFirstChargeAward {
public:
    explicit PortFirstChargeAward(std::string award)
        : award(std::move(award))
    {
    }

    void getAwardToSever(std::function<void(const json::object&)> answer);
    /// Whether the award holds such a thing as "i_101".
    bool IsHaveItem(std::string_view thing) const;

    std::string award;
};
