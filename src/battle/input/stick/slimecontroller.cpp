/*
 * Draws a jelly as a picture stretched over a grid of points, and animates it. OnCreate builds a
 * plane one unit wide for the grid, OnFrame moves the grid's points while the jelly is visible,
 * and Paint scales them by localScale and shifts them by localPosition. The animations change
 * size, position and visibility through tweens in three named groups, so that a new animation can
 * kill the tweens it replaces. The direction of a pull lies in `turn` alone, since Pull stretches
 * the grid only upwards.
 */
#include "battle/input/stick/slimecontroller.h"

#include "battle/input/stick/virtualui.h"
#include "platform/random.h"
#include "platform/ui/painter.h"
#include "platform/world.h"

DESCRIBE(Marrow::Squidge::SlimeController, src, m_FilterType, subdivisions)

namespace Marrow::Squidge {

namespace {
constexpr glm::vec2 low { 0, -30 }; // how far it moves down before it disappears
constexpr glm::vec2 burstFrom { 300, 300 }, burstTo { 800, 800 };
constexpr const char *scaleId = "controllerScale", *colorId = "colorAnim", *moveId = "controllerMove";
Random visualRandom; // separate from the world's random numbers, since no rule of the game depends on it
}

void SlimeController::OnCreate()
{
    // The plane keeps its width and height of 1, so its points lie between -0.5 and 0.5, and
    // localScale is the size in points. CreateMesh must run before Init, which copies the points.
    plane_.subdivisionsWidth = plane_.subdivisionsHeight = subdivisions;
    plane_.align = ParametricPlane::eAlign::alignZ;
    plane_.invert = true; // so that the columns go from left to right
    plane_.CreateMesh();
    grid_.Init(plane_);
}

void SlimeController::OnDisable()
{
    world.tweens.Kill(*this);
    visibility = 0; // the fade was stopped, so its end value is set here
}

void SlimeController::OnFrame()
{
    if (visibility > 0)
        grid_.Step(m_FilterType);
}

/// Draws the picture, bent to the shape of the jelly.
void SlimeController::Paint(theme::Painter& painter)
{
    if (visibility <= 0)
        return;
    const glm::vec2 middle = Place().Middle();
    theme::Cutting shape;
    shape.triangles = plane_.triangles;
    // The grid has y up and the screen y down, hence the signs. A corner at rest of (0.5, 0.5)
    // gives middle + (65, -65), a corner of the picture's rectangle; only the moved points follow
    // the size, the position and the deformation.
    for (size_t i = 0; i < grid_.Rest().size(); ++i) {
        const glm::vec3 rest = grid_.Rest()[i], now = grid_.Now()[i];
        shape.points.push_back(middle + glm::vec2(rest.x, -rest.y) * DEFAULT_SCALE);
        shape.moved.push_back(middle + glm::vec2(localPosition.x, -localPosition.y) + glm::vec2(now.x, -now.y) * localScale);
    }
    const glm::vec2 corner = middle - DEFAULT_SCALE / 2.f;
    painter.Enter(middle, { .alpha = visibility });
    painter.DrawPicture(src, { corner.x, corner.y, DEFAULT_SCALE.x, DEFAULT_SCALE.y }, tint, shape);
    painter.Leave();
}

void SlimeController::TargetVector(glm::vec2 way)
{
    // At a size of 130, a way of 65 points becomes a target of 0.5, the shortest that
    // SlimeGrid::Step accepts as a pull.
    Pull(glm::length(way));
    // With x as the first argument, the angle counts clockwise from the top: 0 for (0, 1), 90 for
    // (1, 0).
    turn = glm::degrees(std::atan2(way.x, way.y));
}

void SlimeController::SetVisible(bool isVisible) { visibility = isVisible || m_FilterType == FilterTypes::New2 ? 1 : 0; }

/// Changes the size of the jelly gradually.
void SlimeController::ScaleFrom(glm::vec2 from, glm::vec2 to, double seconds, Ease ease, bool isReal)
{
    // A second phase of an animation has to be added after this call, or it would be killed here
    // as well.
    world.tweens.Kill(*this, scaleId);
    Tween& tween = world.tweens.Value(*this, 0, 1, seconds, [this, from, to](float share) { localScale = glm::mix(from, to, share); });
    tween.With(ease).Id(scaleId);
    if (isReal)
        tween.Real();
}

void SlimeController::FadeInAnim()
{
    VirtualUI::KeyDown();
    isPlayingAnim = false;
    world.tweens.Kill(*this, colorId);
    SetVisible(true);
    localPosition = glm::vec2(0);
    ScaleFrom(DEFAULT_SCALE, MIN_SCALE, 0.1, Ease::QuadOut, /*isReal=*/true);
    world.tweens.Value(*this, 0, 1, 0.425, [this](float share) { localScale = glm::mix(MIN_SCALE, DEFAULT_SCALE, share); })
        .With(Ease::ElasticOut)
        .Delay(0.1)
        .Real()
        .Id(scaleId);
}

void SlimeController::FadeOutAnim(bool isMove)
{
    VirtualUI::KeyUp();
    isPlayingAnim = false;
    localPosition = glm::vec2(0);
    if (m_FilterType != FilterTypes::New2) {
        world.tweens.Kill(*this, colorId);
        world
            .tweens
            // reduces the current value in each frame, so that other changes of it have an effect as well
            .Value(*this, 0, 1, 0.3, [this](float share) { visibility *= 1 - share; })
            .Delay(0.2)
            .With(Ease::Linear)
            .Real()
            .Id(colorId);
    }
    if (!isMove)
        return;
    ScaleFrom(DEFAULT_SCALE, MIN_SCALE, 0.5, Ease::ElasticOut, /*isReal=*/true);
    world.tweens.Kill(*this, moveId);
    // Both tweens share moveId, so the old ones are killed once, before the first. The jelly is
    // down after 0.1 seconds, and already springs back when the fade begins at 0.2.
    world.tweens.Value(*this, 0, 1, 0.1, [this](float share) { localPosition = low * share; }).With(Ease::Linear).Real().Id(moveId);
    world.tweens.Value(*this, 1, 0, 0.4, [this](float share) { localPosition = low * share; })
        .With(Ease::ElasticOut)
        .Delay(0.1)
        .Real()
        .Id(moveId);
}

void SlimeController::CrushAnim(float scale)
{
    isPlayingAnim = false;
    localPosition = glm::vec2(0);
    // The waves vanish only through Step, which doesn't move the points with New2.
    if (m_FilterType != FilterTypes::New2)
        grid_.CrushPolygon(5 + 0.1f * visualRandom.Share(), 100 * visualRandom.Share());
    ScaleFrom(localScale * scale, localScale, 0.5, Ease::ElasticOut);
}

void SlimeController::ButtonAnim(float rate)
{
    world.tweens.Kill(*this, scaleId);
    world.tweens.Kill(*this, colorId);
    localPosition = glm::vec2(0);
    // ButtonPolygon selects points by their angle within the grid, which matches the screen only
    // without a rotation.
    turn = 0;
    grid_.ButtonPolygon(rate);
}

void SlimeController::ScaleUpDownAnim()
{
    isPlayingAnim = false;
    SetVisible(true);
    ScaleFrom(burstFrom, burstTo, 0.2, Ease::QuadIn);
    // The share runs backwards, so the size returns from 800 to 300 between 0.2 and 0.8 seconds.
    // The fade below ends at 0.6, before the size has settled.
    world.tweens.Value(*this, 1, 0, 0.6, [this](float share) { localScale = glm::mix(burstFrom, burstTo, share); })
        .With(Ease::ElasticOut)
        .Delay(0.2)
        .Id(scaleId);
    world.tweens.Kill(*this, colorId);
    world.tweens.Value(*this, 150 / 255.f, 0, 0.3, [this](float alpha) { visibility = alpha; }).With(Ease::Linear).Delay(0.3).Id(colorId);
}

void SlimeController::ScaleUpAim()
{
    // Without the flag, a call in each frame would restart the tween every time. FadeInAnim,
    // FadeOutAnim, CrushAnim and ScaleUpDownAnim clear it.
    if (std::exchange(isPlayingAnim, true))
        return;
    visibility = 150 / 255.f;
    ScaleFrom(localScale, MAX_SCALE, 0.2, Ease::Linear);
}

}
