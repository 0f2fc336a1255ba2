#include "battle/input/stick/skilllauncher.h"

#include "battle/input/stick/slimecontroller.h"
#include "battle/input/stick/virtualjoystick.h"
#include "battle/input/stick/virtualui.h"
#include "platform/ui/ui.h"
#include "platform/world.h"

DESCRIBE(M::Battle::SkillLauncher, EnableSwiftMoveTime, EnableTapTime, enableChargeTime, zeroMinDistance, swiftMoveDistance, skill, skills,
    skillsInvalid, skillsInvalidSp, skillsInvalidBan)

namespace M::Battle {

void SkillLauncher::ControlOnTouchDown(const Touch& gesture)
{
    currentEnableSwiftMoveTime = currentEnableTapTime = 0;
    isChargeDone = isDoMove = false;
    isInZeroDistance = true;
    OnControlTouchDown(gesture);
}

void SkillLauncher::ControlOnTouch(const Touch& gesture)
{
    OnControlTouch(gesture);
    // Each call counts as a physics step, but not as longer than the last frame, so that the time limits are also right at high frame
    // rates.
    for (float* timer : { &currentEnableSwiftMoveTime, &currentEnableTapTime, &curretnChargeTime })
        *timer += std::min(world.clock.StepLength(), world.clock.RealDelta());
    if (isChargeDone)
        OnCharge(curretnChargeTime - enableChargeTime);
    if (glm::length(virtualStick->stickDirection) >= zeroMinDistance) {
        LeaveZero();
        return Move(gesture, isChargeDone);
    }
    OnControlTouchMinRoundingOffMagnitude();
    if (isChargeDone)
        return;
    if (curretnChargeTime < enableChargeTime) {
        virtualStick->IsCharging = true;
    } else {
        isChargeDone = true;
        OnChargeDown(0);
    }
}

/// Called while the finger is outside of the dead zone. The touch then counts as a drag, and the stick is visible.
void SkillLauncher::LeaveZero()
{
    isDoMove = true;
    isInZeroDistance = false;
    virtualStick->UpdatePowerStick();
    if (!virtualStick->IsDispVirtualStick)
        virtualStick->SetVirtualStickDisp(true);
}

/// Sends the direction of the stick, without its length.
void SkillLauncher::Move(const Touch& gesture, bool isSkillCharging)
{
    const glm::vec3 way = GetMoveVector();
    const float length = glm::length(way);
    OnControlMove(gesture, length > 0 ? way / length : way, isSkillCharging);
}

glm::vec3 SkillLauncher::GetMoveVector() const
{
    const float over = virtualStick->GetStickDistance() - zeroMinDistance;
    if (over <= 0)
        return glm::vec3(0);
    const glm::vec2 way = glm::normalize(virtualStick->stickDirection);
    return glm::vec3(way * std::min(over / glm::length(Marrow::Squidge::SlimeController::DEFAULT_SCALE), 1.f), 0);
}

void SkillLauncher::ControlOnTouchUp(const Touch& gesture)
{
    const float distance = glm::length(virtualStick->stickDirection);
    if (distance > zeroMinDistance && !isDoMove) { // the finger has left the dead zone since the last frame
        LeaveZero();
        Move(gesture, isChargeDone);
    }
    if (isChargeDone) {
        const float charge = curretnChargeTime - enableChargeTime;
        ControlInvokeSkill(gesture.at);
        OnChargeUp(charge);
    } else {
        InvalidateSquidge();
        ReleaseShort(gesture, distance);
    }
    OnControlTouchUp(gesture);
}

/// Reports a touch without a charge as a tap or a swipe, if it was short enough.
void SkillLauncher::ReleaseShort(const Touch& gesture, float distance)
{
    if (isInZeroDistance) {
        if (currentEnableTapTime < EnableTapTime && distance < zeroMinDistance)
            OnControlTap(gesture);
    } else if (distance > swiftMoveDistance && currentEnableSwiftMoveTime < EnableSwiftMoveTime) {
        const glm::vec2 way = gesture.at - gesture.start;
        VirtualUI::Sprint(glm::degrees(std::atan2(way.x, -way.y)), virtualStick->GetStickDistance());
        OnControlSwiftMove(gesture, GetMoveVector());
    }
}

void SkillLauncher::CancelTouch(const Touch& gesture)
{
    isChargeDone = false;
    curretnChargeTime = 0;
    OnControlTouchUp(gesture);
}

/// Uses the skill on whose button the finger has ended.
void SkillLauncher::ControlInvokeSkill(glm::vec2 position)
{
    const Ref<Ui> ui = world.Find<Ui>();
    for (const char* skill : { "Skill1", "Skill2", "Skill3", "SkillWeapon" }) {
        const Ref<Widget> button = ui ? ui->Find(skill) : nullptr;
        if (!button || !button->OnScreen().Has(position))
            continue;
        InvokeSkillAction(skill);
        break;
    }
    ResetCharge();
}

void SkillLauncher::ResetCharge()
{
    isChargeDone = false;
    virtualStick->HideMoveCircleForced();
    InvalidateSquidge();
}

/// Resets the time for which the finger has been held still, and hides what the charge has shown.
void SkillLauncher::InvalidateSquidge()
{
    curretnChargeTime = 0;
    virtualStick->IsCharging = false;
    virtualStick->OnTouchUpArrowAction();
    SetSkillVisible(false);
}

// Panel of skills

namespace {

/// Shows or hides the widget of a slot, if there is one.
void Show(const std::vector<Ref<Widget>>& widgets, int32_t slot, bool flag)
{
    if (slot >= 0 && slot < int32_t(widgets.size()))
        widgets[size_t(slot)]->Shown(flag);
}

}

void SkillLauncher::SetSkillVisible(bool flag)
{
    if (skill)
        skill->Shown(flag);
}

void SkillLauncher::SetSkillActive(int32_t slot, bool flag) { Show(skills, slot, flag); }

void SkillLauncher::SetSkillInvalidActive(int32_t slot, bool flag, bool sp)
{
    Show(skillsInvalid, slot, flag);
    Show(skillsInvalidSp, slot, sp);
    Show(skillsInvalidBan, slot, !sp);
}

}
