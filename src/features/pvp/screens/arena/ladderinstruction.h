#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
struct Base_ladder_awards;

struct LadderInstructionVo {
    int32_t rank = 0, oldMaxRank = 0;
};

/// What some places of the arena earn each day.
class LadderInstructionTodayAwardInfo : public UIDataController<Base_ladder_awards> {
private:
    void UpdateUI() override;

    Ref<Label> rank;
    Ref<CellItemList> keepBounds;
};

/// The arena's rules, the prizes of all places, and that of the player's own.
class LadderInstructionController : public UIViewController<LadderInstructionVo> {
private:
    void UpdateUI() override;
    void ShowCurrent();

    Ref<Label> textKeepRank, textHistroyRank, txt_info;
    Ref<CellItemList> keepBounds;
    Ref<List> bounsList;
};
