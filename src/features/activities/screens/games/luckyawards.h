#pragma once

#include "features/activities/model/luckygame.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <functional>

class CommonCell;
class Sparks;

/// A slot of the lucky wheel.
class LuckyGameAward : public UIDataController<LuckyGameAwardVo> {
public:
    void Clear() { trans_cell->Shown(false); }
    /// Lights up for a moment, as the highlight passes.
    void Flash();

private:
    void UpdateUI() override;

    Ref<Widget> trans_cell, fx_eff;
    Ref<CommonCell> cell;
    Ref<Label> txt_info;
};

/// The slots of the lucky wheel, and the highlight that runs along them to what was won.
class LuckyGameAwardsController : public Box {
public:
    using Action = std::function<void()>;

    /// Fills the slots with an award text and puts the highlight on one of them; -1 is the first.
    void SetAwardsData(const std::string& awards, int32_t index);
    void SetCurPosition(int32_t index);
    /// Runs to a slot and calls back. When runs are skipped, it jumps there and calls back at once.
    void Run(int32_t endIndex, Action OnComplete);
    /// Ends a run without its callback.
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
    std::string audios; // the sound of a run
    int32_t curIndex = -1, awardsLength = -1, step = -1;
    bool isSkip = false, isRunning = false;
    Action OnAnimationComplete;
};

/// A prize of the window "TipLuckyGameAwards". What is notable has light around it.
class LuckyGameTipCell : public UIDataController<LuckyGameTipCellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> trans_cell;
    std::vector<Ref<Widget>> pref_fx; // by type
};
