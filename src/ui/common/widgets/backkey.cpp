#include "platform/ui/widget.h"
#include "ui/framework/views/uicontroller.h"

/// Lets the back key close a window that isn't a view, before the screen below it: `<Box class="TipAwardBox"><BackKey call="OnClose"/>`.
class BackKey : public ClosesOnBack {
public:
    std::string call = "OnClose"; // an operation of the window

private:
    void OnBackKey() override { Call(*object->Find<Widget>(), call); }
};

DESCRIBE(BackKey, call)
