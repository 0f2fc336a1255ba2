#pragma once

#include "platform/data.h"

#include <functional>

/// The reward for the player's first recharge.
class PortFirstChargeAward {
public:
    explicit PortFirstChargeAward(std::string award)
        : award(std::move(award))
    {
    }

    /// Asks the server for the reward.
    void getAwardToSever(std::function<void(const json::object&)> answer);
    /// Returns whether the reward contains an item such as "i_101".
    bool IsHaveItem(std::string_view thing) const;

    std::string award;
};
