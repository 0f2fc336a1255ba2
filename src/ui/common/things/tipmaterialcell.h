#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class CommonCellData;

/// For choosing materials by count: a tap takes one more, the small cross gives all back. The list around it counts.
class TipMaterialCell : public UIDataController<CommonCellData> {
public:
    void SetSelectNumber(int32_t num);
    void OnClearNumButtonClick();

    std::function<void(Ref<TipMaterialCell>)> onAddNum, onClearNum;

private:
    void UpdateUI() override;

    Ref<CommonCell> cCell;
    Ref<Label> txtNum;
    Ref<Button> btnClear;
};
