#include "platform/ui/widget.h"
#include "ui/framework/views/uicontroller.h"

/// Lets the back key close a window that isn't a view, before the screen below it: `<Box class="TipAwardBox"><BackKey call="OnClose"/>`.
/// A part of a screen has no operations of its own, and names one of the screen's instead: `<BackKey press="OnClickCloseShop"/>`.
class BackKey : public ClosesOnBack {
public:
    std::string call = "OnClose"; // an operation of the window
    Signal<> press;

private:
    void OnBackKey() override { press ? press() : Call(*object->Find<Widget>(), call); }
};

DESCRIBE(BackKey, call, press)
