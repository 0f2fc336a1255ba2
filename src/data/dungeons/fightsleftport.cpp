#include "data/dungeons/fightsleftport.h"

#include "core/above/notices.h"
#include "data/base/cachedtable.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"

using M::Language;

static const bool registered = DataPort::copyLiLianNum.Register()
    && Loads("base_copyactivity_num", DataPort::copyLiLianNum, &CopyActivNumProt::LoadBase)
    && Loads("user_copyactivity_num", DataPort::copyLiLianNum, &CopyActivNumProt::LoadUser);

namespace {

/// Loads records that exist once for each mode (`type`): updates the existing ones and adds the others.
template <class T>
void LoadByType(std::vector<Ptr<T>>& list, const json::value& value)
{
    ForEachRow(value, [&](const json::object& row) {
        const auto loaded = NewRecord<T>(row);
        if (const auto known = First(list, [&](const T& each) { return each.type == loaded->type; }))
            known->SetData(row);
        else
            list.push_back(loaded);
    });
}

}

void CopyActivNumProt::LoadBase(const json::value& value)
{
    LoadByType(listBase, value);
    onValueChanged();
}

void CopyActivNumProt::LoadUser(const json::value& value)
{
    LoadByType(listUser, value);
    onValueChanged();
}

Ptr<Base_copyactivity_num> CopyActivNumProt::GetBaseByType(std::string_view viewName) const
{
    return First(listBase, [&](const Base_copyactivity_num& row) { return row.type == viewName; });
}

Ptr<User_copyactivity_num> CopyActivNumProt::GetUserByType(std::string_view viewName) const
{
    return First(listUser, [&](const User_copyactivity_num& record) { return record.type == viewName; });
}

void CopyActivNumProt::tipBuy(
    std::string_view viewName, const Ptr<Base_copyactivity_num>& rule, std::function<void()> bought, int32_t buyNum, int32_t cid)
{
    const auto mode = DBH().SelectFirstDB<Base_exercise>("base_exercise", "jump = ?", "", { json::value(viewName) });
    const auto buy = [type = rule->type, bought, cid] {
        json::object wish { { "type", type } };
        if (cid != -1)
            wish["cid"] = cid;
        SocketController::api("CopyActivityCombat.buy", wish, [bought](const json::object&) {
            above::notices->Say(Language::DebugGet(17)); // "Bought."
            if (bought)
                bought();
        });
    };
    above::notices->Show({ .content = Language::DebugGet(19088, { mode ? mode->name : "" }), // "{0}: buy one more attempt?"
        .isAnswer = true,
        .onEnter = buy,
        .type = TipDialogVoType::RICH,
        .enterContent = Language::DebugGet(1), // "OK"
        .icon = rule->moneyType(buyNum),
        .num = std::to_string(rule->moneyNum(buyNum)) });
}
