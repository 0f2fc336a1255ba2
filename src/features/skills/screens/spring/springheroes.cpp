#include "features/skills/screens/spring/springheroes.h"

#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/heroes/spiritport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(SpriteCellCard, currCard, tipLock, txtLockLv)
DESCRIBE(HeroSpriteTip, heroModel, txtName, txtInfo, txtGetWay)
DESCRIBE(HeroTipSys, txtContent)

using M::Language;

void SpriteCellCard::UpdateUI()
{
    const int32_t opensAt = data->baseReiki ? data->baseReiki->lv : 0;
    const bool isOpen = (data->userPet && data->userPet->lv > 0) || DataPort::user->data->godOriginLv >= opensAt;
    currCard->Show(data->basePet, isOpen ? data->userPet : nullptr);
    currCard->HideNews(); // no red dot, because the player can't improve the hero here
    tipLock->Shown(!isOpen);
    txtLockLv->text = isOpen ? "" : Language::DebugGet(68, { int64_t(opensAt) }); // "Lv. {0}"
}

void SpriteCellCard::OnClick(const Touch&) { TipPort::ViewItem(data->basePet); }

void HeroSpriteTip::UpdateUI()
{
    const auto spring = DataPort::reiki->GetReikiBuyPID(data->id);
    txtName->text = data->name;
    txtInfo->text = data->info;
    txtGetWay->text = spring ? Language::DebugGet("heroes/springlevel", { int64_t(spring->lv) }) : "";
    heroModel->ShowHero(data->id);
}

void HeroTipSys::UpdateUI()
{
    txtContent->text = data;
    timeReset = world.clock.RealNow();
}

/// Closes the notice after two seconds.
void HeroTipSys::OnFrame()
{
    if (view->viewState == ViewState::Show && world.clock.RealNow() - timeReset > 2)
        OnBackKey();
}
