#pragma once

#include "platform/any.h"
#include "platform/ui/widgets.h"

class CommonCell;

/// The details of the selected entry of the bag, with buttons to use it, to find more of it, and to sell it.
class BagItemInfoCell : public Column {
public:
    /// Shows a record, or nothing if the value is empty.
    void setData(Any record);

    Signal<Any> OnClickSell;

private:
    void OnCreate() override { init(); }
    void init();
    void updataUI();
    void ShowUse();
    void ShowGet();
    void ClickOneKeyUse() { Use(/*isAll=*/true); }
    void ClickUse() { Use(/*isAll=*/false); }
    void Use(bool isAll);
    void ClickGet();
    void onClickSell() { OnClickSell(objData); }
    static void setInteractable(const Ref<Button>& button, bool isOn);

    Ref<CommonCell> cell;
    Ref<Widget> iconBG;
    Ref<Label> txt_name, txt_num, txt_info;
    Ref<Button> btn_OneKeyUse, btn_Use, btn_Get, btn_Sell;
    Any objData;
};
