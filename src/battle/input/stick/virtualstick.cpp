#include "battle/input/stick/virtualstick.h"

#include "battle/input/stick/powercontroller.h"

DESCRIBE(Marrow::Squidge::VirtualStick, powerController)

namespace Marrow::Squidge {

void VirtualStick::OnStart() { SetVirtualStickDisp(false); }

void VirtualStick::OnDown(const Touch& touch)
{
    OnTouchDown(touch);
    if (IsPowerControllFinger(touch.finger))
        gesture_ = touch;
}

/// Ends the touch, unless another widget has taken the release. Then the finger is still down, for example because it drags this stick.
void VirtualStick::OnUp(const Touch& touch)
{
    if (!touch.isTaken)
        OnTouchUp(touch);
}

void VirtualStick::OnFrame()
{
    if (IsPowerControlling())
        OnTouch(gesture_);
    UpdatePowerStick();
}

void VirtualStick::OnDisable()
{
    if (powerController)
        OnTouchUp();
}

/// Called when a finger touches the stick, which shows itself there. Further fingers are ignored.
void VirtualStick::OnTouchDown(const Touch& gesture)
{
    if (IsPowerControlling())
        return;
    stickDirection = glm::vec2(0);
    SetVirtualJoyStickTexturePositionOnTouchDown(gesture.at);
    powerControllFingerId = gesture.finger;
}

/// Called in each frame of a touch. Updates the direction to the finger.
void VirtualStick::OnTouch(const Touch& gesture)
{
    if (!IsPowerControllFinger(gesture.finger) || !isPressing)
        return;
    if (!IsDispVirtualStick)
        SetVirtualStickDisp(true);
    SetVirtualJoyStickTexturePositionOnTouch(gesture.at);
}

void VirtualStick::OnTouchUp(const Touch& gesture)
{
    if (IsPowerControllFinger(gesture.finger))
        OnTouchUp();
}

/// Ends the touch, and lets the visible stick burst.
void VirtualStick::OnTouchUp()
{
    powerController->EndController(/*isCrushAnimation=*/true);
    IsDispVirtualStick = isPressing = false;
    stickDirection = glm::vec2(0);
    powerControllFingerId = EMPTY_FINGER_ID;
}

/// Returns a point relative to the middle of the stick's area, with y up.
glm::vec2 VirtualStick::TouchPointToScreenPosition(glm::vec2 touchPos) const
{
    const glm::vec2 way = touchPos - OnScreen().Middle();
    return { way.x, -way.y };
}

/// Stores where the touch has begun, and shows the stick there.
void VirtualStick::SetVirtualJoyStickTexturePositionOnTouchDown(glm::vec2 pos)
{
    miniStickTexturePosition = miniStickTextureMovedPosition = TouchPointToScreenPosition(pos);
    powerController->StartController(miniStickTexturePosition);
    isPressing = true;
}

/// Updates the direction from the start of the touch to the finger.
void VirtualStick::SetVirtualJoyStickTexturePositionOnTouch(glm::vec2 pos)
{
    miniStickTextureMovedPosition = TouchPointToScreenPosition(pos);
    stickDirection = miniStickTextureMovedPosition - miniStickTexturePosition;
    if (const float length = glm::length(stickDirection); length > stickMaxRadius)
        stickDirection *= stickMaxRadius / length;
}

void VirtualStick::UpdatePowerStick()
{
    if (IsDispVirtualStick)
        powerController->MoveController(miniStickTextureMovedPosition);
}

void VirtualStick::SetVirtualStickDisp(bool flag)
{
    IsDispVirtualStick = flag;
    powerController->SetVisible(flag);
}

float VirtualStick::GetStickDistance() const { return powerController->GetStickDistance(); }
void VirtualStick::OnTouchUpArrowAction() { powerController->EndController(/*isCrushAnimation=*/false); }
void VirtualStick::HideMoveCircleForced() { powerController->SetVisible(false); }

}
