#pragma once

#include "data/dress/rows.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A costume that the player can buy with chips.
class FashionCell : public UIDataController<Base_dress> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnClickexchangeButton();

    Ref<CommonCell> cell;
    Ref<Label> txt_name, txt_price;
    Ref<Button> _btn;
};
