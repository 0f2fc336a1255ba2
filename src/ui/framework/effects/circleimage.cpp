#include "ui/framework/effects/circleimage.h"

#include "platform/ui/painter.h"

#include <cmath>
#include <numbers>

DESCRIBE(BaseImage, overrideSprite)
DESCRIBE(CircleImage, fillPercent, fill, thickness, segements)

void BaseImage::Paint(theme::Painter& painter)
{
    if (!Sprite().empty())
        painter.DrawPicture(Sprite(), Place(), tint);
}

/// Returns the points of an arc around the middle. It is as long as the visible part of the picture.
CircleImage::Outline CircleImage::Around(float radius) const
{
    const float step = 2 * std::numbers::pi_v<float> / float(std::max(1, segements));
    Outline outline(size_t(std::max(0.f, float(segements) * std::min(1.f, fillPercent))));
    for (size_t i = 0; i < outline.size(); ++i)
        outline[i] = Place().Middle() + radius * glm::vec2(std::cos(step * float(i)), -std::sin(step * float(i)));
    return outline;
}

/// Draws the picture between the inner and the outer outline. For a disc, all points of the inner one are in the middle.
void CircleImage::Paint(theme::Painter& painter)
{
    theme::Cutting cutting { Around(Hole()), {} };
    const Outline outer = Around(Radius());
    const int count = int(outer.size()), pieces = fillPercent >= 1 ? count : count - 1;
    cutting.points.insert(cutting.points.end(), outer.begin(), outer.end());
    for (int i = 0; i < pieces; ++i) {
        const int next = (i + 1) % count;
        cutting.triangles.insert(cutting.triangles.end(), { i, count + i, count + next, i, count + next, next });
    }
    if (!cutting.triangles.empty() && !Sprite().empty())
        painter.DrawPicture(Sprite(), Place(), tint, cutting);
}

/// Returns whether a point is inside an outline. If so, an odd number of edges lies to its right.
bool CircleImage::IsInside(glm::vec2 point, const Outline& outline)
{
    bool isInside = false;
    for (size_t i = 0; i < outline.size(); ++i) {
        const glm::vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        if ((point.y >= a.y) != (point.y >= b.y) && point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y))
            isInside = !isInside;
    }
    return isInside;
}

bool CircleImage::Covers(glm::vec2 point) const { return IsInside(point, Around(Radius())) != (!fill && IsInside(point, Around(Hole()))); }
