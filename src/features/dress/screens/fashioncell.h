#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
struct Base_dress;

/// A costume that can be had for chips.
class FashionCell : public UIDataController<Base_dress> {
private:
    void UpdateUI() override;
    void OnClickexchangeButton();

    Ref<Label> txt_name, txt_price;
    Ref<CommonCell> cell;
    Ref<Button> btn;
};
