#include "features/pvp/screens/arena/ladderfightrecord.h"

#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "game/singleton.h"

DESCRIBE(LadderFightRecord, playerIcon, currentResultIcon, currentFloatIcon, playerName, txtLV, fight, time, rankText)
DESCRIBE(LadderFightRecordController, view, text_nonRecord)

using M::Language;

void LadderFightRecord::UpdateUI()
{
    using Change = LadderFightRecordVo::Change;
    const LadderFightRecordVo& record = *Data();
    const Change change = record.isRaids ? Change::Unknown : record.RankChange();
    currentResultIcon->src = record.isWon ? "pvp/duelwon" : "pvp/duellost";
    currentFloatIcon->Shown(change == Change::Up || change == Change::Down);
    currentFloatIcon->src = change == Change::Up ? "pvp/rankup" : "pvp/rankdown";
    const auto hero = DataPort::pet->SelectFirstBase(record.pid);
    playerIcon->src = hero ? "icon/head/" + PetPort::GetDressIconByDressID(hero, record.dressId) : "head/face";
    playerName->text = Escaped(record.name);
    txtLV->text = std::to_string(record.isRaids ? DataPort::user->Lv() : record.lv);
    fight->text = Language::DebugGet(16504, { record.fight }); // "Power {0}"
    rankText->text = Language::DebugGet(16014, { record.rank }); // "Now rank {0}"
    const int32_t days = LadderFightRecordVo::DaysAgo(record.time, Singleton::Instance()->dayZero);
    time->text = days < 1 ? Language::DebugGet(16015) : Language::DebugGet(16016, { days }); // "Today", "Days ago: {0}"
}

void LadderFightRecordController::Wait()
{
    view->Rows(std::vector<Any>());
    text_nonRecord->text = Language::DebugGet(16036); // "Loading…"
}

void LadderFightRecordController::Fill(const json::object& reply)
{
    text_nonRecord->text = "";
    if (const json::value* rows = reply.if_contains("record")) {
        std::vector<Ptr<LadderFightRecordVo>> records;
        for (const json::value& row : rows->as_array()) {
            if (const auto record = LadderFightRecordVo::Read(row.as_object()))
                records.push_back(New<LadderFightRecordVo>(*record));
        }
        view->Rows(records);
    } else if (reply.contains("noRecord"))
        text_nonRecord->text = Language::DebugGet(16004); // "No fights yet."
}
