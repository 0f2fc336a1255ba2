#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// A thing and what can be done with it at once: use one or all, or go where there are more.
class TipUseGet : public UIViewController<> {
public:
    void ClickOneKeyUse() { Use(true); }
    void ClickUse() { Use(false); }
    void ClickGet();
    void ClickClose();

private:
    void OnBeforeShow() override;
    void OnRecordsChanged() override;
    void Use(bool all);
    void Jump(const std::string& place);

    Any objData;
    Ref<CommonCell> cell;
    Ref<Label> txt_name, txt_num, txt_info;
    Ref<Button> btn_OneKeyUse, btn_Use, btn_Get;
};
