#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// A tip for a thing, with buttons to use one or all of them at once, or to go where more can be got.
class TipUseGet : public UIViewController<> {
public:
    void ClickOneKeyUse() { Use(true); }
    void ClickUse() { Use(false); }
    /// Opens the list of places where the thing can be got. Closes this tip and the hero screens for that.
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
