#include "battle/hud/results/tips.h"

#include "data/ports/dataport.h"
#include "data/records/pet.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "features/heroes/model/petport.h"
#include "features/tutorials/model/teachstepmanage.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/cells/commoncelldata.h"

DESCRIBE(M::Battle::FRTip)
DESCRIBE(M::Battle::FRTipWin, seconds, acWin, victory, star, ViewVictory, HoldVictory, ViewStar, HoldStar)
DESCRIBE(M::Battle::FRTipLost, acLose, OnClickGetHero, OnClickEquip, OnClickHero, OnClickShop)
DESCRIBE(M::Battle::FRContent_ExpCell, txtExp, txtName, txtLv, imgExp, imgHead)

namespace M::Battle {

void FRTipWin::OnCreate()
{
    victory->Shown(false);
    star->Shown(false);
}

void FRTipWin::Reset(Ptr<const FightEndVo> record)
{
    FRTip::Reset(std::move(record));
    audio::Mixer& mixer = world.Get<audio::Mixer>();
    mixer.StopList();
    mixer.Play(acWin);
    ViewStar();
}

void FRTipWin::ViewVictory()
{
    anState = WinAnimatorState::ViewVictory;
    victory->Shown(true);
    begun_ = world.clock.Now();
}

void FRTipWin::ViewStar()
{
    victory->Shown(false);
    star->Shown(true);
    anState = WinAnimatorState::ViewStar;
    begun_ = world.clock.Now();
}

void FRTipWin::OnFrame()
{
    const float share = float(world.clock.Now() - begun_) / seconds;
    if (anState == WinAnimatorState::ViewVictory && share >= 1)
        HoldVictory();
    if (anState != WinAnimatorState::ViewStar || !vo || vo->star < 1)
        return;
    if (share >= (vo->star == 1 ? StarFrame1 / StarFrameTotal : vo->star == 2 ? StarFrame2 / StarFrameTotal : 1))
        HoldStar();
}

void FRTipLost::Reset(Ptr<const FightEndVo> record)
{
    FRTip::Reset(std::move(record));
    audio::Mixer& mixer = world.Get<audio::Mixer>();
    mixer.StopList();
    mixer.Play(acLose);
}

void FRTipLost::Go(ResultBtnState state)
{
    if (TeachStepManage::IsTeach())
        return TipPort::ViewSys(Language::DebugGet(7046));
    FightResult::OnResultBtn(state);
}

void FRContent_ExpCell::setData(const Ptr<User_pet>& pet, int32_t lastExp)
{
    const auto face = New<CommonCellData>(pet);
    face->hideNum = face->hideLv = face->isHideStar = true;
    const Ref<CommonCell> before = imgHead->transform->ChildCount() > 0 ? imgHead->transform->Child(0)->Find<CommonCell>() : nullptr;
    const Ref<CommonCell> cell = before ? before : CommonCell::Create(*imgHead);
    cell->onPointerClick = [](Ref<CommonCell>) { };
    cell->Data(face);
    txtName->text = pet->BasePet()->name;
    txtLv->text = Language::DebugGet("battle/level", { pet->lv });
    const int32_t from = lastExp > pet->LvExp() ? 0 : lastExp; // a new level begins at 0
    const auto show = [this, max = pet->LvExpMax()](float exp) { ShowExp(int32_t(exp), max); };
    show(float(from));
    world.tweens.Value(*this, float(from), float(pet->LvExp()), 1, show);
}

void FRContent_ExpCell::ShowExp(int32_t exp, int32_t max)
{
    imgExp->value = max > 0 ? float(exp) / float(max) : 0;
    txtExp->text = Language::DebugGet("battle/practice", { exp, max });
}

}
