#pragma once

#include "platform/signal.h"
#include "platform/ui/widgets.h"

/// A panel with a cell for each career. The screen that contains it fills the cells.
class AoyiSelectPanel : public Row {
public:
    std::vector<Ref<Widget>> cells;
};

/// Buttons to filter by career: `<CareerBtnManage picked="OnCareer"/>`. A table contains the careers, their names and their order. A second
/// press on a button removes the filter.
class CareerBtnManage : public Row {
public:
    Signal<int32_t> picked; // called with the chosen career, or with 0 for all

private:
    void OnStart() override;
    void Pick(int32_t career);

    std::vector<Ref<Button>> btns; // the index is the career - 1
    int32_t career_ = 0;
};
