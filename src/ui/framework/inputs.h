#pragma once

#include "platform/ui/widgets.h"

// Components that give a widget more to do with fingers. Pressing, letting go and clicking are signals that every widget
// has: `down`, `up`, `click`, `hold`.

/// Tells a short press, a long one, and one that slid off apart: `<Button ...><PointerAction inside="OnTap" held="OnHold"/>`.
class PointerAction : public Component {
public:
    Signal<> pressed;
    Signal<> held;       // after `time` seconds
    Signal<> inside;     // let go after a short press
    Signal<> heldInside; // after a long one
    Signal<> outside;    // let go beside it
    float time = 1;

private:
    void OnCreate() override;
    void OnPress();
    void OnRelease(const Touch& touch);
    void OnLeave();
    void OnHeld();

    bool isLong_ = false;
};

/// Turns a figure in the world while a finger is dragged over the widget, and tells a double tap.
class TouchModule : public Component {
public:
    void setTarget(Ref<GameObject> target) { target_ = target; }

    Signal<> doubleClickEvt;
    float valueMove = 0.6f; // degrees for each point on the sheet
    float doubleClickTime = 0.5f;

private:
    void OnCreate() override;
    void OnPress();
    void OnDrag(const Touch& touch);

    Ref<GameObject> target_;
    double lastPress_ = -10;
};

/// Tells a swipe to either side.
class TouchMove : public Component {
public:
    Signal<> toLeft, toRight;
    float least = 60; // points on the sheet

private:
    void OnCreate() override;
    void OnDragEnd(const Touch& touch);
};

/// A button that names a price: the amount, its label, and the picture of the currency.
class RichButton : public Button {
public:
    void initData(const std::string& label, const std::string& money, const std::string& num);
};
