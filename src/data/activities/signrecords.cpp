#include "data/activities/signrecords.h"

#include "data/base/keys.h"

RECORD(User_sign)
{
    KEYS(Int, id);
    KEYS(ParsedInt, uid);
    KEYS(Text, statusWeek);
    KEYS(Int, weekTime);
    KEYS(Text, statusDays, statusMonth);
    KEYS(Int, signNum);
    KEYS([](const json::value& from) { return Split(Text(from)); }, addUpStatus);
    KEYS(Int, daysTime);
    KEYS(ParsedInt, todaytime);
}

RECORD(User_seven)
{
    REQUIRED(Int, id, uid, sid, type);
    REQUIRED(List, sum, gets);
    REQUIRED(Int, status);
}

RECORD(User_sevenGamesShop) { REQUIRED(Int, id, sid, days, cur); }

RECORD(User_plan_seven_box)
{
    REQUIRED(ParsedInt, id, uid, pid, num);
    REQUIRED(TextForm, gets);
}

namespace {

/// Returns the status of a day, counted from 1, or `otherwise` if the list doesn't contain it.
int32_t StatusOf(const std::vector<std::string>& days, int32_t day, int32_t otherwise)
{
    return day >= 1 && day <= static_cast<int32_t>(days.size()) ? values::ParseInt(days[day - 1]) : otherwise;
}

}

void User_sign::Update(const json::object& row)
{
    Fill(row);
    week_ = values::Split(statusWeek);
    days_ = values::Split(statusDays);
    month_ = values::Split(statusMonth);
    // "0": not signed in; "3": a prize of that day can still be collected
    const auto isSigned = [](const std::string& day) { return day != "0" && day != "3"; };
    weekSignNum = static_cast<int32_t>(std::ranges::count_if(week_, isSigned));
    daysSignNum = static_cast<int32_t>(std::ranges::count_if(days_, isSigned));
    // unlike in the line above, days with status "3" count as well
    mthSignNum = static_cast<int32_t>(month_.size() - std::ranges::count(month_, "0"));
}

int32_t User_sign::GetStatusWeekBuyDay(int32_t day) const { return StatusOf(week_, day, -1); }
int32_t User_sign::GetStatusDaysBuyDay(int32_t day) const { return StatusOf(days_, day, -1); }
int32_t User_sign::GetStatusDaysBuyMth(int32_t day) const { return StatusOf(month_, day, 0); }

bool User_sign::GetHasBuLingBuyMth() const { return std::count(month_.begin(), month_.begin() + mthSignNum, "3") > 0; }
