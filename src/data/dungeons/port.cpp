#include "data/dungeons/port.h"

#include "core/above/battles.h"
#include "core/above/notices.h"
#include "core/gamevo.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dungeons/records.h"
#include "data/dungeons/stages.h"
#include "data/fights/propertyport.h"
#include "data/gems-items/port.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "net/socketcontroller.h"
#include "platform/values/members.h"

#include <fmt/format.h>

using M::Language;

static const bool registered = DataPort::copy.Register() && Loads("user_copy", DataPort::copy, &Port_copy::Load);

Port_copy::Port_copy()
    : queue(&User_copy::copyID)
    , TeachCopyList(&User_copy::copyID)
{
}

void Port_copy::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { AddUserCopy(row); });
}

void Port_copy::AddUserCopy(const json::object& row)
{
    // A stage that isn't in the table can't be identified as a teaching stage. It is put into the other list, where it is ignored.
    const auto stage = GetBaseByID(queue.IdOf(row));
    auto& list = stage && stage->part == 0 ? TeachCopyList : queue; // teaching stages belong to part 0
    onValueChanged(list.Load(row).record);
}

std::vector<Ptr<Base_copy>> Port_copy::ListBase(std::string_view where) const { return DBH().SelectDB<Base_copy>("base_copy", where); }

Ptr<User_copy> Port_copy::GetSection(int32_t cid) const
{
    const auto copy = queue.Find(cid);
    return copy ? copy : TeachCopyList.Find(cid);
}

int32_t Port_copy::GetAllStar(int32_t partID, int32_t copyType) const
{
    int32_t stars = 0;
    for (const auto& copy : queue) {
        if (const auto row = copy->baseData(); row && row->part == partID && row->type == copyType)
            stars += copy->starNum;
    }
    return stars;
}

Ptr<User_copy> Port_copy::GetFirstByChapter(int32_t chapterID, int32_t copyType) const
{
    return First(queue, [&](const User_copy& copy) {
        return copy.chapter == chapterID && copy.copyType == copyType && copy.baseData() && copy.baseData()->IsFirstOfChapter();
    });
}

Ptr<Base_copy> Port_copy::GetLastByChapter(int32_t chapterID, int32_t copyType)
{
    const auto stages = Where(ListBaseCopy.All(), [&](const Base_copy& row) { return row.part == chapterID && row.type == copyType; });
    return Greatest(stages, [](const Base_copy& row) { return row.pass; });
}

bool Port_copy::isOpenChapterID(int32_t chapterID, int32_t copyType) const
{
    const auto first = GetFirstByChapter(chapterID, copyType);
    return first && DataPort::user->Lv() >= first->baseData()->openLv;
}

bool Port_copy::isPassChapterID(int32_t chapter, int32_t copyType)
{
    const auto copies = Where(queue, [&](const User_copy& copy) { return copy.chapter == chapter && copy.copyType == copyType; });
    const auto stages = Where(ListBaseCopy.All(), [&](const Base_copy& row) { return row.part == chapter && row.type == copyType; });
    return stages::IsPassed(copies, stages.size(), [](const auto& copy) { return copy->isPass != 0; });
}

bool Port_copy::isPassAll(int32_t chapter, int32_t type)
{
    const auto last = GetLastByChapter(chapter, type);
    return last && AnyOf(queue, [&](const User_copy& copy) {
        return copy.chapter == chapter && copy.copyType == type && copy.isPass == 1 && copy.baseData()
            && copy.baseData()->pass >= last->pass;
    });
}

Ptr<User_copy> Port_copy::getLastCopy(int32_t copyType, int32_t isComplete) const
{
    const auto open = Where(queue, [&](const User_copy& copy) {
        return copy.copyType == copyType && (isComplete != 1 || copy.isPass == 1) && copy.baseData()
            && DataPort::user->Lv() >= copy.baseData()->openLv;
    });
    return Greatest(open, [](const User_copy& copy) { return std::pair(copy.chapter, copy.baseData()->pass); });
}

Ptr<User_copy> Port_copy::getLastCopyBuyChapter(int32_t chapter, int32_t copyType, int32_t isComplete) const
{
    const auto copies = Where(queue, [&](const User_copy& copy) {
        return copy.copyType == copyType && copy.chapter == chapter && (isComplete != 1 || copy.isPass == 1) && copy.baseData();
    });
    return Greatest(copies, [](const User_copy& copy) { return copy.baseData()->pass; });
}

bool Port_copy::IsLastInPart(int32_t cid)
{
    const auto row = GetBaseByID(cid);
    const auto next = row ? GetBaseByID(row->nextPass) : nullptr;
    return !next || next->part != row->part;
}

std::vector<Ptr<FightEnemy>> Port_copy::GetEnemysInCopy(const Base_copy& row) const { return stages::Enemies(row.fData()); }

bool Port_copy::isCanFight(int32_t cid, bool isFrenzy, bool isTip, bool isTipOpen)
{
    const auto copy = DataPort::copy->GetSection(cid);
    const auto row = DataPort::copy->GetBaseByID(cid);
    if (!copy || !row)
        return stages::IsUnknown(cid, row != nullptr, isTip);
    if (!stages::HasLevel(row->openLv, isTip) || !stages::HasActionOrMayBuy(row->Stamina(), { isTip, isTipOpen }))
        return false;
    if (copy->num > 0)
        return !isFrenzy || DataPort::item->GetUserIsHasNum(row->frenzy, isTip);
    if (isTip)
        above::notices->Say(Language::DebugGet(7020)); // "No attempts left today."
    return false;
}

void Port_copy::TipNoOpenCopy(int32_t cid)
{
    const auto row = GetBaseByID(cid);
    if (!row)
        return above::notices->Say(Language::DebugGet(7014)); // "Clear the previous stage first."
    // The first stage of a harder map is unlocked by the last stage of the same chapter in the easier map.
    const bool opensMap = row->IsFirstOfChapter() && row->type != Base_copy::TYPE_MAIN;
    const auto before = opensMap ? GetLastByChapter(row->part, row->type - 1)
                                 : ListBaseCopy.First([&](const Base_copy& each) { return each.nextPass == cid; });
    if (!before)
        return;
    const bool isElite = before->type == Base_copy::TYPE_ELITE;
    above::notices->Say(Language::DebugGet(isElite ? 7016 : 7015, { fmt::format("{}-{}", before->part, before->pass) }));
}

bool Port_copy::hasOpenFunc(int32_t oldLv) const
{
    const auto& functions = OpenFunc::baseList();
    const int32_t lv = DataPort::user->Lv();
    if (oldLv < lv
        && AnyOf(
            functions,
            [&](const Base_openFunc& row) { return row.openType == Base_openFunc::ByLevel && row.weakTip() == 1 && row.lv == lv; }))
        return true;
    const auto mission = DataPort::mission->GetCurrDoMission();
    if (!mission || !mission->IsDone())
        return false;
    const auto opened = First(functions,
        [&](const Base_openFunc& row) { return row.mid == mission->mid && row.openType == Base_openFunc::OnClaim && row.weakTip() == 1; });
    return opened && DataPort::user->HasMid(3, opened->mid); // 3: the mission must be done
}

void Port_copy::GoFightApi(int32_t cid, int32_t frenzy, Answer answer, stages::Fight fight, Refused refused)
{
    SocketController::api(
        "Copy.goFight", { { "cid", cid }, { "frenzy", frenzy } },
        [=](const json::object& reply) {
            if (answer)
                answer(reply);
            if (fight)
                fight(reply, cid);
        },
        refused);
}

void Port_copy::SweepToJava(int32_t num, int32_t cid, Answer answer)
{
    stages::Ask("Raids.StartRaids", { { "modifiedNum", num }, { "cid", cid } }, std::move(answer));
}

void Port_copy::ResetFightNumToJava(int32_t cid, Answer answer)
{
    stages::Ask("Copy.AddChallengeNum", { { "cid", cid } }, std::move(answer));
}

void Port_copy::ToFightCB(const json::object& reply, int32_t id)
{
    if (values::IntIn(reply, "ok", 1) != 1)
        return above::notices->Say(Language::DebugGet(7021)); // "The battle couldn't start. Please try again."
    const auto copy = GetSection(id);
    if (!copy)
        return above::notices->Say(Language::DebugGet(7022)); // "This stage isn't open yet."
    DataPort::fightProperty->Add("Role", FightStartTypeEnum::Common,
        New<FightCommonPropertyData>(FightCommonPropertyData { { { "plv", DataPort::user->data->plv } } }));
    above::battles->StartStage(copy, values::IntIn(reply, "FT"), values::Split(values::TextIn(reply, "halfAward"), '&'));
    GameVO::stopAPI = true;
}
