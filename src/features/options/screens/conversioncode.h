#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uicontroller.h"

/// A panel in which the player redeems a gift code. It can be opened over other screens: `SystemOpen::SelectType("ConversionCode",
/// parent)`.
class ConversionCode : public ClosesOnBack {
public:
    void OnBackKey() override { Close(); }

private:
    void MakeSure();
    void Close() { object->Destroy(); }

    Ref<Input> txt_code;
    Ref<Button> btn_close;
};
