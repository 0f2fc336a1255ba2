#include "ui/framework/views/layoutmiddle.h"

DESCRIBE(LayoutMiddle, interval, offset, typeLayout)

/// Arranges the visible children at equal distances from centre to centre.
void LayoutMiddle::Placed()
{
    std::vector<Widget*> shown = Kids();
    std::erase_if(shown, [](const Widget* kid) { return !kid->object->Active(); });
    for (size_t i = 0; i < shown.size(); ++i) {
        const float along = interval * (float(i) - float(shown.size() - 1) / 2);
        const glm::vec2 up = typeLayout == TypeLayout::Horizontal ? glm::vec2(along, offset) : glm::vec2(offset, along);
        const glm::vec2 size = Measure(*shown[i], Place().w), at = Place().Middle() + glm::vec2(up.x, -up.y) - size / 2.f;
        Arrange(*shown[i], { at.x, at.y, size.x, size.y });
    }
}
