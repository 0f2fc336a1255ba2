#include "platform/ui/widget.h"
#include "ui/framework/views/uicontroller.h"

/// Makes the back key close a window that isn't a view, before it closes the screen below: `<Box class="TipAwardBox"><BackKey
/// call="OnClose"/>`. If the window has no class of its own, `press` names an operation of the screen instead: `<BackKey
/// press="OnClickCloseShop"/>`.
class BackKey : public ClosesOnBack {
public:
    std::string call = "OnClose"; // an operation of the window
    Signal<> press;

private:
    void OnBackKey() override { press ? press() : Call(*object->Find<Widget>(), call); }
};

DESCRIBE(BackKey, call, press)
