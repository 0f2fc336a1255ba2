#include "battle/input/stick/qtcjoystick.h"

#include "platform/gameobject.h"
#include "platform/ui/keymap.h"
#include "platform/vectors.h"
#include "platform/world.h"

DESCRIBE(M_QtcJoystick, joystickType, visibleInDynamic, visibleAlpha, visibleInDynamicAlpha, followMove, radiusBase, radiusBaseValue,
    isRotateUI, visibleRotateUIOnMove, isNoReturnThumb, isNoOffsetThumb, base, thumb, rotateRectTransform)

void StickAxis::Update(float push, float seconds)
{
    const float length = std::min(1.f, std::abs(push)), share = std::max(0.f, (length - deadValue) / (1 - deadValue));
    const float goal = enable ? std::copysign(share, invertedAxis ? -push : push) : 0;
    axisValue = inertia > 0 ? glm::mix(axisValue, goal, std::min(1.f, inertia * seconds)) : goal;
    if (std::abs(axisValue) < 0.01f)
        axisValue = 0;
    axisSpeedValue = axisValue * speed;
}

void StickAxis::Reset()
{
    axisValue = axisSpeedValue = 0;
    isPointing = false;
}

float M_QtcJoystick::GetRadius() const
{
    const float size = radiusBase == RadiusBase::Width ? base->Place().w / 2 : base->Place().h / 2;
    return std::max(1.f, radiusBase == RadiusBase::UserDefined ? radiusBaseValue : size);
}

/// A dynamic stick can be touched anywhere in its area, a static one only at its base.
bool M_QtcJoystick::Covers(glm::vec2 point) const { return joystickType == JoystickType::Dynamic || base->Place().Has(point); }

// Touches

/// Called when a finger touches the stick. A dynamic one moves to the finger.
void M_QtcJoystick::OnDown(const Touch& touch)
{
    if (IsTouched())
        return;
    finger_ = touch.finger;
    if (joystickType == JoystickType::Dynamic)
        ComeTo(touch.at);
    base->alpha = visibleAlpha;
    // The start is chosen so that the thumb stays where it is now until the finger moves.
    start_ = touch.at - glm::vec2(thumbPosition_.x, -thumbPosition_.y);
    onTouchStart();
    if (isNoOffsetThumb) {
        start_ = base->OnScreen().Middle();
        OnDrag(touch);
    }
}

/// Moves the middle of the stick to this point.
void M_QtcJoystick::ComeTo(glm::vec2 point) { base->shift += point - base->OnScreen().Middle(); }

/// Moves the thumb with the finger, but at most to the border of the stick.
void M_QtcJoystick::OnDrag(const Touch& touch)
{
    if (touch.finger != finger_)
        return;
    const glm::vec2 way = touch.at - start_;
    glm::vec2 offset = glm::floor(glm::vec2(way.x, -way.y)) * glm::vec2(axisX.enable, axisY.enable);
    const float length = glm::length(offset), radius = GetRadius();
    if (length > radius) {
        const glm::vec2 excess = offset * (1 - radius / length);
        offset -= excess;
        if (followMove && joystickType == JoystickType::Dynamic && OnScreen().Has(touch.at)) {
            base->shift += glm::vec2(excess.x, -excess.y);
            start_ += glm::vec2(excess.x, -excess.y);
        }
    }
    PlaceThumb(offset);
}

void M_QtcJoystick::OnUp(const Touch& touch)
{
    if (!touch.isTaken) // if another widget has taken the release, the finger is still down
        Release(touch);
}

/// Called when the finger leaves the stick.
void M_QtcJoystick::Release(const Touch& touch)
{
    if (touch.finger != finger_)
        return;
    finger_ = noFinger;
    Rest();
    if (axisX.inertia <= 0 && axisY.inertia <= 0) {
        axisX.Reset();
        axisY.Reset();
        onMoveEnd();
    }
    onTouchUp();
}

/// Also sends onMoveEnd if the stick is hidden while a finger holds it.
void M_QtcJoystick::OnDisable()
{
    const bool isPushed = IsTouched() || axisX.axisValue != 0 || axisY.axisValue != 0;
    finger_ = noFinger;
    axisX.Reset();
    axisY.Reset();
    if (!base)
        return;
    Rest();
    if (isPushed)
        onMoveEnd();
}

void M_QtcJoystick::SetActivated(bool isActivated)
{
    if (!isActivated)
        OnDisable();
    activated_ = isActivated;
}

/// Returns the thumb, and the base of a dynamic stick, to their places.
void M_QtcJoystick::Rest()
{
    if (!isNoReturnThumb)
        PlaceThumb({ 0, 0 });
    if (joystickType == JoystickType::Dynamic) {
        base->shift = { 0, 0 };
        base->alpha = visibleInDynamic ? visibleInDynamicAlpha : 0;
    }
    if (rotateRectTransform)
        rotateRectTransform->Shown(isRotateUI && !visibleRotateUIOnMove);
}

/// Moves the thumb to this offset from the middle, with y up.
void M_QtcJoystick::PlaceThumb(glm::vec2 offset)
{
    thumbPosition_ = offset;
    thumb->shift = { offset.x, -offset.y };
}

// Updates in each frame

/// Moves the thumb as the arrow keys say, unless a finger holds the stick.
void M_QtcJoystick::TakeKeys()
{
    if (IsTouched() || !activated_)
        return;
    const glm::vec2 keys(keyboard.GetAxisRaw(axisX.name), keyboard.GetAxisRaw(axisY.name));
    if (keys != glm::vec2(0) || !isNoReturnThumb)
        PlaceThumb(vectors::Direction(glm::vec3(keys, 0)) * GetRadius());
}

/// Updates both axes, and sends the signals for movements and directions.
void M_QtcJoystick::OnFrame()
{
    TakeKeys();
    const auto seconds = float(world.clock.Delta());
    const glm::vec2 before(axisX.axisValue, axisY.axisValue), push = thumbPosition_ / GetRadius();
    axisX.Update(push.x, seconds);
    axisY.Update(push.y, seconds);
    const glm::vec2 now(axisX.axisValue, axisY.axisValue);
    if (now != before && (now == glm::vec2(0) || before == glm::vec2(0))) {
        if (rotateRectTransform && visibleRotateUIOnMove)
            rotateRectTransform->Shown(isRotateUI && now != glm::vec2(0));
        (now == glm::vec2(0) ? onMoveEnd : onMoveStart)();
    }
    if (now != glm::vec2(0)) {
        Point(now);
        if (directTransform)
            DoTurnAndMove(now);
        onMove(now);
        onMoveSpeed({ axisX.axisSpeedValue, axisY.axisSpeedValue });
    }
    TellDirection(axisX, before.x, { &OnDownRight, &OnDownLeft, &OnPressRight, &OnPressLeft });
    TellDirection(axisY, before.y, { &OnDownUp, &OnDownDown, &OnPressUp, &OnPressDown });
}

/// Turns the pointer in this direction.
void M_QtcJoystick::Point(glm::vec2 way)
{
    if (rotateRectTransform && isRotateUI)
        rotateRectTransform->turn = glm::degrees(std::atan2(way.x, way.y));
}

/// Sends the signals for a direction of the stick. The first two entries are for the beginning of the positive and the negative direction,
/// the others for each later frame.
void M_QtcJoystick::TellDirection(StickAxis& axis, float before, const std::array<Signal<>*, 4>& signals)
{
    const bool begins = std::abs(before) < axis.axisThreshold && std::abs(axis.axisValue) >= axis.axisThreshold;
    axis.isPointing = axis.axisValue != 0 && (begins || axis.isPointing);
    if (axis.isPointing)
        (*signals[size_t(axis.axisValue < 0) + (begins ? 0 : 2)])();
}

/// Turns and moves `directTransform`. The speed rises slowly at first as the thumb leaves the middle.
void M_QtcJoystick::DoTurnAndMove(glm::vec2 way)
{
    const float share = std::min(1.f, glm::length(way)), pace = share * share * (3 - 2 * share) * tmSpeed;
    directTransform->rotation = vectors::Turned(glm::degrees(std::atan2(way.x, way.y)) + tmAdditionnalRotation);
    directTransform->position += directTransform->rotation * vectors::forward * pace * world.clock.Delta();
}
