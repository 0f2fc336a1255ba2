#pragma once

#include "platform/ui/widget.h"

namespace M::Battle {

class VirtualJoyStick;

/// Tells what the finger on the stick does: it taps, swipes, drags, or rests until a charge is complete.
///
/// Its times are counted in frames of one physics step each, distances in points from where the finger came down.
class SkillLauncher : public Component {
public:
    // Called by the stick when a touch begins, in each frame of it, and when it ends.

    void ControlOnTouchDown(const Touch& gesture);
    void ControlOnTouch(const Touch& gesture);
    void ControlOnTouchUp(const Touch& gesture);
    /// Called when the stick disappears during a touch.
    void CancelTouch(const Touch& gesture);

    Signal<Touch> OnControlTouchDown, OnControlTouch, OnControlTap, OnControlTouchUp;
    /// In each frame in which the finger is so near to its start that it points nowhere.
    Signal<> OnControlTouchMinRoundingOffMagnitude;
    /// In each frame outside of that: the direction, with y up and length 1, and whether a charge is complete.
    Signal<Touch, glm::vec3, bool> OnControlMove;
    Signal<Touch, glm::vec3> OnControlSwiftMove;
    /// Seconds since the charge was complete: when it is, in each frame from then on, and at its release.
    Signal<float> OnChargeDown, OnCharge, OnChargeUp;
    /// A charge was released over the button with this name: "Skill1" to "Skill3", or "SkillWeapon".
    Signal<std::string> InvokeSkillAction;

    /// How far the stick is pushed out of its dead zone, from 0 to 1 in that direction.
    glm::vec3 GetMoveVector() const;
    void ResetCharge();

    // The panel of skills and its four slots, 0 to 3. An unavailable slot has a mark, a special one if `sp` is set.

    void SetSkillVisible(bool flag);
    bool IsSkillActive() const { return skill && skill->Shown(); }
    void SetSkillActive(int32_t slot, bool flag);
    void SetSkillInvalidActive(int32_t slot, bool flag, bool sp = true);

    Ref<VirtualJoyStick> virtualStick; // that feeds it
    float EnableSwiftMoveTime = 0.3f, EnableTapTime = 0.5f; // a longer touch is no swipe or no tap
    float enableChargeTime = 0.5f;
    float zeroMinDistance = 20; // radius of the dead zone
    float swiftMoveDistance = 35; // of the shortest swipe

private:
    void OnStart() override { ResetCharge(); }
    void Move(const Touch& gesture, bool isSkillCharging);
    void LeaveZero();
    void ReleaseShort(const Touch& gesture, float distance);
    void ControlInvokeSkill(glm::vec2 position);
    void InvalidateSquidge();

    Ref<Widget> skill;
    std::vector<Ref<Widget>> skills, skillsInvalid, skillsInvalidSp, skillsInvalidBan; // by slot
    float curretnChargeTime = 0, currentEnableSwiftMoveTime = 0, currentEnableTapTime = 0;
    bool isChargeDone = false;
    bool isInZeroDistance = false; // since the finger came down
    bool isDoMove = false; // this touch was a drag
};

}
