#pragma once

#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"

#include <map>

class SliderBoxsController;

/// The player's activity points of the day, and the boxes that they open.
class DayMissionCell : public Row {
private:
    void OnCreate() override;
    void OnStart() override { updataUI(); }
    void OnEnable() override { updataUI(); }
    void updataUI();
    void onClickBox(int32_t index);

    Ref<Label> txt_lively;
    Ref<SliderBoxsController> boxs;
    std::map<int32_t, ClickGuard> guards_; // prevents double taps, for each box
};
