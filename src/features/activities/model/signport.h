#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/port.h"
#include "data/tables/activities.h"

struct User_sign;

/// The sign-ins: by the week, the first seven days, and by the month with its boxes.
class Port_sign : public Port {
public:
    // Kinds of rows in base_sign.
    static constexpr int32_t Week = 0, SevenDays = 1, Boxes = 3, Doubled = 4;

    void Load(const json::value& value);

    /// Returns the server's date as the record has dates: 20261226.
    static int32_t Today();

    const std::vector<Ptr<Base_sign>>& BaseSignList() const { return signs_.All(); }
    const std::vector<Ptr<Base_sign>>& BaseMonthSignList() const { return monthSigns_.All(); }
    std::vector<Ptr<Base_sign>> BaseListBuyType(int32_t type) const;
    /// The boxes for days signed in a month.
    std::vector<Ptr<Base_sign>> BaseSignMthBox() const { return BaseListBuyType(Boxes); }
    /// The place of the first row of that kind whose prize has the award, or -1.
    int32_t IsHaveItem(int32_t type, std::string_view award) const;
    /// Whether that sign-in, counted from 1, gives double.
    bool dayDouble(int32_t day) const;

    /// Something of the month's sign-in waits: today's, one to make up for, or a box.
    bool RedPoint() const;
    /// Today isn't signed yet. Never so during the tutorial, as with the next two.
    bool HasSignBuyMth() const;
    bool HasSignBuyWeekDay() const;
    /// The next day of the week (0) or of the seven days (1) can be signed, or an earlier one still be fetched.
    bool HasSignBuyServerOrDay(int32_t type) const;

    Signal<> onValueChanged;
    /// Null until the server has sent it.
    Ptr<User_sign> data;

private:
    CachedTable<Base_sign> signs_ { "base_sign", "day" }, monthSigns_ { "base_sign_month" };
};
