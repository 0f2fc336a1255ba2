#pragma once

#include "testing/client.h"
#include "testing/ordinarylife.h"

/// Simulates the days of a new player who pays nothing and comes three times a day.
class Diary {
public:
    /// With `hasFights`, uncertain fights are really played, so a day takes some seconds longer.
    Diary(Client& client, bool hasFights);

    struct Day {
        int64_t level = 0, power = 0, gold = 0, pearls = 0, stamina = 0, fights = 0;
        std::vector<std::string> opened; // features and chapters that were unlocked
        std::vector<std::string> lost, won; // fights; `won` has only those that had been lost before
    };
    /// Plays one day with three visits, and returns what the player has reached.
    Day Live();
    /// Plays the story up to that level at once, rather than day by day.
    void RaiseTo(int32_t lv) { life_.RaiseTo(lv); }

    /// Returns the power of a player's line-up, as a client computes it.
    static int64_t PowerOf(const server::Player& player);

private:
    Client& client_;
    server::Player& player_;
    OrdinaryLife life_;
    std::set<std::string> lost_; // fights that were lost and haven't been won since
    int64_t begin_, days_ = 0;
};
