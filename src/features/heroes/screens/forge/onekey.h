#pragma once

#include "features/heroes/screens/forge/forge.h"
#include "ui/common/widgets/clickguard.h"

/// The argument of the window: the quality of the cards that are used, and the hero that should result.
struct ForgeOneKeyVo {
    int32_t quality = 1, target = 0; // target: the hero's id, or ForgeSlideList::Anybody
};

/// The window that opens before all cards of a quality are fused. The player can exclude the cards of some heroes.
class ForgeOneKey : public UIViewController<ForgeOneKeyVo> {
private:
    void OnCreate() override;
    void UpdateUI() override;
    void OnRecordsChanged() override;
    void OnPick(int32_t row);
    void ShowPrice(); // updates the price and the number of fusions
    void OnClick();

    Ref<List> cards;
    Ref<ForgeSlideListCell> dataCell;
    Ref<Label> txt_cost, txt_forgemax_numberOneKey;
    Ref<Button> btnFuse;
    std::vector<Ptr<ForgeCellVo>> dataList;
    ClickGuard guard_;
};
