#pragma once

#include "platform/ui/widgets.h"

/// How far a stick is pushed along one of its two directions.
struct StickAxis {
    /// Takes the push in radii of the stick.
    void Update(float push, float seconds);
    void Reset();

    std::string name; // of the keyboard's axis that pushes the stick, too
    bool enable = true, invertedAxis = false;
    float deadValue = 0.1f; // a shorter push counts as none
    float speed = 1; // of `axisSpeedValue`, for a full push
    float inertia = 0; // how fast the value follows, in parts a second; 0 is at once
    float axisThreshold = 0.2f; // from here on the stick points that way
    float axisValue = 0; // from -1 to 1
    float axisSpeedValue = 0;
    bool isPointing = false; // since it passed the threshold
};

/// The stick of a screen, for one finger. Its children are the `base`, the `thumb` on that, and perhaps a pointer (`rotateRectTransform`).
///
/// A dynamic stick comes to the finger wherever that touches the widget's area, and goes home afterwards. A static one stays in its place.
/// The arrow keys and their like push it as well. Directions have y up.
class M_QtcJoystick : public Box {
public:
    enum class JoystickType : int32_t { Dynamic, Static };
    enum class RadiusBase : int32_t { Width, Height, UserDefined }; // of `base`, or `radiusBaseValue`

    Signal<> onMoveStart, onMoveEnd; // it leaves its middle, and is back there
    Signal<glm::vec2> onMove, onMoveSpeed; // in each frame in between: the values, or the speed values, of both axes
    Signal<> onTouchStart, onTouchUp;
    Signal<> OnDownUp, OnDownDown, OnDownLeft, OnDownRight; // it begins to point that way
    Signal<> OnPressUp, OnPressDown, OnPressLeft, OnPressRight; // in each later frame in which it does

    /// One that isn't activated ignores touches and keys.
    void SetActivated(bool isActivated);
    /// A finger holds it.
    bool IsTouched() const { return finger_ != noFinger; }
    float GetRadius() const;

    JoystickType joystickType = JoystickType::Dynamic;
    bool visibleInDynamic = true; // a dynamic stick is seen at its home, too
    float visibleAlpha = 1, visibleInDynamicAlpha = 0.55f; // while a finger holds it, and at its home
    bool followMove = false; // a dynamic stick is drawn along by a finger that goes too far
    RadiusBase radiusBase = RadiusBase::Width;
    float radiusBaseValue = 0;
    bool isRotateUI = true, visibleRotateUIOnMove = true; // the pointer turns, and is seen only while the stick is pushed
    bool isNoReturnThumb = false; // the thumb stays where it was let go
    bool isNoOffsetThumb = false; // the thumb jumps to the finger
    StickAxis axisX { .name = "Horizontal" }, axisY { .name = "Vertical" };

    // It can also walk something by itself, which then turns to where it goes.
    Ref<Transform> directTransform;
    float tmSpeed = 10, tmAdditionnalRotation = 0; // metres a second; degrees

protected:
    bool TakesPress() const override { return activated_; }
    bool TakesDrag(glm::vec2) const override { return activated_; }
    bool Covers(glm::vec2 point) const override;
    void OnStart() override { Rest(); }
    void OnFrame() override;
    void OnDisable() override;
    void OnDown(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override { Release(touch); }
    void OnUp(const Touch& touch) override;

private:
    static constexpr int noFinger = -1;

    void ComeTo(glm::vec2 point);
    void PlaceThumb(glm::vec2 offset);
    void Rest();
    void Release(const Touch& touch);
    void TakeKeys();
    void Point(glm::vec2 way);
    static void TellDirection(StickAxis& axis, float before, const std::array<Signal<>*, 4>& signals);
    void DoTurnAndMove(glm::vec2 way);

    Ref<Widget> base, thumb, rotateRectTransform;
    int finger_ = noFinger;
    glm::vec2 start_ { 0 }; // where the finger's way is counted from
    glm::vec2 thumbPosition_ { 0 }; // from the middle of the base
    bool activated_ = true;
};
