/*
 * Converts the anchor's place on the screen into the coordinates of the menu's parent and sets the
 * menu beside it there.
 */
#include "ui/common/widgets/beside.h"

#include "platform/ui/widget.h"

void PutBeside(Widget& menu, const Ref<Widget>& anchor, bool isToTheRight)
{
    const auto sheet = menu.Parent();
    if (!anchor || !sheet)
        return;
    constexpr float border = 20;
    layout::Rect all = sheet->Place();
    for (Ref<Widget> above = sheet->Parent(); above && all.w < 1; above = above->Parent())
        all = above->Place(); // a view that is just opening has no size yet, so use the one around it
    const layout::Rect seen = anchor->OnScreen(), beside { seen.x - all.x, seen.y - all.y, seen.w, seen.h };
    const glm::vec2 size = menu.Wanted();
    menu.at = layout::Anchor::Read("top left");
    // The inner std::max keeps the upper limit from falling below `border`, which std::clamp
    // doesn't allow; a menu too wide for the sheet starts at 20.
    menu.x = std::clamp(isToTheRight ? beside.x + beside.w + 8 : beside.x - size.x - 8, border, std::max(border, all.w - size.x - border));
    menu.y = std::clamp(beside.y, border, std::max(border, all.h - size.y - border));
}
