#pragma once

#include "features/gems-items/screens/gemcomposing.h"

class MaterialExpend;

/// The page for fusing: two different gems of the same level become one of the next level.
class EquipStoneFushionSelectController : public GemPage {
private:
    void UpdateUI() override;
    void ListGems(const std::vector<Ptr<Base_gem>>& chosen);
    void SetCostUI(int32_t lv);
    void OnClickBtnFushion();
    void OnFused(const Ptr<Base_gem>& made);

    Ref<Button> btn_comp;
    Ref<Image> img_Get;
    Ref<Label> txtGet;
    Ref<MaterialExpend> cost;
    Ptr<Base_gem> getBaseGem; // the result of fusing the two gems in the slots
};
