#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class CommonCellData;

/// A cell for choosing how many of a material to use. A tap adds one, and the small cross removes all. The list around the cell keeps the
/// count.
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
