/*
 * Shows a hero's level and experience bar, counting in totals since the first level so that one
 * run can pass through several levels. New data sets the target tarExp; then curExp either jumps
 * there or is moved closer by OnFrame while isAnimating is set. ShowLevel draws curExp in both
 * cases and keeps next_, the row of the level above, until it is cleared. Code that moves curExp
 * to another level has to clear next_ as well.
 */
#include "ui/common/heroes/heroexpprog.h"

#include "core/gameconfig.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/pet.h"
#include "data/tables/language.h"
#include "data/tables/levels.h"
#include "features/heroes/model/petport.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"

DESCRIBE(HeroExpProg, animate, sldExp, txtExpProg, txtExpStr, txtLv, effPlay)

using M::Language;

namespace {

/// The first level beyond so much experience, or none above the highest.
Ptr<Base_exp> LevelAfter(int32_t total, int32_t Base_exp::* column)
{
    // Takes the first match, so the rows must be in ascending order. With totals of 0, 100 and 300
    // for levels 1 to 3, 250 finds level 3, so the hero is at level 2.
    return DataPort::pet->ListBaseExp.First(
        [=](const Base_exp& row) { return total < row.*column && row.lv <= GameConfig::PET_LV_MAX + 1; });
}

}

int32_t HeroExpProg::GetCurLv(const User_pet& hero)
{
    const auto next = LevelAfter(PetPort::GetAchieveLvExp(hero.lv, false) + hero.exp, &Base_exp::pexp2);
    return next ? next->lv - 1 : GameConfig::PET_LV_MAX;
}

void HeroExpProg::Take()
{
    tarExp = PetPort::GetAchieveLvExp(data->lv, data->IsRole()) + data->exp;
    if (!isAnimating)
        effPlay->Shown(false);
}

void HeroExpProg::UpdateUI()
{
    Take();
    // curExp is -1 until a hero has been shown, so the first one appears without a run.
    if (curExp == -1 || !animate || !Shown())
        return UpdateUIData(data);
    next_ = nullptr;
    isAnimating = true;
    effPlay->Shown(true);
}

void HeroExpProg::UpdateUIData(Ptr<User_pet> hero)
{
    data = std::move(hero);
    Take();
    curExp = tarExp;
    next_ = nullptr;
    ShowLevel();
}

void HeroExpProg::ShowLevel()
{
    const bool isRole = data->IsRole();
    const auto total = isRole ? &Base_exp::exp2 : &Base_exp::pexp2;
    if (!next_)
        next_ = LevelAfter(curExp, total);
    currLv = next_ ? next_->lv - 1 : GameConfig::PET_LV_MAX;
    txtLv->text = Language::DebugGet(340, { int64_t(currLv) });
    if (!next_) {
        sldExp->value = 1;
        txtExpProg->text = txtExpStr->text = Language::DebugGet(61);
        return;
    }
    const int32_t needed = std::max(1, (*next_).*(isRole ? &Base_exp::exp : &Base_exp::pexp));
    // With needed 200, a total of 300 and curExp 250, expcurr is 150 and the bar stands at 75%.
    expcurr = needed + curExp - (*next_).*total;
    sldExp->value = float(expcurr) / float(needed);
    txtExpProg->text = fmt::format("{}%", int32_t(sldExp->value * 100));
    txtExpStr->text = fmt::format("{}/{}", expcurr, needed);
    // CheckLvMax has lowered curExp if it returns true, so the level is drawn again; that second
    // pass is within the cap and ends there.
    if (!isRole && CheckLvMax())
        ShowLevel();
}

/// No hero outgrows the player: it waits just below the next level, and what is beyond is lost.
bool HeroExpProg::CheckLvMax()
{
    const int32_t cap = highest ? highest() : DataPort::user->Lv();
    if (cap >= currLv)
        return false;
    const int32_t last = PetPort::GetAchieveLvExp(cap + 1, false) - 1;
    // Changes the hero's record itself, not just the display. The value counts from data->lv, as
    // Take expects.
    data->exp = last - PetPort::GetAchieveLvExp(data->lv, false);
    curExp = tarExp = last;
    next_ = nullptr;
    return true;
}

/// A level takes about ten frames, however much it needs.
void HeroExpProg::OnFrame()
{
    if (!isAnimating)
        return;
    ShowLevel();
    if (!next_ || curExp >= tarExp)
        return Stop();
    const bool isRole = data->IsRole();
    const int32_t needed = (*next_).*(isRole ? &Base_exp::exp : &Base_exp::pexp);
    // If a level needs 200, each frame adds 20; if it needs 7, each adds 1. The last step stops at
    // tarExp, and the next frame draws it and ends the run.
    curExp = std::min(tarExp, curExp + std::max(1, needed / 10));
    if (curExp < (*next_).*(isRole ? &Base_exp::exp2 : &Base_exp::pexp2))
        return;
    const int32_t reached = next_->lv;
    next_ = nullptr;
    world.Get<audio::Mixer>().Play("HeroExpUp");
    if (UpLvCallBack)
        UpLvCallBack(reached);
}

void HeroExpProg::Stop()
{
    // Cleared before the callback, which may ask IsAnimating or start another run.
    isAnimating = false;
    effPlay->Shown(false);
    if (UpLvComplete)
        UpLvComplete();
}

void HeroExpProg::OnDisable()
{
    // A run that is cut short still reports its end through UpLvComplete.
    if (isAnimating)
        Stop();
}
