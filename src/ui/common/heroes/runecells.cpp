/*
 * Draws a hero's six rune slots in one widget. Show works out a picture and a state for each slot
 * and stores them, so Has and Paint need no access to the hero. After a change to the hero's
 * runes, Show has to be called again.
 */
#include "ui/common/heroes/runecells.h"

#include "data/base/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "platform/ui/painter.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

DESCRIBE(RuneCells)

void RuneCells::Show(const User_pet& hero)
{
    const auto grow = hero.BGrow();
    color_ = theme::Color::Read(fmt::format("q{}", grow ? std::clamp(grow->star_type, 0, 5) : 0));
    for (int32_t i = 0; i < slots; ++i) {
        // The hero's list may be shorter than six; the slots beyond its end count as empty.
        const auto rune = i < std::ssize(hero.rune) ? Rows<Base_rune>().Find(values::ParseInt(hero.rune[i])) : nullptr;
        slots_[i] = { rune ? "icon/rune/" + rune->urlPic : "",
            rune || !hero.IsPlayer() ? PetPort::RuneSlot::Nothing : PetPort::RuneSlotOf(hero, i) };
    }
}

bool RuneCells::Has(PetPort::RuneSlot state) const
{
    return std::ranges::any_of(slots_, [state](const Slot& slot) { return slot.state == state; });
}

void RuneCells::Paint(theme::Painter& painter)
{
    const theme::Color dark { .1f, .13f, .2f, .8f };
    for (int32_t i = 0; i < slots; ++i) {
        // Each slot starts 16 below the one before (13 plus a gap of 3), so the third begins at
        // 32.
        const layout::Rect place { Place().x, Place().y + float(i) * (size + apart), size, size };
        painter.DrawPicture("ui/starpart", place, slots_[i].picture.empty() ? dark : color_);
        if (!slots_[i].picture.empty())
            painter.DrawPicture(slots_[i].picture, { place.x + 1, place.y + 1, size - 2, size - 2 });
        // Drawn last, so that the sign lies on top of the slot.
        if (slots_[i].state != PetPort::RuneSlot::Nothing)
            painter.DrawPicture(slots_[i].state == PetPort::RuneSlot::CanWear ? "ui/plus" : "ui/next", place);
    }
}
