#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// One material of a cost, with "owned/needed" below it, in red if there is too little: `<MaterialExpend id="cost"/>`, then
/// `cost->Data("i_1001:5")`.
class MaterialExpend : public UIDataController<std::string> {
public:
    /// Updates the numbers after the player's possessions have changed.
    void UpdateUITextNum();

    bool isNumEnough = false;
    int64_t needNum = 0;

private:
    void UpdateUI() override;

    Ref<CommonCell> cCell;
    Ref<Label> txtNum;
};
