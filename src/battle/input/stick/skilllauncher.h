#pragma once

#include "platform/ui/widget.h"

namespace M::Battle {

class VirtualJoyStick;

/// Recognizes what the finger on the stick does: a tap, a swipe, a drag, or holding still until a charge is complete.
///
/// Times are measured in calls of ControlOnTouch, each of which counts as one physics step. Distances are measured in points from the start
/// of the touch.
class SkillLauncher : public Component {
public:
    // Called by the stick when a touch begins, in each frame of it, and when it ends.

    void ControlOnTouchDown(const Touch& gesture);
    void ControlOnTouch(const Touch& gesture);
    /// Called when the finger leaves the stick. If the stick is charged, the skill under the finger is used; otherwise it may have been
    /// a tap or a swipe.
    void ControlOnTouchUp(const Touch& gesture);
    /// Called by the stick if it disappears during a touch.
    void CancelTouch(const Touch& gesture);

    Signal<Touch> OnControlTouchDown, OnControlTouch, OnControlTap, OnControlTouchUp;
    /// Sent in each frame in which the finger is in the dead zone around its start, where it has no direction.
    Signal<> OnControlTouchMinRoundingOffMagnitude;
    /// Sent in each frame outside of the dead zone, with the direction (y up, length 1), and whether a charge is complete.
    Signal<Touch, glm::vec3, bool> OnControlMove;
    Signal<Touch, glm::vec3> OnControlSwiftMove;
    /// Sent when a charge is complete, in each frame from then on, and when it is released. The argument is the number of seconds since it
    /// was complete.
    Signal<float> OnChargeDown, OnCharge, OnChargeUp;
    /// Sent when a charge is released over a button, with its name: "Skill1" to "Skill3", or "SkillWeapon".
    Signal<std::string> InvokeSkillAction;

    /// Returns the direction of the stick. Its length is how far the finger is out of the dead zone, from 0 to 1.
    glm::vec3 GetMoveVector() const;
    /// Ends the charge, and hides the stick and the panel of skills.
    void ResetCharge();

    // The panel of skills with four slots, 0 to 3. An unavailable slot has a mark, which is a special one if `sp` is true.

    void SetSkillVisible(bool flag);
    bool IsSkillActive() const { return skill && skill->Shown(); }
    void SetSkillActive(int32_t slot, bool flag);
    /// Shows or hides the lock of a slot. With `sp`, the slot also gets the mark for passive skills, otherwise that for banned ones.
    void SetSkillInvalidActive(int32_t slot, bool flag, bool sp = true);

    Ref<VirtualJoyStick> virtualStick; // the stick that calls the functions above
    float EnableSwiftMoveTime = 0.3f, EnableTapTime = 0.5f; // the longest time for a swipe, and for a tap, in seconds
    float enableChargeTime = 0.5f;
    float zeroMinDistance = 20; // radius of the dead zone
    float swiftMoveDistance = 35; // the shortest distance of a swipe

private:
    void OnStart() override { ResetCharge(); }
    void Move(const Touch& gesture, bool isSkillCharging);
    void LeaveZero();
    void ReleaseShort(const Touch& gesture, float distance);
    void ControlInvokeSkill(glm::vec2 position);
    void InvalidateSquidge();

    Ref<Widget> skill;
    std::vector<Ref<Widget>> skills, skillsInvalid, skillsInvalidSp, skillsInvalidBan; // one for each slot
    float curretnChargeTime = 0, currentEnableSwiftMoveTime = 0, currentEnableTapTime = 0;
    bool isChargeDone = false;
    bool isInZeroDistance = false; // whether the finger hasn't left the dead zone since the touch began
    bool isDoMove = false; // whether this touch is a drag
};

}
