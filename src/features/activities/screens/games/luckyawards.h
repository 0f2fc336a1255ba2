#pragma once

#include "data/activities/luckygame.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <functional>

class CommonCell;
class Sparks;

/// A slot of the lucky wheel.
class LuckyGameAward : public UIDataController<LuckyGameAwardVo> {
public:
    void Clear() { trans_cell->Shown(false); }
    /// Lights up the slot for a moment, when the highlight passes it.
    void Flash();

private:
    void UpdateUI() override;

    Ref<Widget> trans_cell, fx_eff;
    Ref<CommonCell> cell;
    Ref<Label> txt_info;
};

/// The slots of the lucky wheel, with a highlight that moves along them and stops at the prize.
class LuckyGameAwardsController : public Box {
public:
    using Action = std::function<void()>;

    /// Fills the slots with the entries of an award text, and moves the highlight to the slot `index`; -1 means the first.
    void SetAwardsData(const std::string& awards, int32_t index);
    void SetCurPosition(int32_t index);
    /// Moves the highlight round by round to a slot, then calls `OnComplete`. If the player has chosen to skip this animation, both happen
    /// at once.
    void Run(int32_t endIndex, Action OnComplete);
    /// Stops the highlight where it is, without calling `OnComplete`.
    void StopRunning();
    void flagSkip(bool skip) { isSkip = skip; }
    bool IsSkip() const { return isSkip; }
    bool IsRunning() const { return isRunning; }

private:
    void Running();
    void Arrive();

    std::vector<Ref<LuckyGameAward>> listAwards;
    Ref<Widget> selectObj;
    Ref<Sparks> burst;
    std::string audios; // the sound that is played while the highlight moves
    int32_t curIndex = -1, awardsLength = -1, step = -1;
    bool isSkip = false, isRunning = false;
    Action OnAnimationComplete;
};

/// A prize in the window "TipLuckyGameAwards". Valuable prizes have a light around them.
class LuckyGameTipCell : public UIDataController<LuckyGameTipCellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> trans_cell;
    std::vector<Ref<Widget>> pref_fx; // the light for each LuckyGameTipCellVo::type
};
