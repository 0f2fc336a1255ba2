#include "battle/hud/results/tips.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "data/things/commoncelldata.h"
#include "data/tutorials/teachstepmanage.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(M::Battle::FRTip)
DESCRIBE(M::Battle::FRTipWin, seconds, acWin, victory, star, stars, ViewVictory, HoldVictory, ViewStar, HoldStar)
DESCRIBE(M::Battle::FRTipLost, acLose, OnClickGetHero, OnClickEquip, OnClickHero, OnClickShop)
DESCRIBE(M::Battle::FRContent_ExpCell, txtExp, txtName, txtLv, imgExp, imgHead)

namespace M::Battle {

namespace {

/// Stops the battle's music and plays a sound instead. If its name is empty, the music goes on: players may read the result for minutes.
void PlayAlone(audio::Mixer& mixer, const std::string& sound)
{
    if (sound.empty())
        return;
    mixer.StopList();
    mixer.Play(sound);
}

}

void FRTipWin::OnCreate()
{
    victory->Shown(false);
    star->Shown(false);
}

void FRTipWin::Init(Ptr<const FightEndVo> record)
{
    FRTip::Init(std::move(record));
    ViewVictory();
}

/// Called when the server has answered. The stars follow as soon as the word "Victory" has been shown.
void FRTipWin::Reset(Ptr<const FightEndVo> record)
{
    FRTip::Reset(std::move(record));
    PlayAlone(world.Get<audio::Mixer>(), acWin);
    isFinal_ = true;
    if (anState != WinAnimatorState::ViewVictory) // otherwise wait until the word "Victory" has been shown
        ViewStar();
}

void FRTipWin::ViewVictory()
{
    anState = WinAnimatorState::ViewVictory;
    victory->Shown(true);
    victory->scale = glm::vec2(1.6f);
    world.tweens.To(*victory, &Widget::scale, glm::vec2(1), 0.3).With(Ease::QuadOut);
    begun_ = world.clock.Now();
}

void FRTipWin::HoldVictory()
{
    anState = WinAnimatorState::HoldVictory;
    if (isFinal_)
        ViewStar();
}

void FRTipWin::ViewStar()
{
    victory->Shown(false);
    star->Shown(true);
    for (const Ref<Widget>& each : stars)
        each->Shown(false);
    anState = WinAnimatorState::ViewStar;
    begun_ = world.clock.Now();
}

/// Advances the animation of the word "Victory", or that of the stars after it.
void FRTipWin::OnFrame()
{
    const float share = float(world.clock.Now() - begun_) / seconds;
    if (anState == WinAnimatorState::ViewVictory && share >= 1)
        return HoldVictory(); // the animation of the stars begins in the next frame
    if (anState != WinAnimatorState::ViewStar || !vo || vo->star < 1)
        return;
    LandStars(share);
    if (share >= (vo->star == 1 ? StarFrame1 / StarFrameTotal : vo->star == 2 ? StarFrame2 / StarFrameTotal : 1))
        HoldStar();
}

/// Shows the stars one by one. Each lands at the frame where the animation stops for players who haven't earned more.
void FRTipWin::LandStars(float share)
{
    constexpr float fall = 0.2f;
    constexpr float rests[] { StarFrame1 / StarFrameTotal, StarFrame2 / StarFrameTotal, 1 };
    for (size_t i = 0; i < std::min(stars.size(), std::size(rests)) && int32_t(i) < vo->star; ++i) {
        if (share < rests[i] - fall || stars[i]->Shown())
            continue;
        stars[i]->Shown(true);
        stars[i]->scale = glm::vec2(2.4f);
        world.tweens.To(*stars[i], &Widget::scale, glm::vec2(1), fall * seconds);
        world.Get<audio::Mixer>().Play("StarLand");
    }
}

void FRTipLost::Reset(Ptr<const FightEndVo> record)
{
    FRTip::Reset(std::move(record));
    PlayAlone(world.Get<audio::Mixer>(), acLose);
}

/// Leaves the battle for another screen, unless a tutorial is running.
void FRTipLost::Go(ResultBtnState state)
{
    if (TeachStepManage::IsTeach())
        return TipPort::ViewSys(Language::DebugGet(7046)); // "Finish the lesson first."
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
    const int32_t from = lastExp > pet->LvExp() ? 0 : lastExp; // after a new level, the bar starts at 0
    const int32_t most = pet->lv < GameConfig::PET_LV_MAX ? pet->LvExpMax() : 0;
    const auto show = [this, most](float exp) { ShowExp(int32_t(exp), most); };
    show(float(from));
    world.tweens.Value(*this, float(from), float(pet->LvExp()), 1, show);
}

void FRContent_ExpCell::ShowExp(int32_t exp, int32_t max)
{
    imgExp->value = max > 0 ? float(exp) / float(max) : 1;
    txtExp->text = max > 0 ? Language::DebugGet("battle/practice", { exp, max }) : Language::DebugGet(61); // "Highest level"
}

}
