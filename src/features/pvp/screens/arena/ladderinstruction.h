#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
struct Base_ladder_awards;

struct LadderInstructionVo {
    int32_t rank = 0, oldMaxRank = 0;
};

/// A row with the daily prize for a range of places in the arena.
class LadderInstructionTodayAwardInfo : public UIDataController<Base_ladder_awards> {
private:
    void UpdateUI() override;

    Ref<Label> rank;
    Ref<CellItemList> keepBounds;
};

/// The arena's rules, the prizes for all places, and the prize for the player's own place.
class LadderInstructionController : public UIViewController<LadderInstructionVo> {
private:
    void UpdateUI() override;
    void ShowCurrent();

    Ref<Label> textKeepRank, textHistroyRank, txt_info;
    Ref<CellItemList> keepBounds;
    Ref<List> bounsList;
};
