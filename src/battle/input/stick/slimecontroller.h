#pragma once

#include "battle/input/stick/slimegrid.h"
#include "platform/ease.h"
#include "platform/ui/widgets.h"

namespace Marrow::Squidge {

/// Draws the jelly of a control stick, with animations for appearing, bursting and disappearing. It bends a picture to the shape of the
/// jelly.
class SlimeController : public Box {
public:
    using FilterTypes = SlimeGrid::FilterTypes;

    // Appearance
    /// Shows or hides the jelly. That of a fixed stick is always visible.
    void SetVisible(bool isVisible);
    /// Lets the jelly appear, and the ring around the stick.
    void FadeInAnim();
    /// Lets the jelly disappear. With `isMove`, it moves down before that.
    void FadeOutAnim(bool isMove);
    /// Lets the jelly burst: its border bends into waves, and its size springs back from `scale`.
    void CrushAnim(float scale);
    /// Bends the upper right part of the border into waves. `rate` determines their depth.
    void ButtonAnim(float rate);
    /// Shows the jelly very large for a moment, and fades it out.
    void ScaleUpDownAnim();
    /// Enlarges the jelly. Further calls do nothing until another animation has begun.
    void ScaleUpAim();
    void ChangeColor(const theme::Color& color) { tint = color; }

    /// Stretches the jelly in this direction, in points of the screen with y up.
    void TargetVector(glm::vec2 way);
    /// Stretches the jelly upwards, to a point at this distance from its middle.
    void Pull(float distance) { grid_.m_TargetVector = { 0, distance / localScale.y, 0 }; }

    static constexpr glm::vec2 DEFAULT_SCALE { 130, 130 }, MAX_SCALE { 200, 200 }, MIN_SCALE { 100, 100 };

    std::string src = "battle/slime";
    FilterTypes m_FilterType = FilterTypes::New;
    int32_t subdivisions = 10; // number of cells along each side
    glm::vec2 localScale = DEFAULT_SCALE; // size in points
    glm::vec2 localPosition { 0 }; // with y up
    float visibility = 0; // from 0 to 1

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    void Paint(theme::Painter& painter) override;

private:
    void ScaleFrom(glm::vec2 from, glm::vec2 to, double seconds, Ease ease, bool isReal = false);

    ParametricPlane plane_;
    SlimeGrid grid_;
    bool isPlayingAnim = false; // whether the animation ScaleUpAim has begun
};

}
