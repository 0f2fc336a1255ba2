#pragma once

#include "platform/ui/widgets.h"

/// How far a stick is pushed along one of its two axes.
struct StickAxis {
    /// Updates the values. `push` is measured in radii of the stick.
    void Update(float push, float seconds);
    void Reset();

    std::string name; // also the name of the keyboard's axis that moves the stick
    bool enable = true, invertedAxis = false;
    float deadValue = 0.1f; // a push below this value has no effect
    float speed = 1; // `axisSpeedValue` for a full push
    float inertia = 0; // how fast `axisValue` follows the push, as a fraction per second; 0 means at once
    float axisThreshold = 0.2f; // from this value on, the stick points in that direction
    float axisValue = 0; // from -1 to 1
    float axisSpeedValue = 0;
    bool isPointing = false; // whether the threshold was passed since the stick left its middle
};

/// A control stick for one finger. Its children are the `base`, the `thumb` on it, and optionally a pointer (`rotateRectTransform`).
///
/// A dynamic stick moves to where a finger touches the widget's area, and returns to its place afterwards. A static one always stays there.
/// The arrow keys move it as well. Directions have y up.
class M_QtcJoystick : public Box {
public:
    enum class JoystickType : int32_t { Dynamic, Static };
    // the radius comes from the width or height of `base`, or from `radiusBaseValue`
    enum class RadiusBase : int32_t { Width, Height, UserDefined };

    Signal<> onMoveStart, onMoveEnd; // the stick leaves its middle, and returns there
    Signal<glm::vec2> onMove, onMoveSpeed; // sent in each frame between these two, with `axisValue` and `axisSpeedValue` of both axes
    Signal<> onTouchStart, onTouchUp;
    Signal<> OnDownUp, OnDownDown, OnDownLeft, OnDownRight; // sent when the stick begins to point in that direction
    Signal<> OnPressUp, OnPressDown, OnPressLeft, OnPressRight; // sent in each later frame in which it still does

    /// If false, the stick ignores touches and keys.
    void SetActivated(bool isActivated);
    /// Returns whether a finger holds the stick.
    bool IsTouched() const { return finger_ != noFinger; }
    /// Returns the radius of the stick, in points.
    float GetRadius() const;

    JoystickType joystickType = JoystickType::Dynamic;
    bool visibleInDynamic = true; // whether a dynamic stick is also visible when it isn't touched
    float visibleAlpha = 1, visibleInDynamicAlpha = 0.55f; // opacity while a finger holds the stick, and otherwise
    bool followMove = false; // whether a dynamic stick follows a finger that moves too far away
    RadiusBase radiusBase = RadiusBase::Width;
    float radiusBaseValue = 0;
    // whether the pointer turns, and whether it is visible only while the stick is pushed
    bool isRotateUI = true, visibleRotateUIOnMove = true;
    bool isNoReturnThumb = false; // whether the thumb stays where it was released
    bool isNoOffsetThumb = false; // whether the thumb jumps to the finger
    StickAxis axisX { .name = "Horizontal" }, axisY { .name = "Vertical" };

    // If it isn't null, the stick moves this object, and turns it in the direction of its movement.
    Ref<Transform> directTransform;
    float tmSpeed = 10, tmAdditionnalRotation = 0; // speed in metres per second; additional rotation in degrees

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
    glm::vec2 start_ { 0 }; // the point from which the finger's movement is measured
    glm::vec2 thumbPosition_ { 0 }; // relative to the middle of the base
    bool activated_ = true;
};
