#include "features/dungeons/model/copyact.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dungeons/records.h"

static const bool registered = DataPort::copyAct.Register() && Loads("user_copyActivity", DataPort::copyAct, &Port_copyActivity::Load)
    && Loads("user_copyActNum", DataPort::copyAct, &Port_copyActivity::LoadNum);

Port_copyActivity::Port_copyActivity()
    : queue(&User_copyActivity::copyID)
{
}

void Port_copyActivity::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { onValueChanged(queue.Load(row).record); });
}

void Port_copyActivity::LoadNum(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { onValueChangedNum(queueNum.Load(row).record); });
}

bool Port_copyActivity::isOpenChapterID(int32_t chapter) const
{
    return AnyOf(queue, [&](const User_copyActivity& copy) { return copy.chapter == chapter; });
}

Ptr<User_copyActivity> Port_copyActivity::GetCopyLast() const
{
    // `pass` is a stage's number. The highest one wins, and the later record if two are equal. Without any number above 0, the first record
    // is returned.
    Ptr<User_copyActivity> last = queue.empty() ? nullptr : queue[0];
    int32_t furthest = 0;
    for (const auto& copy : queue) {
        const auto row = copy->baseData();
        if (row && row->pass > 0 && row->pass >= furthest) {
            furthest = row->pass;
            last = copy;
        }
    }
    return last;
}

std::vector<Ptr<User_copyActivity>> Port_copyActivity::GetCopyBuyChapterID(int32_t chapter) const
{
    auto copies = Where(queue, [&](const User_copyActivity& copy) { return copy.chapter == chapter; });
    std::ranges::reverse(copies);
    return copies;
}

Ptr<User_copyActNum> Port_copyActivity::GetCopyNumBuyChapter(int32_t chapter) const
{
    return First(queueNum, [&](const User_copyActNum& num) { return num.chapter == chapter; });
}

std::vector<Ptr<FightEnemy>> Port_copyActivity::GetEnemysInCopy(const Base_copyActivity& row) const { return stages::Enemies(row.fData()); }

void Port_copyActivity::GoFightApi(int32_t cid, Port_copy::Answer answer)
{
    stages::Ask("CopyActivity.goFight", { { "cid", cid } }, std::move(answer));
}
