#pragma once

#include "data/dungeons/sweepstatus.h"
#include "platform/ui/widgets.h"

#include <optional>

/// Buttons in the preparation of a stage that sweep it (repeat it without a fight): once, or as often as feathers, stamina and attempts
/// allow. If no attempts are left, there is a button to buy new ones instead.
class CopySweepBtnStatus : public Row {
public:
    /// `name` is the name of the stage, which is shown with the awards.
    void SetData(const CopySweepBtnStatusVO& status, std::string name);
    void OnClickSweepOne() { Sweep(1); }
    void OnClickSweepMax() { Sweep(data_ ? data_->sweepMax : 0); }
    void OnClickReset();

private:
    void Sweep(int32_t times);

    Ref<Widget> objSweep, objReset;
    Ref<Label> txtTickNum, txtCost, txtResetNum;
    Ref<Button> btnSweepOne, btnSweepMax;
    std::optional<CopySweepBtnStatusVO> data_;
    std::string name_;
};
