#include "features/shop/screens/draws/treasureaward.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/shop/openshop.h"
#include "data/things/commoncelldata.h"
#include "data/tutorials/teachstepmanage.h"
#include "features/shop/screens/draws/treasuredraw.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "presentation/sound/soundmanager.h"
#include "ui/common/awards/tipawardnew.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/mainbarshowhide.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"

DESCRIBE(LotteryDrawCardV2_award, obj_token, eff_token, txtTap, btns, btnAgain, btnsFree, btn_QuickJump, grid, burst, ring, EventEffShow,
    OnClickToken, OnClickQuickJump, ButtonShowHide, OnClickConfirm, OnClickAgain, CloseUI)

namespace {

constexpr double shakeSeconds = 0.9, autoPause = 0.3, endPause = 0.5;
constexpr int32_t heroSeconds = 5; // seconds until the presentation of a new hero closes, if the awards are revealed automatically
constexpr int32_t teachHero = 1029; // the hero that the player gets from the draw in the tutorial

/// Shows or hides the title bar. It is hidden while the awards are revealed, because the player could leave with it.
void ShowTopBar(bool isShown)
{
    if (const auto bars = MainBarShowHide::instance())
        bars->TopBarShowHide(isShown);
}

}

void LotteryDrawCardV2_award::OnCreate() { UIView::HideEvent().Add(*this, &LotteryDrawCardV2_award::OnViewHidden); }

/// If the player leaves before all awards are revealed, the others are shown in notices; he has received them already. The title bar is
/// shown again only if a screen that needs it is still open.
void LotteryDrawCardV2_award::OnDisable()
{
    CancelLater();
    if (!IsOver())
        TipPort::ViewAwardList(
            values::Join(std::vector(awards_.begin() + ptrdiff_t(std::exchange(iGetAward, awards_.size())), awards_.end())));
    if (const auto bars = MainBarShowHide::instance())
        bars->updateUI();
    if (std::exchange(isQuiet_, false) && MainController::instance())
        MainController::PlayBGSound();
}

void LotteryDrawCardV2_award::TakeSnapshot()
{
    user_PetArray.clear();
    for (const auto& hero : DataPort::pet->GetAllUserPet())
        user_PetArray[hero->pid] = { hero->lv, hero->card };
}

void LotteryDrawCardV2_award::Clear()
{
    for (const auto& cell : dataCells)
        cell->object->Destroy();
    dataCells.clear();
    commonCellDatas.clear();
    awards_.clear();
    ChangPid.clear();
    iGetAward = 0;
    isShow = isFirstEff = true;
    isHeroShown_ = false;
    btns->Shown(false);
    btnsFree->Shown(false);
    btn_QuickJump->Shown(false);
    eff_token->alpha = 0;
}

void LotteryDrawCardV2_award::SetData(const std::string& awards)
{
    constexpr size_t most = 10;
    Clear();
    M::Common::SoundManager::I()->StopCurrentBg(/*delay=*/0.05f);
    isQuiet_ = true;
    ShowTopBar(false);
    awards_ = values::Split(awards);
    awards_.resize(std::min(awards_.size(), most));
    for (const std::string& award : awards_) {
        const auto cell = templates.Make<TipAwardNewCell>("TipAwardNewCell", *grid);
        cell->SetData(commonCellDatas.emplace_back(New<CommonCellData>(award)));
        cell->SetSize(84);
        dataCells.push_back(cell);
    }
    grid->cols = std::clamp(int32_t(dataCells.size()), 1, 5); // so that the few awards of a free draw stand in the middle
    obj_token->src = panel->Picture();
    obj_token->Shown(true);
    obj_token->turn = 0;
    const bool isManual = !panel->IsTenClickShow();
    txtTap->Shown(isManual);
    if (!isManual)
        EventEffShow();
}

void LotteryDrawCardV2_award::EventEffShow()
{
    if (IsOver() || !isShow)
        return;
    isShow = false;
    txtTap->Shown(false);
    playSoundResult = world.Get<audio::Mixer>().Play("ChestShake", { .bus = "UI" });
    WeakTip::onClickBtnNext(object, "FreeClickShow"); // an event that tutorials may wait for
    CancelLater("OnClickToken");
    if (!isFirstEff && panel->IsTenClickShow())
        return Later(autoPause, "OnClickToken");
    isFirstEff = false;
    btn_QuickJump->Shown(true);
    world.tweens.To(*eff_token, &Widget::alpha, 1.f, shakeSeconds).With(Ease::QuadIn);
    obj_token->turn = -7;
    world.tweens.To(*obj_token, &Widget::turn, 7.f, shakeSeconds / 10).ThereAndBack(10);
    Later(shakeSeconds, "OnClickToken");
}

/// Skips the shaking of the chest, except before the hero of the tutorial.
void LotteryDrawCardV2_award::OnClickQuickJump()
{
    const bool isTeachHero = !IsOver() && commonCellDatas[iGetAward]->baseId == teachHero && !commonCellDatas[iGetAward]->fragmentRole;
    if (isTeachHero && TeachStepManage::IsTeach())
        return;
    world.Get<audio::Mixer>().Stop(std::exchange(playSoundResult, 0));
    OnClickToken();
}

/// Opens the chest and reveals the next award.
void LotteryDrawCardV2_award::OnClickToken()
{
    CancelLater("OnClickToken");
    world.tweens.Kill(*obj_token);
    world.tweens.Kill(*eff_token);
    obj_token->turn = 0;
    eff_token->alpha = 0;
    btn_QuickJump->Shown(false);
    if (IsOver())
        return;
    obj_token->src = panel->Picture() + "open";
    burst->Burst(24);
    ring->Burst(1);
    obj_token->scale = glm::vec2(1.16f);
    world.tweens.To(*obj_token, &Widget::scale, glm::vec2(1), 0.3).With(Ease::BackOut);
    isHeroShown_ = CallChipHero(*commonCellDatas[iGetAward]);
    isShow = true;
    dataCells[iGetAward]->Reveal();
    ++iGetAward;
    if (!IsOver()) {
        txtTap->Shown(!panel->IsTenClickShow());
        if (panel->IsTenClickShow() && !isHeroShown_)
            EventEffShow();
        return;
    }
    ShowTopBar(true);
    Later(endPause, "ButtonShowHide");
}

// ---- Heroes ----

/// Returns whether this draw contains the hero itself, not only cards of it.
bool LotteryDrawCardV2_award::HoldsWhole(int32_t pid) const
{
    return std::ranges::any_of(commonCellDatas, [pid](const auto& award) {
        const auto row = award->originData.template Record<Base_pet>();
        return row && row->id == pid && !award->fragmentRole;
    });
}

bool LotteryDrawCardV2_award::CallChipHero(const CommonCellData& award)
{
    const auto hero = award.originData.Record<Base_pet>();
    if (!hero)
        return false;
    Held& held = user_PetArray[hero->id];
    if (!award.fragmentRole)
        return held.lv > 0 ? ShowHero(hero, /*index=*/1) : ChipChangeHero(hero, /*isWhole=*/true);
    held.cards += award.num;
    return held.lv < 1 && held.cards >= hero->need && !HoldsWhole(hero->id) && ChipChangeHero(hero, /*isWhole=*/false);
}

/// Shows a new hero. Unless it was drawn whole, the request that makes it from its cards is sent first.
bool LotteryDrawCardV2_award::ChipChangeHero(const Ptr<Base_pet>& hero, bool isWhole)
{
    if (std::ranges::find(ChangPid, hero->id) != ChangPid.end())
        return isWhole && ShowHero(hero, /*index=*/1);
    ChangPid.push_back(hero->id);
    if (!isWhole)
        Request("Composite.SynthesisPet", { { "pid", hero->id } }).Finishes().Send(*this);
    if (TeachStepManage::IsTeach())
        Teach::ShowHideTeach(false);
    return ShowHero(hero, /*index=*/0);
}

/// Opens the presentation of a hero. The `index` is 0 for a new hero, and 1 if the player gets cards because he already has it.
bool LotteryDrawCardV2_award::ShowHero(const Ptr<Base_pet>& hero, int32_t index)
{
    const int32_t seconds = panel->IsTenClickShow() ? heroSeconds : 0;
    return MainController::Reopen(
        UIViewName::CARDCOLLECTIONEFF, { .data = New<CardCollectionEffVo>(CardCollectionEffVo { hero, index, /*intoType=*/0, seconds }) });
}

/// When the presentation of a hero has closed, the next award is revealed.
void LotteryDrawCardV2_award::OnViewHidden(const std::string& name)
{
    if (name != UIViewName::CARDCOLLECTIONEFF || !std::exchange(isHeroShown_, false))
        return;
    const auto hero = iGetAward > 0 ? commonCellDatas[iGetAward - 1]->originData.Record<Base_pet>() : nullptr;
    if (hero && hero->id == teachHero && TeachStepManage::IsTeach())
        Teach::StepNext("CardTipRole");
    Teach::ShowHideTeach(true);
    ShowTopBar(IsOver());
    if (!IsOver() && panel->IsTenClickShow())
        EventEffShow();
}

// ---- After the last award ----

/// Shows the buttons below the awards after the last one. The free draw has buttons of its own.
void LotteryDrawCardV2_award::ButtonShowHide()
{
    const bool isFree = panel->lotteryType == LotteryType::Free;
    if (!isFree && TeachStepManage::IsTeach())
        Teach::StepNext("CardEnd");
    btns->Shown(!isFree);
    btnsFree->Shown(isFree);
}

void LotteryDrawCardV2_award::OnClickConfirm()
{
    Clear();
    panel->OnClickReturnMain();
    Teach::StepNext("CardEnd"); // the tutorial then points at the button that leads back
}

void LotteryDrawCardV2_award::OnClickAgain() { panel->OnClickAgain(); }

/// Closes all screens, so that the player sees the town.
void LotteryDrawCardV2_award::CloseUI()
{
    if (const auto bar = MainTopBtn::instance())
        bar->onClickCity();
}
