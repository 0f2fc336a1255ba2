#pragma once

#include "data/tables/fwd.h"

#include <cstdint>
#include <string>

struct User_plan_egg;

/// How an egg of the egg game can be broken at the moment. Whoever can't do it for nothing or with its item pays pearls.
struct EggBreak {
    enum class Way : uint8_t { Time, Times, Item };

    /// `user` is the player's record of the plan, or null.
    EggBreak(const Base_plan_egg& egg, const User_plan_egg* user, int32_t now);

    Way way = Way::Time;
    bool isKnown = true; // false while the player's record is missing, on which this way depends
    bool isOpen = false; // needs no pearls
    int32_t left = 0; // seconds until it is free again; free breaks that are left; or the number of items that the player has
    int32_t price = 0; // in pearls
    int32_t item = 0, need = 0; // the item that pays, and how many of it
};

/// What the exchange needs of an item of the egg game, by a text such as "ei_1:5,ei_2:3". 0 if it doesn't name it.
int32_t EggItemNeed(const std::string& costs, int32_t item);
/// The possible prizes of an egg: each only once, and without what stands behind its count.
std::string EggPrizes(const std::string& awards);
