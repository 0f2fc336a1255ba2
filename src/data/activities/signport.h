#pragma once

#include "data/activities/rows.h"
#include "data/base/cachedtable.h"
#include "data/base/port.h"

struct User_sign;

/// The player's daily sign-ins, which bring prizes. There are three: the first week of a season (seven days in order), the days of the
/// week, and the month, which also has boxes.
class Port_sign : public Port {
public:
    // Types of rows in base_sign: the first week, the days of the week (Monday is 1), the boxes of the month, and which sign-ins of a week
    // give twice the prize.
    static constexpr int32_t Week = 0, SevenDays = 1, Boxes = 3, Doubled = 4;

    void Load(const json::value& value);

    /// Returns the server's date in the format of the records: 20261226.
    static int32_t Today();

    const std::vector<Ptr<Base_sign>>& BaseSignList() const { return signs_.All(); }
    const std::vector<Ptr<Base_sign>>& BaseMonthSignList() const { return monthSigns_.All(); }
    /// Returns the rows of this type, such as the boxes of the month.
    std::vector<Ptr<Base_sign>> BaseListBuyType(int32_t type) const;
    /// Returns the boxes that a player gets for the number of days signed in a month.
    std::vector<Ptr<Base_sign>> BaseSignMthBox() const { return BaseListBuyType(Boxes); }
    /// Returns the index, among the rows of this type, of the first one whose prize contains the award, or -1.
    int32_t IsHaveItem(int32_t type, std::string_view award) const;
    /// Returns whether a week's sign-in with this number, counted from 1, gives twice the prize.
    bool dayDouble(int32_t day) const;

    /// Returns whether anything can be claimed in the monthly sign-in: a box, today's prize, or that of an earlier day.
    bool RedPoint() const;
    /// Returns whether the monthly sign-in of today is still to be done. This function and the next two return false during the
    /// tutorial.
    bool HasSignBuyMth() const;
    /// Returns whether today's sign-in for the day of the week is still to be done.
    bool HasSignBuyWeekDay() const;
    /// Returns whether a prize can be claimed in the sign-in of the type Week or SevenDays: the one of today, or an additional one for a
    /// day that was signed before.
    bool HasSignBuyServerOrDay(int32_t type) const;

    Signal<> onValueChanged;
    /// The player's record; null until the server has sent it.
    Ptr<User_sign> data;

private:
    CachedTable<Base_sign> signs_ { "base_sign", "day" }, monthSigns_ { "base_sign_month" };
};
