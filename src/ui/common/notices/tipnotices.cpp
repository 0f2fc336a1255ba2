#include "data/base/dataport.h"
#include "game/uiviewname.h"
#include "ui/common/awards/tipawardsdrop.h"
#include "ui/common/awards/tiplevelup.h"
#include "ui/common/awards/tippowerup.h"
#include "ui/common/dialogs/tipopenfunc.h"
#include "ui/common/dialogs/tipwindows.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipbrief.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tippreviewlook.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/whenclosed.h"

// The functions of TipPort that show awards, progress, and what has been unlocked.

namespace {

constexpr char offer[] = "ActivityFirstImpulse"; // the screen with the offer

Ref<GameObject> TopContainer()
{
    const Ref<GameObject> top = MainController::ContainerTop();
    return top ? top : TipPort::tipCanvasTf();
}

}

void TipPort::ViewAwardsDrop(Ptr<TipAwardsDropVO> vo) { OpenTip(UIViewName::TIP_AWARDS_DROP, std::move(vo), tipCanvasTf()); }
void TipPort::ViewBriefShow(Ptr<TipBriefVO> vo) { TipBrief::Show(tipCanvasTf(), std::move(vo)); }
void TipPort::ViewBriefHide() { TipBrief::Hide(); }
void TipPort::ViewPowerUp() { TipPowerUpV2::ShowTip(tipCanvasTf()); }
void TipPort::ViewOpenFunc(Ptr<TipOpenFuncVO> vo) { OpenTip(UIViewName::TIP_OPEN_FUNC, std::move(vo), TopContainer()); }

void TipPort::ShowPreviewLook(Ptr<RankingCompetitionTipVo> vo, Action loadAfter)
{
    TipPreviewLook::Show(std::move(vo), tipCanvasTf(), std::move(loadAfter));
}

void TipPort::ViewTeamLvUp(int32_t oldLv)
{
    TipLevelUp::Show();
    if (!IsOfferDue() || !MainController::OpenUI(offer))
        return OpenTip("TipTeamLvUp", New<Tip_TeamLvUpVO>(oldLv), TopContainer());
    DataPort::isFirstLoginImpulse = false;
    WhenClosed(offer, [] { // the level-up screen would do this, too
        if (const auto waiting = std::exchange(TipOpenFunc::lvUpCallBack, nullptr))
            waiting();
    });
}
