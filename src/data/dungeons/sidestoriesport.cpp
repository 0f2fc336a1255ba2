/*
 * Keeps the player's progress in the side stories, answers what is unlocked, won or waiting to be
 * collected, and sends requests to the server. Load and LoadBox put incoming rows into `queue` and
 * `queueBox` and raise a signal for each. Most answers join a record, which holds victories, stars
 * and attempts, with its table row, which holds the place in the chapter, the level and the
 * limits. A pass without a record isn't unlocked yet, so totals have to come from the table and
 * not from `queue`.
 */
#include "data/dungeons/sidestoriesport.h"

#include "core/above/notices.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dungeons/records.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "platform/values/lists.h"

// The variable exists for the effects of its initializer. The port registers first, and the two
// loaders follow only if that returned true.
static const bool registered = DataPort::copySwordsman.Register()
    && Loads("user_copyactivity_outcast", DataPort::copySwordsman, &Port_copySwordsman::Load)
    && Loads("user_copyactivity_outcast_box", DataPort::copySwordsman, &Port_copySwordsman::LoadBox);

Port_copySwordsman::Port_copySwordsman()
    : queue(&User_copyactivity_outcast::cid)
{
}

void Port_copySwordsman::Load(const json::value& value)
{
    // The signal is raised after each row, so a listener sees the new record in `queue`, but
    // perhaps not yet those from later rows of the same value.
    ForEachRow(value, [this](const json::object& row) { onValueChanged(queue.Load(row).record); });
}

void Port_copySwordsman::LoadBox(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { onValueChangeBox(queueBox.Load(row).record); });
}

std::vector<Ptr<Base_copyactivity_outcast>> Port_copySwordsman::ListBase(std::string_view where) const
{
    return DBH().SelectDB<Base_copyactivity_outcast>("base_copyactivity_outcast", where);
}

Ptr<Base_copyactivity_outcast> Port_copySwordsman::BaseFirst(std::string_view where) const
{
    return DBH().SelectFirstDB<Base_copyactivity_outcast>("base_copyactivity_outcast", where);
}

int32_t Port_copySwordsman::GetAllStar(int32_t chapter, int32_t stage) const
{
    int32_t stars = 0;
    for (const auto& copy : queue) {
        // Chapter and stage are taken from the table row here, so a record without a row adds no
        // stars. GetStagePrizeCanGetNum compares the record's own fields instead.
        if (const auto row = copy->baseData(); row && row->chapter == chapter && row->stage == stage)
            stars += copy->starNum;
    }
    return stars;
}

Ptr<User_copyactivity_outcast> Port_copySwordsman::GetFirstByChapter(int32_t chapter) const
{
    return First(queue, [&](const User_copyactivity_outcast& copy) {
        const auto row = copy.baseData();
        // Passes are numbered anew in each stage, so pass 1 alone would also match the beginning
        // of later stages.
        return copy.chapter == chapter && row && row->IsFirstOfChapter() && row->stage == 1;
    });
}

Port_copySwordsman::Copies Port_copySwordsman::GetByChapterAndStage(int32_t chapter, int32_t stage) const
{
    return Where(queue, [&](const User_copyactivity_outcast& copy) {
        return copy.chapter == chapter && copy.baseData() && copy.baseData()->stage == stage;
    });
}

bool Port_copySwordsman::isOpenChapterID(int32_t chapter, int32_t stage) const
{
    return AnyOf(queue, [&](const User_copyactivity_outcast& copy) {
        const auto row = copy.baseData();
        // The record shows that the pass is unlocked; the level is checked separately, since a
        // record can exist before the player reaches `openLv`.
        return copy.chapter == chapter && copy.stage == stage && row && row->IsFirstOfChapter() && DataPort::user->Lv() >= row->openLv;
    });
}

bool Port_copySwordsman::isPassChapterID(int32_t chapter, int32_t stage)
{
    // The lambda is generic because records and table rows both have `chapter` and `stage`. The
    // second argument below is the number of passes in the table, as `queue` lacks those that
    // aren't unlocked.
    const auto isOfStage = [&](const auto& each) { return each.chapter == chapter && each.stage == stage; };
    return stages::IsPassed(Where(queue, isOfStage), Where(rows_.All(), isOfStage).size(), [](const auto& copy) { return copy->isPass; });
}

bool Port_copySwordsman::isPassAll(int32_t chapter, int32_t stage)
{
    const auto isOfStage = [&](const auto& each) { return each.chapter == chapter && each.stage == stage; };
    // In a stage with passes 1 to 5, a won record of pass 5 is enough, whatever the state of the
    // others. A stage without rows has no last pass and counts as not won.
    const auto last = Greatest(Where(rows_.All(), isOfStage), [](const Base_copyactivity_outcast& row) { return row.pass; });
    return last && AnyOf(queue, [&](const User_copyactivity_outcast& copy) {
        return isOfStage(copy) && copy.isPass && copy.baseData() && copy.baseData()->pass >= last->pass;
    });
}

namespace {

/// Returns the record of the furthest stage, or null for an empty list.
Ptr<User_copyactivity_outcast> Furthest(const Port_copySwordsman::Copies& copies)
{
    // Pairs compare the stage first and then the pass, so stage 2, pass 1 is further than stage 1,
    // pass 5. baseData() is used unchecked: callers must leave out records without a table row.
    return Greatest(copies, [](const User_copyactivity_outcast& copy) { return std::pair(copy.baseData()->stage, copy.baseData()->pass); });
}

}

Ptr<User_copyactivity_outcast> Port_copySwordsman::getLastCopy(int32_t chapter, int32_t isComplete) const
{
    return Furthest(Where(queue, [&](const User_copyactivity_outcast& copy) {
        const auto row = copy.baseData();
        // `isComplete` filters only when it is 1; other values admit records that aren't won, too.
        // The test of `row` also keeps Furthest from meeting a null row.
        return copy.chapter == chapter && (isComplete != 1 || copy.isPass) && row && DataPort::user->Lv() >= row->openLv;
    }));
}

Ptr<User_copyactivity_outcast> Port_copySwordsman::getLastCopyBuyChapter(int32_t chapter, int32_t isComplete) const
{
    return Furthest(Where(queue, [&](const User_copyactivity_outcast& copy) {
        return copy.chapter == chapter && (isComplete != 1 || copy.isPass) && copy.baseData();
    }));
}

bool Port_copySwordsman::IsLastInPart(int32_t cid)
{
    const auto row = rows_.Find(cid);
    const auto next = row ? rows_.Find(row->nextPass) : nullptr;
    // `nextPass` is the id of the following row. The pass is the last if that row doesn't exist or
    // belongs to another stage; an unknown `cid` gives true as well.
    return !next || next->stage != row->stage;
}

std::vector<Ptr<FightEnemy>> Port_copySwordsman::GetEnemysInCopy(const Base_copyactivity_outcast& row) const
{
    return stages::Enemies(row.fData());
}

Ptr<User_copyactivity_outcast_box> Port_copySwordsman::GetUserStarBoxByCid(int32_t chapter, int32_t stage) const
{
    const auto boxes
        = Where(queueBox, [&](const User_copyactivity_outcast_box& box) { return box.chapter == chapter && box.stage == stage; });
    // If several records match, the one that comes last in `queueBox` is used.
    return boxes.empty() ? nullptr : boxes.back();
}

int32_t Port_copySwordsman::GetStagePrizeCanGetNum(int32_t chapter, int32_t stage)
{
    int32_t stars = 0;
    for (const auto& copy : queue)
        stars += copy->chapter == chapter && copy->stage == stage ? copy->starNum : 0;
    const auto opened = GetUserStarBoxByCid(chapter, stage);
    int32_t waiting = 0;
    size_t place = 0;
    for (const auto& box : boxes_.All()) {
        if (box->chapter != chapter || box->stage != stage)
            continue;
        // A box without a flag in the player's record wasn't opened yet.
        const std::string_view flag = opened ? values::Entry(opened->isopen, place) : "";
        // With 10 stars, boxes for 5, 10 and 15 stars and the flags "1", "0", "0", only the second
        // counts: the first is opened and the third needs more stars.
        waiting += box->star <= stars && (flag.empty() || flag == "0");
        // Flags belong to boxes by position, so `place` advances only for boxes of this stage,
        // whether or not they can be opened.
        ++place;
    }
    return waiting;
}

bool Port_copySwordsman::isCanFight(int32_t cid, bool isTip, bool isTipOpen)
{
    Port_copySwordsman& port = *DataPort::copySwordsman;
    const auto copy = port.GetCopyBuyID(cid);
    const auto row = port.rows_.Find(cid);
    // The stage needs both a record and a table row. The second argument tells a stage that is
    // merely locked from a `cid` that the table lacks.
    if (!copy || !row)
        return stages::IsUnknown(cid, row != nullptr, isTip);
    // The level comes first, so stamina isn't offered for sale for a stage that the player's level
    // doesn't open.
    if (!stages::HasLevel(row->openLv, isTip) || !stages::HasActionOrMayBuy(row->Stamina(), { isTip, isTipOpen }))
        return false;
    // The row holds the limit and the record the attempts used: with a limit of 3, a record with 2
    // may fight, and one with 3 may not.
    if (row->num > copy->num)
        return true;
    if (isTip)
        above::notices->Say(M::Language::DebugGet(7020)); // "No attempts left today."
    return false;
}

void Port_copySwordsman::GoFightApi(int32_t cid, Answer answer, stages::Fight fight)
{
    // 0 stands for the side stories
    stages::Ask("CopyActivityCombat.start", { { "cid", cid }, { "type", 0 } }, std::move(answer), std::move(fight), cid);
}

void Port_copySwordsman::SweepToJava(int32_t num, int32_t cid, Answer answer)
{
    stages::Ask("CopyActivityCombat.outCcastSwept", { { "modifiedNum", num }, { "cid", cid } }, std::move(answer));
}

void Port_copySwordsman::ResetFightNumToJava(int32_t cid, Answer answer)
{
    // `queue` isn't changed here; Load is where updated attempts enter it.
    stages::Ask("CopyActivityCombat.resetChallenge", { { "cid", cid } }, std::move(answer));
}
