/*
 * Turns the plain signals of a widget into gestures: short, long and abandoned presses, double
 * taps, stepwise rotation and swipes. The gesture components look up the widget on their own
 * object in OnCreate and subscribe there, so it must exist by then. What they need between two
 * signals is a small state, which is read and replaced in one step.
 */
#include "ui/framework/effects/inputs.h"

#include "data/base/dataport.h"
#include "data/things/funcport.h"
#include "platform/world.h"

DESCRIBE(PointerAction, pressed, held, left, inside, heldInside, outside, time, OnHeld)
DESCRIBE(TouchModule, doubleClickEvt, valueMove, doubleClickTime)
DESCRIBE(TouchMove, toLeft, toRight)
DESCRIBE(DragNone)
DESCRIBE(Toggle_ex, sign, onSwitch, choose, unChoose)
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
    state_ = State::Pressed;
    Later(time, "OnHeld");
    pressed();
}

/// Called when the finger has left the widget. The press then counts as one outside.
void PointerAction::OnLeave(const Touch& touch)
{
    const bool isLifted = object->Find<Widget>()->OnScreen().Has(touch.at); // the finger was lifted here, and OnRelease follows
    if (isLifted || state_ == State::Free || state_ == State::Outside)
        return;
    state_ = State::Outside;
    // Without this, OnHeld would replace Outside by Held, and the release would be reported as
    // heldInside.
    CancelLater("OnHeld");
    left();
}

void PointerAction::OnHeld()
{
    state_ = State::Held;
    held();
}

void PointerAction::OnRelease()
{
    CancelLater("OnHeld");
    // The state is Free again before the signal is sent. With a time of 1, a release after 0.4
    // seconds sends `inside`, and one after 1.5 seconds sends `heldInside`.
    const State ended = std::exchange(state_, State::Free);
    (ended == State::Outside ? outside : ended == State::Held ? heldInside : inside)();
}

void TouchModule::OnCreate()
{
    const auto widget = object->Find<Widget>();
    widget->down.Add(*this, &TouchModule::OnPress);
    widget->drag.Add(*this, &TouchModule::OnDrag);
}

/// Reports a double tap for each press that quickly follows another, so three quick presses are two.
void TouchModule::OnPress()
{
    // lastPress_ starts at -10, so even a first press at time 0 is 10 seconds from it and no
    // double tap.
    const double now = world.clock.RealNow();
    if (now - std::exchange(lastPress_, now) < doubleClickTime)
        doubleClickEvt();
}

/// Rotates the figure by a fixed angle if the finger has moved sideways since the last frame.
void TouchModule::OnFrame()
{
    // Smaller movements stay in way_ and add up: 0.4 in each of three frames gives 1.2, which
    // rotates once.
    if (std::abs(way_) < 1)
        return;
    // Only the sign counts, so 2 and 40 both give 3 degrees. The movement is used up even without
    // a target and can't rotate a later one.
    const float step = std::exchange(way_, 0.f) > 0 ? float(valueMove) : -float(valueMove);
    if (target_)
        target_->transform->rotation = glm::angleAxis(glm::radians(step), glm::vec3(0, 1, 0)) * target_->transform->rotation;
}

void TouchMove::OnCreate()
{
    isCanTouch = true;
    const auto widget = object->Find<Widget>();
    widget->drag.Add(*this, &TouchMove::OnDrag);
    widget->dragEnd.Add(*this, &TouchMove::OnDragEnd);
}

void TouchMove::OnDragEnd()
{
    // This is the last movement before the release, not the whole way, so a finger that has slowed
    // down to 1 or less doesn't swipe.
    const float way = std::exchange(last_, 0.f);
    if (isCanTouch && std::abs(way) > 1)
        (way > 0 ? toLeft : toRight)();
}

void Toggle_ex::OnCreate()
{
    object->Find<Toggle>()->changed.Add(*this, &Toggle_ex::handler);
    // Shows the right element from the start, without sending onSwitch.
    view();
}

void Toggle_ex::view()
{
    const bool isOn = object->Find<Toggle>()->On();
    choose->Shown(isOn);
    unChoose->Shown(!isOn);
}

void Toggle_ex::setIsOn(const std::string& btn) { object->Find<Toggle>()->On(btn == sign); }

void Toggle_ex::handler(bool isOn)
{
    view();
    if (isOn)
        onSwitch(sign);
}

void RichButton::initData(const std::string& label, const std::string& money, const std::string& num)
{
    text = num + label;
    icon = money.empty() ? "" : DataPort::func->MoneyIcon(money);
}
