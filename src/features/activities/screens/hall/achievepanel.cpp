/*
 * Shows a player's achievements and claims their prizes. The panel reads the records from
 * `DataPort::achieve`, sorts them and gives them to the table, at the start and after each change
 * that the port signals. Each cell passes its record on to a `GoalRow`, and a claim sends the
 * record's id and shows the prizes from the reply.
 */
#include "features/activities/screens/hall/achievepanel.h"

#include "data/base/dataport.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "features/activities/model/achieveport.h"
#include "features/activities/screens/goalrow.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(ActivCellAchieve, goal, OnClickBtn)
DESCRIBE(ActivityPanelAchieve, view)

static const bool registered = HallPanel(ActivityType::Achieve, "ActivityPanelAchieve");

void ActivCellAchieve::UpdateUI()
{
    const auto base = data->baseData();
    // Without its base row, an achievement has no title, goal or prizes to show.
    if (!base)
        return;
    using enum GoalRow::State;
    goal->Show(base->nameRep(), data->progress, base->goal, base->prizes,
        data->status == 0       ? Open
            : data->status == 1 ? Claimable
                                : Claimed);
}

void ActivCellAchieve::OnClickBtn()
{
    Request("Achieve.getAwards", { { "id", data->id } }).Send(*this, [](ActivCellAchieve&, const json::object& reply) {
        TipPort::ShowAwards(reply);
    });
}

void ActivityPanelAchieve::OnStart()
{
    DataPort::achieve->onValueChanged.Add(*this, &ActivityPanelAchieve::setData);
    // The signal only reports later changes, so the first list is made here.
    setData();
}

/// Lists the achievements: first those with a prize to claim, last those that are claimed.
void ActivityPanelAchieve::setData()
{
    std::vector<Ptr<User_achieve>> rows = DataPort::achieve->GetUserAll();
    // The sort is stable, so achievements in the same group keep the order of `GetUserAll()`.
    std::ranges::stable_sort(rows, {}, [](const auto& feat) { return feat->IsDone() ? 0 : feat->status == 0 ? 1 : 2; });
    view->Rows(rows);
    view->ReloadData(-2); // -2: keeps the scroll position
}
