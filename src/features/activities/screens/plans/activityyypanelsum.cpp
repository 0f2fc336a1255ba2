#include "features/activities/screens/plans/activityyypanelsum.h"

#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/activities/screens/goalrow.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

#include <tuple>

DESCRIBE(ActivityYYPanelSumCell, goal, OnClickGetPrize)
DESCRIBE(ActivityYYPanelSum, tbView, img, txt_name, txt_Info, txt_unit, txt_Cnum, timer, btnCharge, OnClickRecharge)

using M::Language;

// ---- One sum ----

void ActivityYYPanelSumCell::UpdateUI()
{
    using enum GoalRow::State;
    goal->Show(data->titleStr, data->curMomey, data->needMomey, data->prizeStr,
        data->getStatus == 0       ? Open
            : data->getStatus == 1 ? Claimable
                                   : Claimed);
}

void ActivityYYPanelSumCell::OnClickGetPrize()
{
    if (data->getStatus != 1)
        return;
    Request("Plan.getPrize", { { "pid", data->pid }, { "lid", data->index } })
        .Send(*this, [prize = data->prizeStr](ActivityYYPanelSumCell&, const json::object& reply) {
            const json::value* shown = reply.if_contains("show_awards");
            if (shown || reply.contains("addWards"))
                MainController::OpenUI("TipAwardNew", { .data = shown ? values::TextForm(*shown) : prize });
            PlansChanged();
        });
}

// ---- The panel ----

void ActivityYYPanelSum::OnCreate()
{
    object->Active(false);
    DataPort::activity->onValueChangedUserPlan.Add(*this, &ActivityYYPanelSum::onValueChangedUserPlan);
}

/// The panel is updated when the player buys or spends pearls, since that may complete a step.
void ActivityYYPanelSum::OnEnable() { DataPort::user->GetUser()->OnSparChange.Add(*this, &ActivityYYPanelSum::SetContent); }
void ActivityYYPanelSum::OnDisable() { DataPort::user->GetUser()->OnSparChange.Remove(*this, &ActivityYYPanelSum::SetContent); }

void ActivityYYPanelSum::OpenPlan(const Ptr<Base_plan>& plan)
{
    basePlan = plan;
    SetContent();
}

/// Requests the player's progress, then shows it.
void ActivityYYPanelSum::SetContent()
{
    Request("Plan.get", { { "pid", basePlan->id } }).Send(*this, [](ActivityYYPanelSum& panel) {
        panel.object->Active(true);
        panel.SetData();
    });
}

void ActivityYYPanelSum::SetData()
{
    const auto record = DataPort::activity->GetUserPlan(basePlan->id);
    img->src = fmt::format("plan/{}", basePlan->type);
    txt_name->text = basePlan->name;
    timer->pattern = Language::DebugGet(9026); // "Ends in {0}"
    timer->Until(values::ParseInt(basePlan->time_e));
    btnCharge->Shown(basePlan->btn == 1);
    if (!record)
        return;
    txt_unit->text = std::string(values::EntryOfAll(record->sumNote, 0, ':'));
    txt_Cnum->text = std::string(values::EntryOfAll(record->sumNote, 1, ':'));
    txt_Info->text = record->info;
    ShowLines(*record, -2); // -2: the list keeps its scroll position
}

/// Called when the player's record of a plan has changed, which any reply may cause: updates the lines.
void ActivityYYPanelSum::onValueChangedUserPlan()
{
    const auto record = basePlan ? DataPort::activity->GetUserPlan(basePlan->id) : nullptr;
    if (record)
        ShowLines(*record, -1); // -1: the rows slide in
}

/// Lists the goals of the plan, first those with a prize to claim. Each line of the record's `property` holds a number to reach, the prize
/// and the title: "60#gold:500,i_1001:2#A first spark".
void ActivityYYPanelSum::ShowLines(const User_plan& record, int32_t startIndex)
{
    std::vector<Ptr<ActivityYYSumData>> rows;
    const std::vector<std::string> lines = values::Split(record.property, '\n');
    for (size_t i = 0; i < lines.size(); ++i) {
        const std::vector<std::string> fields = values::Split(lines[i], '#');
        if (fields.size() < 3)
            continue;
        const int32_t status = i < record.gets.size() ? values::ParseInt(record.gets[i]) : 0;
        rows.push_back(New<ActivityYYSumData>(
            fields[2], fields[1], values::ParseInt(fields[0]), status, record.sum, basePlan->id, int32_t(i) + 1, basePlan->type));
    }
    std::ranges::stable_sort(rows, {}, [](const Ptr<ActivityYYSumData>& line) {
        const int32_t rank = line->getStatus == 0 ? 1 : line->getStatus == 2 ? 2 : 0;
        return std::pair(rank, line->needMomey);
    });
    tbView->Rows(rows);
    tbView->ReloadData(startIndex);
}

void ActivityYYPanelSum::OnClickRecharge() { MainController::OpenUI("Charge"); }
