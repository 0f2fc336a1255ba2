#include "features/activities/screens/hall/achievepanel.h"

#include "data/ports/dataport.h"
#include "data/records/mission.h"
#include "data/tables/language.h"
#include "data/tables/missions.h"
#include "features/activities/model/achieveport.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"

DESCRIBE(ActivCellAchieve, txt_title, txt_progress, viewAward, slide, btnEnter, completeImg, OnClickBtn)
DESCRIBE(ActivityPanelAchieve, view)

static const bool registered = HallPanel(ActivityType::Achieve, "ActivityPanelAchieve");

void ActivCellAchieve::UpdateUI()
{
    const auto base = data->baseData();
    if (!base)
        return;
    const bool isClaimable = data->status == 1, isClaimed = data->status != 0 && !isClaimable;
    txt_title->text = base->nameRep();
    txt_progress->text = fmt::format("{}/{}", std::min(data->progress, base->goal), base->goal);
    slide->value = base->goal > 0 ? std::min(float(data->progress) / float(base->goal), 1.f) : 1;
    viewAward->setData(base->prizes);
    btnEnter->text = M::Language::DebugGet(isClaimed ? 15 : 5);
    btnEnter->grey = !isClaimable;
    btnEnter->touch = isClaimable ? Touchable::On : Touchable::Off;
    btnEnter->Shown(!isClaimed);
    completeImg->Shown(isClaimed);
    frame = isClaimable ? "cardon" : "card";
}

void ActivCellAchieve::OnClickBtn()
{
    Request("Achieve.getAwards", { { "id", data->id } }).Locks(btnEnter).Send(*this, [](ActivCellAchieve&, const json::object& reply) {
        if (const json::value* awards = reply.if_contains("addWards"))
            TipPort::ViewAwardList(values::TextForm(*awards));
    });
}

void ActivityPanelAchieve::OnStart()
{
    DataPort::achieve->onValueChanged.Add(*this, &ActivityPanelAchieve::setData);
    setData();
}

/// What can be claimed comes first, what was claimed last.
void ActivityPanelAchieve::setData()
{
    std::vector<Ptr<User_achieve>> rows = DataPort::achieve->GetUserAll();
    std::ranges::stable_sort(rows, {}, [](const auto& feat) { return feat->status == 1 ? 0 : feat->status == 0 ? 1 : 2; });
    view->Rows(rows);
    view->ReloadData(-2);
}
