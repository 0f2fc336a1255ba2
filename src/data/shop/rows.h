#pragma once

#include "data/base/record.h"
#include "data/base/row.h"

#include <array>

/// An offer in an exchange shop.
struct Base_shop : Record<Base_shop> {
    int32_t id = 0, type = 0;
    std::string award;
    int32_t price = 0;
    std::string payType;
    int32_t hot = 0, isShow = 0, buylv = 0;
};

/// An offer in the point shop.
struct Base_point_shop : Record<Base_point_shop> {
    int32_t id = 0;
    std::string award;
    int32_t payType = 0, price = 0, hot = 0, isShow = 0;
};

/// One prize of the draws for the collection. `ratio` alone decides how often it comes; `pitNum` and `lastNum` only say whether the preview
/// shows it.
struct Base_box_pokedex {
    int32_t id = 0;
    std::string award, name, ratio, pitNum, lastNum, rebate;
};

/// An offer that the player pays with the points from card draws ("pumpScore").
struct Base_box_score_shop {
    int32_t id = 0;
    std::string name, award;
    int32_t quality = 0;
    std::string info;

    /// Returns how many the next purchase (or the given one) gives, and how many points it costs.
    std::array<int32_t, 2> numOrScore() const;
    std::array<int32_t, 2> numOrScore(int32_t purchase) const;
};

/// One kind of card draw.
struct Base_box_treasure {
    int32_t type = 0;
    std::string name, cost, cost_item;
    int32_t quality = 0;
    std::string preview_ratio, preview_hero;
};

/// One recharge product offered in the player's zone and channel.
struct Base_charge : Record<Base_charge> {
    int32_t id = 0;
    std::string picid;
    int32_t zoneid = 0, channelid = 0;
    std::string fpid;
    int32_t type = 0;
    std::string name;
    float price = 0;
    int32_t spar = 0;
    std::string award;
    int32_t prize = 0;
    std::string firtPrize, info;
    int32_t isShow = 0, vip = 0, status = 0;
    bool showPos = false;
    std::string currency, symbol, property;
    int32_t sort = 0;
};

/// One advertisement picture of the recharge screen.
struct Base_charge_ads {
    int32_t id = 0;
    std::string name, pic, jump;
    int32_t time = 0;
};

/// The awards of a month card by card kind and number of months. The game doesn't use this table: the awards stand in
/// features/shop/server/recharge.cpp.
struct Base_charge_card_award {
    int32_t id = 0, type = 0, months = 0;
    std::string awards;
};
