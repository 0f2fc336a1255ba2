#include "features/activities/screens/events/rankrecharge.h"

#include "data/base/recordlist.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/members.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(ActivityRankRecharge, imgType, txtTime, txtTitle, txtType, txtMyValue, viewBase, viewUser, cont, timeUpdate, OnClickGoTo)
DESCRIBE(ActivRankRecAward_Cell, imgRank, txtRank, awardCell)
DESCRIBE(ActivRankRecUser_Cell, imgRank, txtName, txtValue)

using M::Language;

// ---- Rows ----

void ActivRankRecAward_Cell::UpdateUI()
{
    const auto& [from, to, award] = *Data();
    imgRank->Shown(from == to);
    txtRank->Shown(from != to);
    imgRank->Show(from);
    txtRank->text = fmt::format("{}-{}", from, to);
    awardCell->setData(award);
}

/// Shows a player's place, name and number of pearls. The name is escaped, because players write it and it could contain tags.
void ActivRankRecUser_Cell::UpdateUI()
{
    imgRank->Show(Data()->rank);
    txtName->text = Escaped(Data()->name);
    txtValue->text = Data()->value;
}

// ---- The ranking ----

void ActivityRankRecharge::OnCreate()
{
    UIViewController::OnCreate();
    cont->Shown(false);
}

void ActivityRankRecharge::OnBeforeShow()
{
    const Any given = GetPinelineData();
    const bool* isRecharge = given.Value<bool>();
    if (!isRecharge)
        return;
    IsRecharge_ = *isRecharge;
    Request("PlanRank.open", { { "ranktype", IsRecharge_ ? 0 : 1 } }).Send(*this, &ActivityRankRecharge::Init);
}

/// Shows the best players and the prizes of their places.
void ActivityRankRecharge::Init(const json::object& reply)
{
    cont->Shown(true);
    timeStart_ = values::IntIn(reply, "st");
    if (reply.contains("et"))
        timeEnd_ = values::IntIn(reply, "et");
    const auto rows = [&](std::string_view key, auto read) {
        std::vector<std::invoke_result_t<decltype(read), const json::object&>> list;
        if (const json::value* given = reply.if_contains(key))
            ForEachRow(*given, [&](const json::object& row) { list.push_back(read(row)); });
        return list;
    };
    int32_t rank = 0;
    viewUser->Rows(rows("ranklist", [&](const json::object& row) {
        return New<ActivRankRecUser_VO>(++rank, values::TextIn(row, "name"), values::TextIn(row, "total"));
    }));
    viewBase->Rows(rows("base_plan_rank_award", [](const json::object& row) {
        return New<ActivRankRecAward_VO>(values::IntIn(row, "minrank"), values::IntIn(row, "maxrank"), values::TextIn(row, "award"));
    }));
    const json::value* own = reply.if_contains("user_plan_rank");
    UpdataUI(own && own->is_object() ? values::TextIn(own->get_object(), "total") : "0");
}

/// Shows the headings for this kind of ranking, and the player's own number of pearls.
void ActivityRankRecharge::UpdataUI(const std::string& own)
{
    imgType->src = IsRecharge_ ? "func/trophy" : "func/coin";
    txtTitle->text = Language::DebugGet(IsRecharge_ ? 9169 : 9171); // "Top buyers", "Top spenders"
    txtType->text = Language::DebugGet(IsRecharge_ ? 9170 : 9172); // "Pearls bought", "Pearls spent"
    txtMyValue->text = Language::DebugGet(IsRecharge_ ? 9174 : 9175, { own }); // "You have bought {0}", "You have spent {0}"
    const DateTime from = Func::GetTime(int64_t(timeStart_)), to = Func::GetTime(int64_t(timeEnd_.value_or(0)));
    txtTime->text = Language::DebugGet(9176, { from.month, from.day, to.month, to.day }); // "From {1}/{0} to {3}/{2}"
    CancelLater("timeUpdate");
    Repeat(0, 1, "timeUpdate");
}

/// Shows a countdown in the last 24 hours.
void ActivityRankRecharge::timeUpdate()
{
    constexpr int32_t day = 86'400, hour = 3600, minute = 60;
    if (!timeEnd_)
        return;
    const int32_t left = *timeEnd_ - Singleton::Instance()->curServerTime();
    if (left < 0)
        txtTime->text = Language::DebugGet(9177); // "This ranking is over."
    else if (left < day)
        txtTime->text = Language::DebugGet(9178, { left / hour, left % hour / minute, left % minute }); // "{0} h {1} min {2} s left"
}

void ActivityRankRecharge::OnClickGoTo()
{
    OnBackKey();
    MainController::OpenUI(IsRecharge_ ? "Charge" : "ChouCard");
}
