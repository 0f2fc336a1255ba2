#include "features/activities/model/seventask.h"

#include "data/activities/rows.h"
#include "data/activities/signrecords.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <algorithm>

namespace {

using Data = ActivityCrazyPanelData;

bool IsOneOf(int32_t type, std::initializer_list<int32_t> types) { return std::ranges::find(types, type) != types.end(); }

// The numbers below are types of pages (`Base_seven::type`). The local servers send only 1, 3 and 29. Of the others, the client knows only
// the format; what their tasks are about stands in their titles.

/// Returns whether tasks of this type are only done or not done, so that players see 0 or 1 of 1 as progress.
bool IsYesOrNo(int32_t type) { return IsOneOf(type, { 2, 6, 11, 20, 25, 30, 32, 33, 45, 48 }); }

/// Returns which field of a task is its award. Some types have settings of their own before it.
size_t AwardField(int32_t type)
{
    if (type == 48)
        return 3;
    return IsOneOf(type, { 5, 13, 15, 23, 24, 35, 36, 37, 39, 41 }) ? 2 : 1;
}

// Returns a field of a task as text, or an empty text if it is missing. NumberOf() returns it as a number, or 0.
std::string FieldOf(const std::vector<std::string>& fields, size_t index) { return index < fields.size() ? fields[index] : ""; }
int32_t NumberOf(const std::vector<std::string>& fields, size_t index)
{
    return index < fields.size() ? values::ParseInt(fields[index]) : 0;
}

/// Reads a task from its line in the table, whose fields are separated by '#'.
Ptr<Data> ReadTask(const std::string& line, int32_t type)
{
    constexpr int32_t once = 30; // the type of tasks that need to be done only once
    const std::vector<std::string> fields = values::Split(line, '#');
    const size_t award = AwardField(type);
    const auto task = New<Data>();
    task->type = type;
    task->sumMax = type == once ? 1 : NumberOf(fields, 0);
    task->awards = FieldOf(fields, award);
    task->title = FieldOf(fields, award + 1);
    task->jumpKey = FieldOf(fields, award + 2);
    std::erase(task->jumpKey, '\r');
    task->jumpPage = values::FindNumber<int32_t>(FieldOf(fields, award + 3)).value_or(0); // most tasks have nothing there, or "RMB"
    task->isAddUp = type == int32_t(SevenPage::Recharge) && line.find("RMB") != line.npos;
    return task;
}

/// Reads a task's state and progress. Some records have one number of progress that all tasks of the page share.
void ReadProgress(Data& task, const User_seven& record)
{
    const auto index = size_t(task.index);
    task.status = NumberOf(record.gets, index);
    task.sum = NumberOf(record.sum, record.sum.size() < 2 ? 0 : index);
}

/// Returns the place of a task in the list: those with a prize to claim are 0, then unfinished ones, claimed ones, and recharge tasks whose
/// day is over. All other tasks expire together, at the end of the event, and keep their places then.
int32_t PlaceOf(const Data& task, const SevenTime& time)
{
    if (task.status == 1) // can be claimed
        return 0;
    if (task.status == 2) // claimed
        return 2;
    const bool isForItsDay = task.type == int32_t(SevenPage::Recharge) && !task.isAddUp;
    return isForItsDay && task.IsExpired(time) ? 4 : 1;
}

}

/// Returns the progress and the goal that the player sees. `spartotal` is the number of all pearls that the player has ever bought.
std::pair<int64_t, int64_t> Data::Progress(int64_t spartotal) const
{
    if (isAddUp)
        return { spartotal, sumMax };
    const bool isReached = status >= 1;
    return IsYesOrNo(type) ? std::pair<int64_t, int64_t>(isReached, 1) : std::pair(sum, sumMax);
}

/// Tasks for recharging expire with their day, unless they add up the recharges of all days. All others last until the event ends.
bool Data::IsExpired(const SevenTime& time) const
{
    const bool isForItsDay = type == int32_t(SevenPage::Recharge) && !isAddUp;
    return isForItsDay ? days < time.openDay || (days == time.openDay && time.isOver) : time.isOver;
}

/// Returns which button or mark the task has at the moment.
Data::Button Data::ButtonNow(const SevenTime& time) const
{
    if (status == 1)
        return Button::Claim;
    if (status == 2)
        return Button::Claimed;
    if (IsExpired(time))
        return Button::Expired;
    if (type == int32_t(SevenPage::Recharge) && !isAddUp)
        return Button::Recharge;
    if (status != 0)
        return Button::None;
    return jumpKey.find("Charge") != jumpKey.npos ? Button::Recharge : Button::Go;
}

std::vector<Ptr<Data>> ReadSevenTasks(const Base_seven& page, const Ptr<User_seven>& record, const SevenTime& time)
{
    std::vector<Ptr<Data>> tasks;
    for (const std::string& line : values::Split(page.property, '\n')) {
        const auto task = ReadTask(line, page.type);
        task->id = page.id;
        task->days = page.days;
        task->index = int32_t(tasks.size());
        if (record)
            ReadProgress(*task, *record);
        task->sortId = PlaceOf(*task, time);
        tasks.push_back(task);
    }
    std::ranges::stable_sort(tasks, {}, &Data::sortId);
    return tasks;
}

SevenOffer::SevenOffer(std::string_view property)
{
    const std::vector<std::string> fields = values::Split(property, '#');
    newPrice = NumberOf(fields, 0);
    oldPrice = NumberOf(fields, 1);
    award = FieldOf(fields, 2);
    title = FieldOf(fields, 3);
    stock = NumberOf(fields, 4);
    limit = NumberOf(fields, 5);
}
