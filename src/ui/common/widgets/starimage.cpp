#include "ui/common/widgets/starimage.h"

#include "data/base/rows.h"
#include "data/heroes/rows.h"
#include "platform/ui/painter.h"
#include "platform/world.h"

DESCRIBE(StarRow, Star, starSizeW, spStars, pops)
DESCRIBE(StarImage, Grow, alignment)
DESCRIBE(StarImageV2, Grow, StarNumBG, isShowBG)
DESCRIBE(Star5Comp2)

namespace {

constexpr float popTime = 0.45f, apart = 0.12f; // seconds

/// Returns the row for this level of growth, or null if the table lacks it.
Ptr<Base_grow> RowOf(int32_t level)
{
    for (const auto& row : Rows<Base_grow>().All())
        if (row->grow == level)
            return row;
    return nullptr;
}

}

void StarRow::Star(int32_t count)
{
    count = std::max(count, 0);
    if (count > star && pops) {
        old_ = star;
        popped_ = world.clock.RealNow();
    }
    star = count;
}

void StarRow::Step(int32_t step)
{
    const auto last = int32_t(theme::Current().RampOf(spStars.text).size()) - 1;
    step_ = std::clamp(step, 0, std::max(last, 0));
}

glm::vec2 StarRow::Content(float) { return Way() * float(Places()) * starSizeW + glm::vec2(Way().y, Way().x) * starSizeW; }

bool StarRow::Changed() { return std::exchange(seen_, Places()) != Places() || Widget::Changed(); }

layout::Rect StarRow::PlaceOf(int32_t index) const
{
    const glm::vec2 at = glm::vec2(Place().x, Place().y) + Way() * float(index) * starSizeW;
    return { at.x, at.y, starSizeW, starSizeW };
}

/// Returns the size of a star as a factor. New stars appear one after the other, and are large at first.
float StarRow::Growth(int32_t index) const
{
    if (popped_ < 0 || index < old_)
        return 1;
    const float share = (float(world.clock.RealNow() - popped_) - apart * float(index - old_)) / popTime;
    return share <= 0 ? 0 : share >= 1 ? 1 : 3 - 2 * Eased(Ease::BackOut, share);
}

void StarRow::Paint(theme::Painter& painter)
{
    const theme::Ramp colors = theme::Current().RampOf(spStars.text);
    for (int32_t i = 0; i < star; ++i) {
        const layout::Rect place = PlaceOf(i);
        const float growth = Growth(i);
        if (growth <= 0)
            continue;
        if (growth != 1)
            painter.Enter(place.Middle(), { .scale = glm::vec2(growth) });
        painter.DrawPicture("ui/tintstar", place, colors.at(size_t(step_)));
        if (growth != 1)
            painter.Leave();
    }
}

/// Draws dark places for this number of stars.
void StarRow::PaintSlots(theme::Painter& painter, int32_t count) const
{
    for (int32_t i = 0; i < count; ++i)
        painter.DrawPicture("ui/tintstar", PlaceOf(i), { 0.16f, 0.2f, 0.24f, 1 });
}

glm::vec2 StarImage::Way() const { return alignment == StarAlignment::Horizontal ? glm::vec2(1, 0) : glm::vec2(0, 1); }

void StarImage::Grow(int32_t level)
{
    grow = level;
    if (const auto row = RowOf(level)) {
        Step(row->phase - 1);
        Star(row->star);
    }
}

void StarImageV2::Grow(int32_t level)
{
    grow = level;
    if (const auto row = RowOf(level)) {
        Step(row->star_type - 1);
        Star(row->star);
    }
}

void StarImageV2::Paint(theme::Painter& painter)
{
    if (isShowBG) {
        painter.Enter({ 0, 0 }, { .alpha = isGrey_ ? 0.7f : 1 });
        PaintSlots(painter, starNumBG);
        painter.Leave();
    }
    StarRow::Paint(painter);
}
