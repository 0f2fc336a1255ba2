#pragma once

#include "data/base/record.h"
#include "data/base/row.h"

/// One activity of the activity hall. The server sends times and days of its own, as all activities end with the season
/// (features/activities/server/calendar.h).
struct Base_activity : Record<Base_activity> {
    int32_t id = 0, sort = 0, group = 0;
    std::string name, entrance, time_show, time_s, time_e, time_close, is_activity_sum;
    int32_t sum_start = 0, openType = 0, days = 0;
    std::string property;

    /// Two groups of settings from `property`; null if it contains none.
    const json::value& propertyDataOnce() const { return Parsed().once; }
    const json::value& propertyDataSeven() const { return Parsed().seven; }

    /// Returns whether the activity is over. Its days are counted from the opening of the server, or from the player's first day.
    bool IsEnd() const { return HowDay() < 0; }
    /// Returns the same for activities that may be unlimited, which have 0 days.
    bool HasEnded() const { return days > 0 && IsEnd(); }
    /// Returns how many days of the activity are left; negative after its end.
    int32_t HowDay() const;
    /// Converts the text of a time column to seconds. It means the server's time zone, not the player's.
    static int64_t changeTimer(std::string_view text);

    /// Texts that are null in the row keep their values.
    void Update(const json::object& row);

private:
    struct Settings {
        json::value once, seven;
    };
    const Settings& Parsed() const;

    Kept<Settings> parsed_;
};

/// The periods of a day in which free stamina can be collected.
struct Base_actionGet {
    std::string property;

    /// Returns the periods with the keys "0", "1" and so on; each has "timeS" and "timeE".
    const json::object& propertyData() const;

private:
    Kept<json::object> data_;
};

/// Goods in the shop of an activity.
struct Base_activityShop : Record<Base_activityShop> {
    int32_t id = 0;
    std::string content;
    int32_t type = 0, step = 0, cur = 0, max = 0;
    std::string awards;
    int32_t originalPrice = 0, curPrice = 0, vip = 0;
};

using Base_activity_Shop = Base_activityShop;

/// A prize of which players buy shares in the activity hall. Those of the event "Lucky Shares" stand in
/// features/activities/server/snatch.cpp.
struct Base_activitySnatch {
    int32_t id = 0;
    std::string award;
    int32_t price = 0, max = 0, vip = 0;
};

/// The reward for a total of `sum` pearls that the player has bought or spent; `aid` says which of the two counts.
struct Base_activitySum {
    int32_t id = 0, aid = 0, sum = 0;
    std::string awards;
};

/// What the throw with the number `num` costs and gives in the treasure activity, in pearls.
struct Base_activityTreasure {
    int32_t num = 0, cost = 0, obtain = 0;
};

/// One exchange of an exchange activity.
struct Base_ExchangeActivity {
    int32_t pid = 0;
    std::string left, right;
    int32_t times = -1, index = -1;
};

/// What one exchange takes and gives.
struct Base_ExchangeData {
    int32_t id = 0;
    std::string left, right;
    int32_t num = -1;
};

/// One entry of the seven-day event (a task or a discounted good).
struct Base_seven : Record<Base_seven> {
    int32_t id = 0, days = 0, paging = 0;
    std::string property, name;
    int32_t type = 0;
    std::string info;
    int32_t pid = 0;
    bool istoday = false;
};

/// One kind of seven-day entry with an example text.
struct Base_seven_type : Record<Base_seven_type> {
    int32_t id = 0;
    std::string name, example;
};

/// One sign-in reward.
struct Base_sign {
    int32_t id = 0;
    std::string name;
    int32_t day = 0, month = 0, type = 0;
    std::string prize, property;
};

/// The price of one make-up sign-in.
struct Base_sign_price {
    int32_t id = 0, num = 0, spar = 0;
};

/// One piece of the picture-puzzle event.
struct Base_puzzle {
    int32_t id = 0, type = 0;
    std::string open, param;
    int32_t allnum = 0;
    std::string award;
    int32_t sort = 0;

    const std::string& info() const { return open; }
};

/// A wish with its duration, its price and the possible awards. The game doesn't use this table.
struct Base_wish {
    int32_t id = 0;
    std::string name;
    int32_t time = 0;
    std::string need;
    int32_t goldmin = 0, goldmax = 0, sparmin = 0, sparmax = 0;
    std::string award, ratio, speedup;
};

/// One reward that can be bought back after it was missed.
struct Base_buyback {
    int32_t id = 0, type = 0;
    std::string content, award, cost;

    /// Return the currency and the amount from a text such as "spar:50".
    std::string moneyType() const;
    int32_t money() const;
};
