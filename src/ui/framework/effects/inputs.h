#pragma once

#include "platform/ui/widgets.h"

// Components that give a widget more to do with fingers. Pressing, letting go and clicking are signals that every widget
// has: `down`, `up`, `click`, `hold`.

/// Tells a short press, a long one, and one that slid off apart: `<Button ...><PointerAction inside="OnTap" held="OnHold"/>`.
class PointerAction : public Component {
public:
    Signal<> pressed;
    Signal<> held; // after `time` seconds
    Signal<> left; // slid off; the press then counts as one beside it, whatever follows
    Signal<> inside; // let go after a short press
    Signal<> heldInside; // after a long one
    Signal<> outside; // after it slid off
    float time = 1;

private:
    enum class State : uint8_t { Free, Pressed, Held, Outside };
    void OnCreate() override;
    void OnPress();
    void OnLeave(const Touch& touch);
    void OnHeld();
    void OnRelease();

    State state_ = State::Free;
};

/// Turns a figure in the world while a finger is dragged over the widget, step by step, and tells a double tap.
class TouchModule : public Component {
public:
    void setTarget(Ref<GameObject> target) { target_ = target; }

    Signal<> doubleClickEvt;
    int32_t valueMove = 3; // degrees for each frame in which the finger moves sideways
    float doubleClickTime = 0.5f;

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnPress();
    void OnDrag(const Touch& touch) { way_ += touch.moved.x; }

    Ref<GameObject> target_;
    float way_ = 0; // since the last frame
    double lastPress_ = -10;
};

/// Tells a swipe by the way that the finger still has as it leaves: to the right leads to what lies left.
class TouchMove : public Component {
public:
    /// For windows that want no swipes while they are open.
    static inline bool isCanTouch = true;

    Signal<> toLeft, toRight;

private:
    void OnCreate() override;
    void OnDrag(const Touch& touch) { last_ = touch.moved.x; }
    void OnDragEnd();

    float last_ = 0;
};

/// Keeps drags that begin on it from the list behind.
class DragNone : public Box {
protected:
    bool TakesDrag(glm::vec2) const override { return true; }
};

/// One of several choices, known by a name, on its check box: `<Toggle><Toggle_ex sign="ride" onSwitch="OnChoose"/>`. It
/// tells when it has come on.
class Toggle_ex : public Component {
public:
    /// On if that is its name, else off.
    void setIsOn(const std::string& btn);
    void view();

    std::string sign;
    Signal<std::string> onSwitch;

private:
    void OnCreate() override;
    void handler(bool isOn);

    Ref<Widget> choose, unChoose; // what shows when it is on, and when it isn't
};

/// A button that names a price: the amount, its label, and the picture of the currency.
class RichButton : public Button {
public:
    void initData(const std::string& label, const std::string& money, const std::string& num);
};
