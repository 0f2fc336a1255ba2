#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "features/social/levelup.h"
#include "features/tutorials/teachstepmanage.h"
#include "platform/ui/templates.h"
#include "tipbrief.h"
#include "tiplevelup.h"
#include "tipport.h"
#include "tippowerup.h"
#include "tippreviewlook.h"
#include "tipwindows.h"
#include "ui/framework/maincontroller.h"
#include "ui/framework/openfunc.h"
#include "ui/framework/uicontroller.h"
#include "ui/framework/uiviewname.h"

// What the tip service shows of what was won, what grew and what opened.

namespace {

constexpr int32_t firstRecharge = 411;
constexpr char offer[] = "ActivityFirstImpulse";

Ref<GameObject> TopContainer()
{
    const Ref<GameObject> top = MainController::ContainerTop();
    return top ? top : TipPort::tipCanvasTf();
}

/// Once after each login, who never paid sees an offer in place of the first new level.
bool IsOfferDue()
{
    return templates.Has(offer) && DataPort::isFirstLoginImpulse && DataPort::user->data->totalCharge == 0 && OpenFunc::IsOpen(firstRecharge)
        && !TeachStepManage::IsTeach();
}

}

void TipPort::ViewAwardsDrop(Any vo) { OpenTip(UIViewName::TIP_AWARDS_DROP, std::move(vo), tipCanvasTf()); }
void TipPort::ViewBriefShow(Any vo) { TipBrief::Show(tipCanvasTf(), vo.Record<TipBriefVO>()); }
void TipPort::ViewBriefHide() { TipBrief::Hide(); }
void TipPort::ViewPowerUp() { TipPowerUpV2::ShowTip(tipCanvasTf()); }
void TipPort::ViewOpenFunc(Any vo) { OpenTip(UIViewName::TIP_OPEN_FUNC, std::move(vo), TopContainer()); }

void TipPort::ShowPreviewLook(Any vo, Action loadAfter)
{
    TipPreviewLook::Show(vo.Record<RankingCompetitionTipVo>(), tipCanvasTf(), std::move(loadAfter));
}

void TipPort::ViewTeamLvUp(int32_t oldLv)
{
    TipLevelUp::Show();
    if (IsOfferDue() && MainController::OpenUI(offer))
        DataPort::isFirstLoginImpulse = false;
    else
        OpenTip("TipTeamLvUp", New<Tip_TeamLvUpVO>(oldLv), TopContainer());
}
