#include "ui/common/widgets/btnlongpress.h"

#include "platform/world.h"

DESCRIBE(BtnLongPress, delay, speed, interactable, callBack)

void BtnLongPress::OnFrame()
{
    const auto button = object->Find<Widget>();
    const double now = world.clock.Now();
    if (!button || !button->IsPressed() || !interactable || button->touch != Touchable::On) {
        pressedAt_ = -1;
        return;
    }
    if (pressedAt_ < 0)
        pressedAt_ = lastAt_ = now;
    if (now - pressedAt_ <= delay || now - lastAt_ <= speed)
        return;
    lastAt_ = now;
    callBack();
}
