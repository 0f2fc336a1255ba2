#pragma once

#include "testing/client.h"
#include "testing/ordinarylife.h"

/// The days of somebody who has just begun, pays nothing and comes three times a day.
class Diary {
public:
    /// With real fights a day takes some seconds longer.
    Diary(Client& client, bool hasFights);

    struct Day {
        int64_t level = 0, power = 0, gold = 0, pearls = 0, stamina = 0, fights = 0;
        std::vector<std::string> opened, lost, won; // won are only those that had been lost before
    };
    Day Live();
    /// Without days: plays the story until that level.
    void RaiseTo(int32_t lv) { life_.RaiseTo(lv); }

    /// What a player's line-up comes to, as a client works it out.
    static int64_t PowerOf(const server::Player& player);

private:
    Client& client_;
    server::Player& player_;
    OrdinaryLife life_;
    std::set<std::string> lost_; // and not won since
    int64_t begin_, days_ = 0;
};
