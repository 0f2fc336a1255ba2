#include "battle/input/stick/powercontroller.h"

#include "platform/world.h"

DESCRIBE(Marrow::Squidge::PowerController, crushAnimScale, moveToOrigPosWaitTime, m_RotateObj, m_FingerLight, m_SlimeController)

namespace Marrow::Squidge {

namespace {
constexpr const char* colorId = "color";
}

/// Lets the knob of a floating stick pulse.
void PowerController::OnStart()
{
    if (IsFixed())
        return;
    world.tweens
        .Value(*this, 0, 1, 0.4, [this](float share) { m_FingerLight->scale = glm::vec2(m_FingerLightScale + (share - 0.5f) * 0.25f); })
        .With(Ease::QuartInOut)
        .ThereAndBack();
}

void PowerController::OnDisable() { world.tweens.Kill(*this, colorId); }

void PowerController::StartController(glm::vec2 iBasePos)
{
    m_BasePosOffset = IsFixed() ? -iBasePos : glm::vec2(0); // the points of a fixed stick are relative to its middle
    m_BasePos = m_ToPos = IsFixed() ? glm::vec2(0) : iBasePos;
    isStartController = true;
    PlaceAt(m_BasePos);
    m_SlimeController->FadeInAnim();
    m_RotateObj->turn = 0;
    m_FingerLightScale = 0;
    m_FingerLight->shift = { 0, 0 };
    if (IsFixed()) {
        moveToOriginalPos_.Stop();
    } else {
        m_FingerLight->alpha = 0;
        FadeKnob(/*alpha=*/1, /*seconds=*/0.1);
    }
}

/// Changes the opacity of the knob, at once if `seconds` is 0.
void PowerController::FadeKnob(float alpha, double seconds)
{
    world.tweens.Kill(*m_FingerLight, colorId);
    if (seconds > 0)
        world.tweens.To(*m_FingerLight, &Widget::alpha, alpha, seconds).With(Ease::Linear).Id(colorId);
    else
        m_FingerLight->alpha = alpha;
}

void PowerController::MoveController(glm::vec2 iMovePos)
{
    m_ToPos = iMovePos + m_BasePosOffset;
    if (IsFixed())
        MoveKnob(m_ToPos - m_BasePos);
    else
        Stretch(m_ToPos - m_BasePos);
    m_SlimeController->SetVisible(true);
}

/// Moves the knob. Its distance from the middle is at most half the size of the stick.
void PowerController::MoveKnob(glm::vec2 way)
{
    const float length = glm::length(way), most = SlimeController::DEFAULT_SCALE.x / 2;
    if (length > most)
        way *= most / length;
    m_FingerLight->shift = { way.x, -way.y };
}

/// Stretches the jelly of a floating stick to the finger.
void PowerController::Stretch(glm::vec2 way)
{
    const float distance = glm::length(way);
    m_SlimeController->Pull(distance);
    m_RotateObj->turn = distance > 0 ? glm::degrees(std::atan2(way.x, way.y)) : 0;
    FadeKnob(/*alpha=*/1, /*seconds=*/0);
    m_FingerLightScale = std::min(distance / 150, 1.f);
    m_FingerLight->shift = { 0, -distance };
}

void PowerController::EndController(bool isCrushAnimation)
{
    if (IsFixed() && !isStartController)
        return;
    if (!isCrushAnimation) {
        m_SlimeController->FadeOutAnim(!IsFixed() && GetStickDistance() > 5); // a jelly that was hardly stretched stays in its place
    } else if (!IsFixed()) {
        m_SlimeController->CrushAnim(crushAnimScale);
        m_SlimeController->FadeOutAnim(/*isMove=*/false);
    }
    m_SlimeController->Pull(0);
    if (IsFixed()) {
        m_FingerLight->shift = { 0, 0 };
        SetVisible(false);
        moveToOriginalPos_.Stop();
        if (object->ActiveInScene())
            moveToOriginalPos_ = Start(MoveToOriginalPos());
    } else {
        FadeKnob(0, 0);
    }
    isStartController = false;
    m_BasePosOffset = glm::vec2(0);
}

/// Returns a fixed stick to its middle some time after the touch.
Routine PowerController::MoveToOriginalPos()
{
    co_await Seconds(moveToOrigPosWaitTime);
    m_SlimeController->CrushAnim(crushAnimScale);
    m_SlimeController->FadeOutAnim(/*isMove=*/false);
    PlaceAt({ 0, 0 });
}

void PowerController::SetVisible(bool isVisible)
{
    if (IsFixed()) {
        m_FingerLight->scale = glm::vec2(isVisible ? 0.9f : 1);
        FadeKnob(isVisible ? 0.7f : 1, 0);
    } else {
        if (!isVisible)
            m_SlimeController->Pull(0);
        FadeKnob(isVisible ? 1 : 0, 0);
    }
    m_SlimeController->SetVisible(isVisible);
}

}
