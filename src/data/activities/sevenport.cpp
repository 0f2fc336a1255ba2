/*
 * Keeps the tasks, offers and progress of the seven-day events and tells which rewards can be
 * collected. Table rows lie in one list sorted by day and page, and a row's `id` leads to the
 * player's record with the same `sid`. The questions about a day or a page first pick rows through
 * `RowsOf` and then test the matching records. The steps of progress are separate: they come from
 * a text in the initial data and are compared with the player's own counter.
 */
#include "data/activities/sevenport.h"

#include "core/awards.h"
#include "data/activities/rows.h"
#include "data/activities/signrecords.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "game/singleton.h"

// The plain events and those of plans use the same loaders, so their rows share one list and their
// records another. The shop and the boxes of plans are taken from a reply by `LoadPlan` instead.
static const bool registered = DataPort::seven.Register() && Loads("base_seven", DataPort::seven, &Port_Seven::LoadBaseSeven)
    && Loads("user_seven", DataPort::seven, &Port_Seven::Load) && Loads("base_plan_seven", DataPort::seven, &Port_Seven::LoadBaseSeven)
    && Loads("user_plan_seven", DataPort::seven, &Port_Seven::Load)
    && Loads("user_seven_games_shop", DataPort::seven, &Port_Seven::LoadShop)
    && Loads("sevenActEndTime", DataPort::seven, &Port_Seven::sevenActEndTime)
    && Loads("sevenActAwardTime", DataPort::seven, &Port_Seven::sevenActAwardTime);

Port_Seven::Port_Seven()
    : queue(&User_seven::sid)
    , queueShop(&User_sevenGamesShop::sid)
    , UserPlanSevenBox(&User_plan_seven_box::pid)
{
}

void Port_Seven::LoadBaseSeven(const json::value& value)
{
    std::vector<Ptr<Base_seven>> rows;
    ForEachRow(value, [&](const json::object& row) { rows.push_back(NewRecord<Base_seven>(row)); });
    // Compares with the rows as they arrived, before the filter on days. Rows of plan 3 thus
    // replace all older rows of plan 3 and leave plan 5 alone, and an empty reply removes nothing.
    std::erase_if(
        listBaseSeven, [&](const auto& old) { return std::ranges::any_of(rows, [&](const auto& row) { return row->pid == old->pid; }); });
    std::ranges::copy_if(rows, std::back_inserter(listBaseSeven), [](const auto& row) { return row->days >= 1 && row->days <= 7; });
    // `IsCanGetDayTab` picks a page by its position among the rows, so it depends on this order.
    std::ranges::stable_sort(listBaseSeven, {}, [](const auto& row) { return std::pair(row->days, row->paging); });
}

void Port_Seven::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}

void Port_Seven::LoadShop(const json::value& value) { queueShop.Load(value); }
void Port_Seven::LoadUserSevenBox(const json::value& value) { UserPlanSevenBox.Load(value); }

void Port_Seven::LoadPlan(const json::object& reply)
{
    // A part that is absent from the reply leaves the loaded records as they are.
    if (const json::value* sales = reply.if_contains("user_plan_seven_shop"))
        LoadShop(*sales);
    if (const json::value* boxes = reply.if_contains("user_plan_seven_box"))
        LoadUserSevenBox(*boxes);
}

// The server sends the steps as a text such as "10-i_1000:5|20-i_1001:5".
const ::FlockData& Port_Seven::FlockData()
{
    static const ::FlockData none;
    // Until the initial data has arrived, callers get the empty `none` and nothing is kept, so a
    // later call tries again. Once built, the steps aren't read anew.
    if (!_flockData && DataPort::BaseInit) {
        _flockData.emplace();
        for (const std::string& step : values::Split(DataPort::BaseInit->sevenAct, '|')) {
            // Both lists grow together, so one index fits a step and its reward: "10-i_1000:5"
            // gives "10" here and "i_1000:5" below.
            _flockData->flockNum.emplace_back(values::Entry(step, 0, '-'));
            _flockData->awards.emplace_back(values::Entry(step, 1, '-'));
        }
    }
    return _flockData ? *_flockData : none;
}

// False until the server has sent the time, as the field starts at 0.
bool Port_Seven::IsOpenActivityCrazy() const { return Singleton::Instance()->curServerTime() < sevenActAwardTime; }

bool Port_Seven::IsCanGetFlockPrize()
{
    const auto& user = DataPort::user->data;
    const std::vector<std::string>& steps = FlockData().flockNum;
    for (size_t i = 0; user && i < steps.size(); ++i) {
        // A step without an entry in the player's record wasn't collected yet.
        const bool isWaiting = i >= user->sevenGet.size() || user->sevenGet[i] == "0";
        // With steps 10, 20 and 30, a counter of 20 and the record {"1"}, the first step is
        // collected, the second has no entry and is reached exactly, so the answer is true.
        if (isWaiting && values::ParseInt(steps[i]) <= user->flock)
            return true;
    }
    return false;
}

bool Port_Seven::IsCanGetDayTab(const Ptr<User_seven>& task) const
{
    // An entry counts if it contains a 1 anywhere; it needn't equal "1". A missing record means
    // there is nothing to collect.
    return task && std::ranges::any_of(task->gets, [](const std::string& state) { return state.find('1') != state.npos; });
}

std::vector<Ptr<Base_seven>> Port_Seven::RowsOf(int32_t day, int32_t pid) const
{
    return Where(listBaseSeven, [&](const Base_seven& row) { return (day == 0 || row.days == day) && (pid == 0 || row.pid == pid); });
}

bool Port_Seven::IsCanGetDayTab(int32_t day, int32_t index, int32_t pid) const
{
    const auto rows = RowsOf(day, pid);
    if (rows.empty())
        return false;
    // `index` is a position among the chosen rows, not the value of `paging`. Outside the range it
    // falls back to the first row: with four rows, both -1 and 4 give row 0.
    const size_t place = index >= 0 && static_cast<size_t>(index) < rows.size() ? index : 0;
    return IsCanGetDayTab(GetUserSeven(rows[place]->id));
}

bool Port_Seven::IsCanGetDay(int32_t day, int32_t pid) const
{
    return std::ranges::any_of(RowsOf(day, pid), [this](const auto& row) { return IsCanGetDayTab(GetUserSeven(row->id)); });
}

bool Port_Seven::IsHaveActivityHero(int32_t day) const
{
    // The fourth page of a day is the offer.
    const auto row = First(listBaseSeven, [&](const Base_seven& each) { return each.days == day && each.paging == 4; });
    // An offer is a text such as "30#60#pf_1005:10#A captain's letter#200#2": the new price, the old one, and what is sold.
    const std::string award(row ? values::Entry(row->property, 2, '#') : "");
    // Without an offer row, or without a third part in its text, `award` is empty and the method
    // ends here.
    if (award.find('p') == award.npos) // neither a hero ("p") nor a hero's cards ("pf")
        return false;
    const auto awards = ReadAwards(award, "the hero of the seven days");
    const auto hero = awards.empty() ? nullptr : DataPort::pet->GetUserPetPID(awards[0].id);
    // The first award alone decides. A hero record with level 0 doesn't count as owned.
    return hero && hero->lv > 0;
}
