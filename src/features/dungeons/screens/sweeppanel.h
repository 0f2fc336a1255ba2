#pragma once

#include "features/dungeons/model/sweepstatus.h"
#include "platform/ui/widgets.h"

#include <optional>

/// Sweeps a stage right from its preparation: once, or as often as tickets, stamina and attempts allow. When no attempts are left, it
/// offers new ones in place of that.
class CopySweepBtnStatus : public Row {
public:
    /// `name` is that of the stage, for the list of what the sweeps have brought.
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
