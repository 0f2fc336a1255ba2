#pragma once

#include "data/base/fwdrows.h"

#include <cstdint>
#include <string>

struct User_plan_egg;

/// How the player can break an egg of the egg game at the moment: free of charge, with items, or else for pearls.
struct EggBreak {
    enum class Way : uint8_t { Time, Times, Item };

    /// `user` is the player's record of the plan, or null.
    EggBreak(const Base_plan_egg& egg, const User_plan_egg* user, int32_t now);

    Way way = Way::Time;
    bool isKnown = true; // false if the way depends on the player's record and that is missing
    bool isOpen = false; // whether the egg can be broken without pearls
    int32_t left = 0; // Way::Time: seconds until the next free break; Way::Times: free breaks left; Way::Item: items that the player has
    int32_t price = 0; // the price in pearls, if the egg can't be broken without
    int32_t item = 0, need = 0; // the id of the item that pays, and the number needed
};

/// Returns how many of an item an exchange costs, or 0 if the costs don't name it. Example of `costs`: "ei_1:5,ei_2:3".
int32_t EggItemNeed(const std::string& costs, int32_t item);
/// Returns the possible prizes of an egg as "key:count", without duplicates and without any further fields of the entries.
std::string EggPrizes(const std::string& awards);
