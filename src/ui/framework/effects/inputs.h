#pragma once

#include "platform/ui/widgets.h"

// Components that add gestures to a widget. Pressing, releasing, clicking and holding are signals of every widget: `down`, `up`,
// `click`, `hold`.

/// Distinguishes a short press, a long one, and one that slid off the widget: `<Button ...><PointerAction inside="OnTap"
/// held="OnHold"/>`.
class PointerAction : public Component {
public:
    Signal<> pressed;
    Signal<> held; // still pressed after `time` seconds
    Signal<> left; // the finger slid off the widget; it then counts as outside, even if it returns
    Signal<> inside; // released after a short press
    Signal<> heldInside; // released after a long press
    Signal<> outside; // released after it slid off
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

/// Rotates a figure in the 3D world while a finger is dragged over the widget, and reports a double tap.
class TouchModule : public Component {
public:
    void setTarget(Ref<GameObject> target) { target_ = target; }

    Signal<> doubleClickEvt;
    int32_t valueMove = 3; // rotation in degrees for each frame in which the finger moves sideways
    float doubleClickTime = 0.5f;

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnPress();
    void OnDrag(const Touch& touch) { way_ += touch.moved.x; }

    Ref<GameObject> target_;
    float way_ = 0; // movement since the last frame
    double lastPress_ = -10;
};

/// Detects horizontal swipes from the movement of the finger when it is released. A swipe to the right shows what lies to the
/// left.
class TouchMove : public Component {
public:
    /// Windows set it to false to disable swipes while they are open.
    static inline bool isCanTouch = true;

    Signal<> toLeft, toRight;

private:
    void OnCreate() override;
    void OnDrag(const Touch& touch) { last_ = touch.moved.x; }
    void OnDragEnd();

    float last_ = 0;
};

/// Prevents drags that begin on it from scrolling the list behind.
class DragNone : public Box {
protected:
    bool TakesDrag(glm::vec2) const override { return true; }
};

/// One of several options, identified by a name, on its check box: `<Toggle><Toggle_ex sign="ride" onSwitch="OnChoose"/>`. The
/// signal is sent when it is selected.
class Toggle_ex : public Component {
public:
    /// Selects it if `btn` is its name, otherwise deselects it.
    void setIsOn(const std::string& btn);
    /// Shows the element for a selected or for an unselected option.
    void view();

    std::string sign;
    Signal<std::string> onSwitch;

private:
    void OnCreate() override;
    void handler(bool isOn);

    Ref<Widget> choose, unChoose; // visible when it is selected, and when it isn't
};

/// A button with a price: the amount, its label, and the picture of the currency.
class RichButton : public Button {
public:
    void initData(const std::string& label, const std::string& money, const std::string& num);
};
