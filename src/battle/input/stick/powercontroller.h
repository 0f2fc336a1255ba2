#pragma once

#include "battle/input/stick/slimecontroller.h"

namespace Marrow::Squidge {

/// The visible parts of a control stick: a knob under the finger, and a jelly that stretches from the start of the touch to the finger.
///
/// A floating stick appears under the finger. A fixed one (SlimeController::m_FilterType is New2) stays in its place, and only its knob
/// moves a little. Points are relative to the stick's middle, with y up.
class PowerController : public Box {
public:
    /// Called when a touch begins. A floating stick moves to this point.
    void StartController(glm::vec2 iBasePos);
    void MoveController(glm::vec2 iMovePos);
    /// Called when the touch ends. With `isCrushAnimation`, the jelly of a floating stick bursts.
    void EndController(bool isCrushAnimation);
    /// Shows or hides the stick. A fixed one only changes its size and opacity.
    void SetVisible(bool isVisible);
    float GetStickDistance() const { return glm::distance(m_BasePos, m_ToPos); }
    void SetFingerIcon(const std::string& sprite) { m_FingerLight->src = sprite; }

    glm::vec2 BasePos() const { return m_BasePos; }
    glm::vec2 ToPos() const { return m_ToPos; }
    const Ref<SlimeController>& slimeController() const { return m_SlimeController; }
    bool IsFixed() const { return m_SlimeController->m_FilterType == SlimeController::FilterTypes::New2; }
    bool IsOverKnob(glm::vec2 screen) const { return m_FingerLight->OnScreen().Has(screen); }

    float crushAnimScale = 1.3f;
    float moveToOrigPosWaitTime = 1.5f; // seconds after a touch until a fixed stick returns to its middle

protected:
    void OnStart() override;
    void OnDisable() override;

private:
    void Stretch(glm::vec2 way);
    void MoveKnob(glm::vec2 way);
    void FadeKnob(float alpha, double seconds);
    Routine MoveToOriginalPos();
    void PlaceAt(glm::vec2 point) { shift = { point.x, -point.y }; }

    Ref<Widget> m_RotateObj; // turned so that its upper side points to the finger
    Ref<Image> m_FingerLight;
    Ref<SlimeController> m_SlimeController;
    float m_FingerLightScale = 1; // the mean size of the pulsing knob
    glm::vec2 m_BasePos { 0 }, m_ToPos { 0 }, m_BasePosOffset { 0 };
    bool isStartController = false;
    RoutineHandle moveToOriginalPos_;
};

}
