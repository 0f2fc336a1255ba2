/*
 * Holds the player's sign-in record and decides which sign-in screens and red dots are due. Days
 * are compared as whole numbers from `Today`, so a stored day below today's number means that the
 * sign-in is still open. `Load` replaces the record and signals the change, and the checks return
 * false until it has run. The prizes themselves come from table rows, which are picked by type.
 */
#include "data/activities/signport.h"

#include "core/above/screens.h"
#include "data/activities/port.h"
#include "data/activities/signrecords.h"
#include "data/base/loads.h"
#include "data/tutorials/teachstepmanage.h"
#include "data/unlocks/openfunc.h"
#include "game/arrival.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "platform/values/lists.h"

static const bool registered
    // If today's monthly sign-in is still to be done, its screen opens after the player's arrival in town. The week's gift of today
    // follows, as its screen is easily overlooked otherwise.
    = DataPort::sign.Register() && Loads("user_sign", DataPort::sign, &Port_sign::Load) && OnArrival("MonthlySign", [] {
          constexpr int32_t signIn = 902; // the id in base_openfunc
          // This return also skips the week's gift: if the monthly sign-in is done or locked,
          // neither screen opens.
          if (!DataPort::sign->HasSignBuyMth() || !OpenFunc::IsOpen(signIn))
              return;
          above::screens->OpenWhenFree(UIViewName::PANELSIGN);
          if (DataPort::sign->HasSignBuyWeekDay())
              above::screens->OpenWhenFree(UIViewName::SIGN);
      });

int32_t Port_sign::Today()
{
    const DateTime now = Func::GetTime(Singleton::Instance()->curServerTime());
    // Month and day take two digits each, so the numbers sort like the dates: 31 January ends in
    // 0131 and stays below 1 February with 0201.
    return now.year * 10000 + now.month * 100 + now.day;
}

void Port_sign::Load(const json::value& value)
{
    const json::array* rows = value.if_array();
    // An empty list keeps the present record and fires no signal.
    if (rows && rows->empty())
        return;
    // The reply may be a list or a single object; of a list, the first row is used.
    Refresh(data, rows ? rows->front() : value);
    onValueChanged();
}

std::vector<Ptr<Base_sign>> Port_sign::BaseListBuyType(int32_t type) const
{
    std::vector<Ptr<Base_sign>> rows;
    // Keeps the order of the table, on which the positions returned by `IsHaveItem` depend.
    std::ranges::copy_if(BaseSignList(), std::back_inserter(rows), [&](const auto& row) { return row->type == type; });
    return rows;
}

int32_t Port_sign::IsHaveItem(int32_t type, std::string_view award) const
{
    const auto rows = BaseListBuyType(type);
    const auto found = std::ranges::find_if(rows, [&](const auto& row) {
        // The part before the colon must match completely: "i_1000" is found in the prize
        // "i_1000:5", whatever the amount. The result is a position among the rows of this type,
        // or -1.
        return std::ranges::any_of(values::Split(row->prize), [&](const auto& prize) { return values::Entry(prize, 0, ':') == award; });
    });
    return found == rows.end() ? -1 : static_cast<int32_t>(found - rows.begin());
}

bool Port_sign::dayDouble(int32_t day) const
{
    return signs_.First([&](const Base_sign& row) { return row.type == Doubled && row.day == day; }) != nullptr;
}

bool Port_sign::RedPoint() const
{
    if (!data)
        return false;
    const auto boxes = BaseSignMthBox();
    // Boxes and their states belong together by position, and the shorter list sets the limit.
    // After 5 sign-ins, a box for day 3 with state "0" lights the dot, while one for day 7
    // doesn't.
    for (size_t i = 0; i < std::min(boxes.size(), data->addUpStatus.size()); ++i) {
        if (data->addUpStatus[i] == "0" && data->mthSignNum >= boxes[i]->day)
            return true;
    }
    // Unlike `HasSignBuyMth`, this doesn't ask `IsTeach`, so the dot can show when the screen
    // wouldn't open by itself.
    return data->daysTime < Today() || data->GetHasBuLingBuyMth();
}

bool Port_sign::HasSignBuyMth() const { return data && !TeachStepManage::IsTeach() && data->daysTime < Today(); }

bool Port_sign::HasSignBuyWeekDay() const { return data && !TeachStepManage::IsTeach() && data->todaytime < Today(); }

bool Port_sign::HasSignBuyServerOrDay(int32_t type) const
{
    constexpr int32_t newServer = 401, activities = 571; // ids in base_openfunc
    constexpr int32_t weekActivity = 4, days = 7;
    if (!data || TeachStepManage::IsTeach() || !OpenFunc::IsOpen(newServer) || !OpenFunc::IsOpen(activities))
        return false;
    const bool isWeek = type == Week;
    if (isWeek) {
        const auto activity = DataPort::activity->baseActivList.Find(weekActivity);
        // An activity with 0 days is unlimited and passes this test.
        if (!activity || activity->HasEnded())
            return false;
    }
    const int32_t signedDays = isWeek ? data->weekSignNum : data->daysSignNum;
    // Due means that fewer than seven days are signed and the last sign-in was before today.
    const bool isDue = signedDays < days && (isWeek ? data->weekTime : data->daysTime) < Today();
    return std::ranges::any_of(BaseListBuyType(type), [&](const auto& row) {
        const int32_t status = isWeek ? data->GetStatusWeekBuyDay(row->day) : data->GetStatusDaysBuyDay(row->day);
        // After two sign-ins with the next one due, the row of day 3 counts if its state is 0, but
        // that of day 4 doesn't. State 3 counts for any row, even when today's sign-in is done.
        return status == 3 || (status == 0 && isDue && row->day == signedDays + 1); // 3: an additional prize can still be collected
    });
}
