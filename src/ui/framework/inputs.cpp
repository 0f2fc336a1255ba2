/*
 * Turns the signals of a widget into gestures: presses by length and place, double taps, rotation
 * that follows the finger, and swipes of a minimum length. The components subscribe to the widget
 * on their own object in OnCreate.
 */
#include "inputs.h"

#include "core/funcport.h"
#include "data/ports/dataport.h"
#include "platform/world.h"

DESCRIBE(PointerAction, pressed, held, inside, heldInside, outside, time, OnHeld)
DESCRIBE(TouchModule, doubleClickEvt, valueMove, doubleClickTime)
DESCRIBE(TouchMove, toLeft, toRight, least)
DESCRIBE(RichButton)

void PointerAction::OnCreate()
{
    const auto widget = object->Find<Widget>();
    widget->down.Add(*this, &PointerAction::OnPress);
    widget->up.Add(*this, &PointerAction::OnRelease);
    widget->out.Add(*this, &PointerAction::OnLeave);
}

void PointerAction::OnPress()
{
    // Still true after a long press. Without the reset, the next short one would be reported as
    // heldInside.
    isLong_ = false;
    Later(time, "OnHeld");
    pressed();
}

/// A finger that slid off holds nothing any more.
void PointerAction::OnLeave() { CancelLater("OnHeld"); }

void PointerAction::OnHeld()
{
    isLong_ = true;
    held();
}

// Only the place of the release decides between inside and outside, so a finger that slid off and
// returned counts as inside.
void PointerAction::OnRelease(const Touch& touch)
{
    CancelLater("OnHeld");
    const bool isInside = object->Find<Widget>()->OnScreen().Has(touch.at);
    (!isInside ? outside : isLong_ ? heldInside : inside)();
}

void TouchModule::OnCreate()
{
    const auto widget = object->Find<Widget>();
    widget->down.Add(*this, &TouchModule::OnPress);
    widget->drag.Add(*this, &TouchModule::OnDrag);
}

void TouchModule::OnPress()
{
    const double now = world.clock.RealNow();
    if (now - std::exchange(lastPress_, now) < doubleClickTime)
        doubleClickEvt();
}

void TouchModule::OnDrag(const Touch& touch)
{
    // A movement of 10 points rotates by 6 degrees at 0.6 per point. The new rotation is
    // multiplied from the left, so the figure turns about its parent's vertical axis even if it is
    // tilted.
    if (target_)
        target_->transform->rotation
            = glm::angleAxis(glm::radians(touch.moved.x * valueMove), glm::vec3(0, 1, 0)) * target_->transform->rotation;
}

void TouchMove::OnCreate() { object->Find<Widget>()->dragEnd.Add(*this, &TouchMove::OnDragEnd); }

void TouchMove::OnDragEnd(const Touch& touch)
{
    // Measured from the start of the touch: from 300 to 230 is -70 and sends toRight, while 40
    // points are below the default of 60.
    const float way = touch.at.x - touch.start.x;
    if (std::abs(way) >= least)
        (way > 0 ? toLeft : toRight)();
}

void RichButton::initData(const std::string& label, const std::string& money, const std::string& num)
{
    text = num + label;
    icon = money.empty() ? "" : DataPort::func->MoneyIcon(money);
}
