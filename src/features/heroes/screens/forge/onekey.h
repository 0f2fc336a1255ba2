#pragma once

#include "features/heroes/screens/forge/forge.h"
#include "ui/common/widgets/clickguard.h"

/// What all cards of a quality are to become.
struct ForgeOneKeyVo {
    int32_t quality = 1, target = 0; // the hero's id, or ForgeSlideList::Anybody
};

/// Asks before all cards of a quality go into the furnace. The player may keep those of some heroes.
class ForgeOneKey : public UIViewController<ForgeOneKeyVo> {
private:
    void OnCreate() override;
    void UpdateUI() override;
    void OnRecordsChanged() override;
    void OnPick(int32_t row);
    void EWf();
    void OnClick();

    Ref<List> cards;
    Ref<ForgeSlideListCell> dataCell;
    Ref<Label> txt_cost, txt_forgemax_numberOneKey;
    Ref<Button> btnFuse;
    std::vector<Ptr<ForgeCellVo>> dataList;
    ClickGuard guard_;
};
