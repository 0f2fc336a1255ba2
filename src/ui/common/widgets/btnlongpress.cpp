#include "ui/common/widgets/btnlongpress.h"

#include "platform/world.h"

DESCRIBE(BtnLongPress, delay, speed, interactable, callBack)

/// Adds the handlers for holding and releasing the button. Because `hold` has a handler, the release of a long press doesn't count as a
/// click.
void BtnLongPress::OnStart()
{
    const auto button = object->Find<Widget>();
    button->hold.Add(*this, &BtnLongPress::OnHold);
    button->up.Add(*this, &BtnLongPress::OnUp);
    button->out.Add(*this, &BtnLongPress::OnOut);
}

/// Stops the repeats when the finger slides off the button. The player must press it again.
void BtnLongPress::OnOut()
{
    if (object->Find<Widget>()->IsPressed())
        Stop();
}

/// If the finger is released before the first repeat, the press counts once.
void BtnLongPress::OnUp(const Touch& touch)
{
    const bool isLate = std::exchange(isHeld_, false) && !hasRepeated_ && !isStopped_;
    hasRepeated_ = isStopped_ = false;
    if (isLate && !touch.isTaken && object->Find<Widget>()->OnScreen().Has(touch.at))
        callBack();
}

/// Repeats the press in regular intervals while the button is held.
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
    if (isStopped_ || now - pressedAt_ <= delay || now - lastAt_ <= speed)
        return;
    lastAt_ = now;
    hasRepeated_ = true;
    callBack();
}
