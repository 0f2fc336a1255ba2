#pragma once

#include "ui/framework/cells/dropdown.h"

/// A drop-down list that filters heroes by quality, counted from 0 for the lowest, or -1 for all: `<QualityDropDown id="quality"
/// ClickSelect="ClickSortQuality"/>`.
class QualityDropDown : public Box {
public:
    int32_t Quality() const { return quality_; }
    /// Chooses all qualities, without a signal.
    void ShowAll();

    Signal<int32_t> ClickSelect;

private:
    void OnEnable() override;
    void OnChoice(int32_t option);
    void ShowChoice();

    Ref<DropDown> choice;
    int32_t quality_ = -1;
};
