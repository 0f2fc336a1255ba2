#pragma once

#include "platform/ui/widgets.h"

namespace Marrow::Squidge {

class PowerController;

/// A control stick for one finger. It computes the direction and distance from the start of the touch to the finger.
///
/// Its points are relative to the middle of its area, with y up. The length of the direction is limited, but the visible stick follows the
/// finger.
class VirtualStick : public Box {
public:
    static constexpr int32_t EMPTY_FINGER_ID = -1;
    static constexpr float stickMaxRadius = 250;

    /// The vector from the start of the touch to the finger; its length is at most `stickMaxRadius`.
    glm::vec2 stickDirection { 0 };
    bool IsDispVirtualStick = false;
    bool IsCharging = false; // whether the finger is held still
    bool isPressing = false;

    glm::vec2 StickPosition() const { return miniStickTexturePosition; }
    const Ref<Marrow::Squidge::PowerController>& PowerController() const { return powerController; }
    virtual float GetStickDistance() const;
    bool IsPowerControlling() const { return powerControllFingerId != EMPTY_FINGER_ID; }
    bool IsPowerControllFinger(int32_t finger) const { return powerControllFingerId == finger; }

    void SetVirtualStickDisp(bool flag);
    /// Moves the visible stick to the finger.
    void UpdatePowerStick();
    /// Lets the visible stick disappear without bursting.
    virtual void OnTouchUpArrowAction();
    virtual void HideMoveCircleForced();

protected:
    // Called when the touch begins, in each frame of it, and when it ends.
    virtual void OnTouchDown(const Touch& gesture);
    virtual void OnTouch(const Touch& gesture);
    virtual void OnTouchUp(const Touch& gesture);
    virtual void OnTouchUp();
    virtual glm::vec2 TouchPointToScreenPosition(glm::vec2 touchPos) const;
    void SetVirtualJoyStickTexturePositionOnTouchDown(glm::vec2 pos);
    void SetVirtualJoyStickTexturePositionOnTouch(glm::vec2 pos);

    bool TakesPress() const override { return true; }
    bool TakesDrag(glm::vec2) const override { return true; }
    void OnDown(const Touch& touch) override;
    void OnDrag(const Touch& touch) override
    {
        if (IsPowerControllFinger(touch.finger))
            gesture_ = touch;
    }
    void OnDragEnd(const Touch& touch) override { OnTouchUp(touch); }
    void OnUp(const Touch& touch) override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

    Ref<Marrow::Squidge::PowerController> powerController;
    int32_t powerControllFingerId = EMPTY_FINGER_ID;
    Touch gesture_; // the current state of the touch that holds the stick

private:
    glm::vec2 miniStickTexturePosition { 0 }, miniStickTextureMovedPosition { 0 };
};

}
