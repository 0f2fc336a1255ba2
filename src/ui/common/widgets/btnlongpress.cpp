#include "ui/common/widgets/btnlongpress.h"

#include "platform/world.h"

DESCRIBE(BtnLongPress, delay, speed, interactable, callBack)

void BtnLongPress::OnStart()
{
    if (const auto button = object->Find<Widget>())
        button->out.Add(*this, &BtnLongPress::OnOut);
}

void BtnLongPress::OnFrame()
{
    const auto button = object->Find<Widget>();
    const double now = world.clock.Now();
    const bool isPressed = button && button->IsPressed();
    hasLeft_ &= isPressed;
    if (!isPressed || hasLeft_ || !interactable || button->touch != Touchable::On) {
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
