#include "features/activities/screens/markets/treasurepanel.h"

#include "data/activities/planport.h"
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/shop/afford.h"
#include "data/texts/language.h"
#include "features/activities/model/activitytreasure.h"
#include "features/activities/model/activitytreasurelog.h"
#include "features/activities/model/plantreasure.h"
#include "features/activities/model/plantreasurelog.h"
#include "game/func.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(TreasurePanel, content, obj_get, txt_day, txt_num, txt_in, txt_get, txt_getInfo, btnEnter, onClickThrow, setTimerUI)
DESCRIBE(ActivityPlanPanelTreasure, treasure)

using M::Language;

static const bool registered = HallPanel(ActivityType::MoneyBasin, "PearlBasin") && PlanPanel(PlanType::P11_Bank, "PearlBasin");

void TreasurePanel::OnCreate()
{
    content->Shown(false);
    DataPort::activityTreasure->onValueChanged.Add(*this, &TreasurePanel::setInfo);
    DataPort::activityTreasureLog->onValueChanged.Add(*this, &TreasurePanel::updataLog);
    DataPort::activityYY->planTreasure->onValueChanged.Add(*this, &TreasurePanel::setInfo);
    DataPort::activityYY->planTreasureLog->onValueChanged.Add(*this, &TreasurePanel::updataLog);
}

/// Requests the player's record of the basin, then shows the panel.
void TreasurePanel::Open(Treasure treasure)
{
    treasure_ = std::move(treasure);
    Request("Plan.init", { { "pid", treasure_.Pid() } }).Quietly().Send(*this, [](TreasurePanel& panel) {
        if (!panel.treasure_.IsPlan() && !panel.treasure_.Thrown()) {
            TipPort::ViewSys(Language::DebugGet(9013)); // "This activity isn't on right now."
            return panel.object->Destroy();
        }
        panel.content->Shown(true);
        panel.setInfo();
    });
}

/// Shows how many throws are left, and what the next one costs and gives.
void TreasurePanel::setInfo()
{
    const auto thrown = treasure_.Thrown();
    if (!thrown)
        return;
    const int32_t left = std::max(0, treasure_.Most() - *thrown);
    txt_num->text = std::to_string(left);
    btnEnter->grey = left == 0;
    const auto next = treasure_.Next();
    obj_get->Shown(bool(next));
    if (next) {
        txt_in->text = (treasure_.IsPlan() ? "" : Language::DebugGet(9157)) + std::to_string(next->cost); // "For "
        txt_get->text = std::to_string(next->obtain);
    }
    setTimerUI();
    updataLog();
}

void TreasurePanel::setTimerUI()
{
    const int32_t left = treasure_.TimeLeft();
    txt_day->text = left >= 0 ? Func::dateFormatDay(left) : Language::DebugGet(214, { 0, 0 }); // "{0} d {1} h"
}

void TreasurePanel::updataLog() { txt_getInfo->text = treasure_.LatestText(); }

/// Throws pearls into the basin, if the player has a throw left and can pay for it.
void TreasurePanel::onClickThrow()
{
    const auto thrown = treasure_.Thrown();
    if (thrown && *thrown >= treasure_.Most())
        return TipPort::ViewSys(Language::DebugGet(9145)); // "No throws left."
    if (thrown && treasure_.IsPlan() && treasure_.TimeLeft() < 0)
        return TipPort::ViewSys(Language::DebugGet(9013)); // "This activity isn't on right now."
    const auto next = treasure_.Next();
    if (!thrown || !next || !Afford("spar", next->cost))
        return;
    Request(treasure_.ThrowRequest(), treasure_.ThrowParameters())
        .Locks(btnEnter)
        .Quietly()
        .Send(*this, [](TreasurePanel&, const json::object& reply) { TipPort::ShowAwards(reply); });
}

/// Shows the basin of the running plan. If there is none, the window closes with a notice.
void ActivityPlanPanelTreasure::OnBeforeShow()
{
    const auto plan = First(DataPort::activity->listPlan, [](const Base_plan& each) { return each.type == int32_t(PlanType::P11_Bank); });
    if (plan)
        return treasure->OpenPlan(plan);
    TipPort::ViewSys(Language::DebugGet(9013)); // "This activity isn't on right now."
    OnBackKey();
}
