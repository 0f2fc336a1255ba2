#pragma once

#include "data/base/record.h"

struct Base_box_score_shop;

/// The player's draws from the card boxes. The three fields with "ET" are the seconds left until a draw is free; the box port updates them
/// every second.
struct User_box : Record<User_box> {
    int32_t id = 0, uid = 0, oneET = 0;
    bool isGetFirstPrize = false;
    int32_t num = 0, equipOneET = 0, equipNum = 0, pokedexET = 0;
};

struct User_box_pump : Record<User_box_pump> {
    int32_t id = 0, uid = 0, oneET = 0;
    bool isGetFirstPrize = false;
    int32_t num = 0, redNum = 0, limitnum = 0, limitRedNum = 0;
};

struct User_box_show : Record<User_box_show> {
    int32_t id = 0, type = 0;
    std::string time, pid;
};

/// What the player has bought for draw points, as pairs "row:count".
struct User_box_points : Record<User_box_points> {
    /// Returns the number of the next purchase of that row, beginning with 1.
    int32_t num(const Base_box_score_shop& row) const;

    int32_t id = 0, uid = 0;
    std::string opid, rpid;
};

/// The heroes that are on sale for draw points.
struct User_box_points_shop : Record<User_box_points_shop> {
    int32_t id = 0, uid = 0;
    std::string otime, rtime, opid, rpid;
};

struct User_box_free : Record<User_box_free> {
    int32_t id = 0, uid = 0, st = 0, num = 0;
};

/// The player's month card or permanent card.
struct User_charge_card : Record<User_charge_card> {
    void Update(const json::object& row);

    int32_t id = 0, uid = 0;
    bool isBuy = false;
    int64_t buyTime = 0;
    bool isGet = false;
    int32_t daysNum = 0;
    bool isBuyExtreme = false, isGetExtreme = false;
    int64_t buyExtremeTime = 0, todayLogin = 0;
    int32_t mcard_num = 0;
};

/// A recharge offer for a limited time.
struct User_charge_gift : Record<User_charge_gift> {
    void Update(const json::object& row);
    /// Returns the text styles for the page of the offer. Many gifts have none; a text that can't be parsed counts as none.
    const json::value& GiftProperty();
    void UpdateData() { giftProperty_.reset(); }
    /// Returns the share of the usual price that the offer costs.
    float GetCout() const { return price / priceOrg; }

    int32_t uid = 0;
    std::string title, name;
    int32_t statue = 0, sort = 0;
    float price = 0, priceOrg = 0;
    int32_t timeEnd = 0;
    std::string awards;
    int32_t gid = 0;
    std::string pic;
    int32_t spar = 0, ggid = 0;
    std::string symbol;
    int32_t type = 0;
    std::string _color, giftProperty, property, fpid, cost;
    int32_t payType = 0; // 0 for real money, 1 for the items in `cost`

private:
    std::optional<json::value> giftProperty_;
};

struct User_shop : Record<User_shop> {
    int32_t id = 0;
    std::string uid;
    int32_t serverTime = 0;
};

/// The prizes of VIP levels that the player has collected and bought.
struct User_vip : Record<User_vip> {
    int64_t id = 0;
    int32_t uid = 0;
    std::vector<std::string> isGet; // one entry for each VIP level, beginning with 1; "0" until its prize is collected
    std::vector<std::string> buy_gift;
    bool dailyGet = false;
};

struct User_payMoney {
    std::string uid;
    int32_t firstpay = 0, thispay = 0, allpay = 0, payspar = 0, istake = 0;
};
