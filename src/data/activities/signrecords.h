#pragma once

#include "data/base/record.h"

/// The player's daily sign-ins. Each day is "0" if the player hasn't signed in, "3" if a prize for it can still be collected, and anything
/// else if all is done. Dates are numbers such as 20261226.
struct User_sign : Record<User_sign> {
    void Update(const json::object& row);

    const std::vector<std::string>& weekStatus() const { return week_; }
    const std::vector<std::string>& daysStatus() const { return days_; }
    const std::vector<std::string>& mthStatus() const { return month_; }
    // Return the status of a day; the first day is 1. For a day outside the list, they return -1, or 0 for the month.
    int32_t GetStatusWeekBuyDay(int32_t day) const;
    int32_t GetStatusDaysBuyDay(int32_t day) const;
    int32_t GetStatusDaysBuyMth(int32_t day) const;
    /// Returns whether a prize for a day of this month can still be collected.
    bool GetHasBuLingBuyMth() const;

    int32_t id = 0, uid = 0;
    std::string statusWeek;
    int32_t weekTime = 0;
    std::string statusDays, statusMonth;
    int32_t signNum = 0;
    std::vector<std::string> addUpStatus;
    int32_t daysTime = 0, todaytime = 0;
    int32_t weekSignNum = 0, daysSignNum = 0, mthSignNum = 0; // number of signed days

private:
    std::vector<std::string> week_, days_, month_;
};

/// The player's progress in a task of the seven days.
struct User_seven : Record<User_seven> {
    int32_t id = 0, uid = 0, type = 0, sid = 0;
    std::vector<std::string> gets, sum; // one entry for each step
    int32_t status = 0;
};

/// How often the player has bought an offer of the seven days.
struct User_sevenGamesShop : Record<User_sevenGamesShop> {
    int32_t id = 0, days = 0, sid = 0, cur = 0;
};

/// The player's points in an event of seven days, and the boxes that were opened for them.
struct User_plan_seven_box : Record<User_plan_seven_box> {
    int32_t id = 0, uid = 0, pid = 0, num = 0;
    std::string gets;
};

struct User_sevenDay {
    std::string uid;
    int32_t numLogin = 0, day = 0;
    std::vector<std::string> state;
    int32_t seventimeLogin = 0;
};
