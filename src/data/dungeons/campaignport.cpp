#include "data/dungeons/campaignport.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dungeons/fightsleftport.h"
#include "data/dungeons/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"

static const bool registered
    = DataPort::copyCampaign.Register() && Loads("user_copyactivity_campaign", DataPort::copyCampaign, &Port_copyCampaign::Load);

Port_copyCampaign::Port_copyCampaign()
    : queue(&User_copyactivity_campaign::cid)
{
}

void Port_copyCampaign::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { onValueChanged(queue.Load(row).record); });
}

std::vector<Ptr<Base_copyactivity_campaign>> Port_copyCampaign::ListBase(std::string_view where) const
{
    return DBH().SelectDB<Base_copyactivity_campaign>("base_copyactivity_campaign", where);
}

Ptr<Base_copyactivity_campaign> Port_copyCampaign::BaseFirst(std::string_view where) const
{
    return DBH().SelectFirstDB<Base_copyactivity_campaign>("base_copyactivity_campaign", where);
}

int32_t Port_copyCampaign::GetAllStar(int32_t chapter, int32_t) const
{
    int32_t stars = 0;
    for (const auto& copy : queue)
        stars += copy->baseData() && copy->baseData()->chapter == chapter ? copy->starNum : 0;
    return stars;
}

Ptr<User_copyactivity_campaign> Port_copyCampaign::GetFirstByChapter(int32_t chapter, int32_t type, int32_t pass) const
{
    return First(queue, [&](const User_copyactivity_campaign& copy) {
        const auto row = copy.baseData();
        return copy.chapter == chapter && row && row->pass == pass && row->type == type;
    });
}

Port_copyCampaign::Copies Port_copyCampaign::GetByChapterAndStage(int32_t chapter, int32_t) const
{
    return Where(queue, [&](const User_copyactivity_campaign& copy) { return copy.chapter == chapter; });
}

bool Port_copyCampaign::isOpenChapterID(int32_t chapter, int32_t) const
{
    return AnyOf(queue, [&](const User_copyactivity_campaign& copy) {
        const auto row = copy.baseData();
        return copy.chapter == chapter && row && row->IsFirstOfChapter() && DataPort::user->Lv() >= row->openLv;
    });
}

bool Port_copyCampaign::isPassChapterID(int32_t chapter, int32_t type)
{
    const auto stages
        = Where(rows_.All(), [&](const Base_copyactivity_campaign& row) { return row.chapter == chapter && row.type == type; });
    return stages::IsPassed(GetByChapterAndStage(chapter), stages.size(), [](const auto& copy) { return copy->isPass; });
}

bool Port_copyCampaign::isPassAll(int32_t chapter, int32_t type)
{
    const auto stages
        = Where(rows_.All(), [&](const Base_copyactivity_campaign& row) { return row.chapter == chapter && row.type == type; });
    const auto last = Greatest(stages, [](const Base_copyactivity_campaign& row) { return row.pass; });
    return last && AnyOf(queue, [&](const User_copyactivity_campaign& copy) {
        return copy.chapter == chapter && copy.isPass && copy.baseData() && copy.baseData()->pass >= last->pass;
    });
}

Ptr<User_copyactivity_campaign> Port_copyCampaign::getLastCopy(int32_t chapter, int32_t isComplete) const
{
    const auto open = Where(queue, [&](const User_copyactivity_campaign& copy) {
        const auto row = copy.baseData();
        return copy.chapter == chapter && (isComplete != 1 || copy.isPass) && row && DataPort::user->Lv() >= row->openLv;
    });
    return Greatest(open, [](const User_copyactivity_campaign& copy) { return copy.baseData()->pass; });
}

Ptr<User_copyactivity_campaign> Port_copyCampaign::getLastCopyBuyChapter(int32_t chapter, int32_t isComplete) const
{
    const auto copies = Where(queue, [&](const User_copyactivity_campaign& copy) {
        return copy.chapter == chapter && (isComplete != 1 || copy.isPass) && copy.baseData();
    });
    return Greatest(copies, [](const User_copyactivity_campaign& copy) { return copy.baseData()->pass; });
}

bool Port_copyCampaign::IsLastInPart(int32_t cid)
{
    const auto row = rows_.Find(cid);
    const auto next = row ? rows_.Find(row->nextPass) : nullptr;
    return !next || next->chapter != row->chapter;
}

std::vector<Ptr<FightEnemy>> Port_copyCampaign::GetEnemysInCopy(const Base_copyactivity_campaign& row) const
{
    return stages::Enemies(row.fData());
}

namespace {

/// Offers the player to buy more fights. Returns false if no more can be bought today.
bool OffersFights()
{
    if (!above::screens->HasMain())
        return false;
    const auto rule = DataPort::copyLiLianNum->GetBaseByType("Campaign");
    const auto bought = DataPort::copyLiLianNum->GetUserByType("Campaign");
    const int32_t count = bought ? bought->buynum : 0;
    if (!rule || count >= rule->buynum)
        return false;
    DataPort::copyLiLianNum->tipBuy("Campaign", rule, {}, count);
    return true;
}

}

bool Port_copyCampaign::isCanFight(int32_t cid, bool isTip, bool isTipOpen)
{
    Port_copyCampaign& port = *DataPort::copyCampaign;
    const auto copy = port.GetCopyBuyID(cid);
    const auto row = port.rows_.Find(cid);
    if (!copy || !row)
        return stages::IsUnknown(cid, row != nullptr, isTip);
    if (!stages::HasLevel(row->openLv, isTip) || !stages::HasAction(row->action, { isTip, isTipOpen }))
        return false;
    if (DataPort::user->data->ticket >= row->need)
        return true;
    if (!(isTipOpen && OffersFights()) && isTip)
        above::notices->Say(M::Language::DebugGet(19022)); // "No attempts left."
    return false;
}

void Port_copyCampaign::GoFightApi(int32_t cid, Answer answer, stages::Fight fight)
{
    // 2 stands for the campaign
    stages::Ask("CopyActivityCombat.start", { { "cid", cid }, { "type", 2 } }, std::move(answer), std::move(fight), cid);
}
