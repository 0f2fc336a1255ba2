#include "ui/common/widgets/outline.h"

#include "platform/ui/painter.h"

#include <cmath>
#include <numbers>

DESCRIBE(Outline)
DESCRIBE(Radar, count)

/// Fills the shape with triangles between its middle and each two neighbouring corners.
void Outline::Paint(theme::Painter& painter)
{
    const layout::Rect box = Place();
    theme::Cutting cutting { { box.Middle() }, {} };
    const int count = int(corners.size());
    for (int i = 0; i < count; ++i) {
        cutting.points.push_back(glm::vec2(box.x, box.y) + corners[size_t(i)] * glm::vec2(box.w, box.h));
        cutting.triangles.insert(cutting.triangles.end(), { 0, i + 1, (i + 1) % count + 1 });
    }
    if (count > 2)
        painter.DrawPicture("ui/plainfill", box, tint, cutting);
}

void Radar::Values(const std::vector<float>& values)
{
    corners.clear();
    for (size_t i = 0; i < values.size(); ++i) {
        const float turn = 2 * std::numbers::pi_v<float> * float(i) / float(values.size());
        corners.push_back(.5f + .5f * std::clamp(values[i], 0.f, 1.f) * glm::vec2(std::sin(turn), -std::cos(turn)));
    }
}
