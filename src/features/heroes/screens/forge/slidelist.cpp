/*
 * Keeps a row of hero cards of which the one at indexList is chosen. SetData, a click and a drag
 * all go through SetPos, which clamps the index, restyles the cards and fires centred. SetPos
 * doesn't move the cards sideways; OnFrame lets them glide to their places around the chosen one.
 * SelectNumber can therefore already return the new hero while the row is still moving.
 */
#include "features/heroes/screens/forge/slidelist.h"

#include "data/heroes/rows.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(ForgeSlideListCell, cell, obj)
DESCRIBE(ForgeSlideList, img_select, centred)

int32_t ForgeSlideListCell::Pid() const { return data ? data->id : ForgeSlideList::Anybody; }

void ForgeSlideListCell::UpdateUI()
{
    cell->Shown(true);
    cell->Data(New<CommonCellData>(data));
    obj->Shown(false);
}

void ForgeSlideListCell::UpdateUINull()
{
    cell->Shown(false);
    obj->Shown(true);
}

void ForgeSlideList::SetData(const std::vector<Ptr<Base_pet>>& heroes, bool hasAnybody)
{
    for (const auto& each : dataCells)
        each->object->Destroy(When::Now);
    dataCells.clear();
    const auto add = [this](const Ptr<Base_pet>& hero) {
        dataCells.push_back(templates.Make<ForgeSlideListCell>("ForgeSlideListCell", *this));
        dataCells.back()->Data(hero);
    };
    if (hasAnybody)
        add(nullptr);
    std::ranges::for_each(heroes, add);
    img_select->Shown(!dataCells.empty());
    // The random card isn't counted here. Five heroes alone start at index 2, the third hero; with
    // the random card in front, index 2 is the second hero.
    SetPos(int32_t(heroes.size()) / 2);
}

int32_t ForgeSlideList::SelectNumber() const { return dataCells.empty() ? Anybody : dataCells.at(size_t(indexList))->Pid(); }

/// Moves a card to the middle. The others are drawn behind it, smaller and more transparent.
void ForgeSlideList::SetPos(int32_t index)
{
    // The inner max keeps the upper bound at 0 for an empty list, since std::clamp must not get a
    // bound below the lower one.
    indexList = std::clamp(index, 0, std::max(0, int32_t(dataCells.size()) - 1));
    for (int32_t i = 0; i < int32_t(dataCells.size()); ++i) {
        const int32_t away = std::abs(i - indexList);
        dataCells[i]->scale = glm::vec2(away == 0 ? 1 : away == 1 ? .8f : .7f);
        dataCells[i]->alpha = away == 0 ? 1 : away == 1 ? .5f : .35f;
    }
    // The order matters: the chosen card goes on top of the other cards, then the frame on top of
    // that card.
    if (!dataCells.empty())
        dataCells[indexList]->transform->Index(Kids().size() - 1);
    img_select->transform->Index(Kids().size() - 1);
    centred();
}

void ForgeSlideList::OnFrame()
{
    constexpr float offset = 110, speed = 20; // offset: distance between two cards; speed: how fast they move to their places
    // The cap at 1 prevents overshooting in a long frame. A Delta of .02 covers 40% of the
    // remaining way, and .05 or more covers all of it.
    const float share = std::min(1.f, speed * world.clock.Delta());
    for (int32_t i = 0; i < int32_t(dataCells.size()); ++i)
        dataCells[i]->shift.x += (offset * float(i - indexList) - dataCells[i]->shift.x) * share;
}

void ForgeSlideList::OnClickInside(Widget& clicked)
{
    const auto card = std::ranges::find_if(dataCells, [&](const auto& each) { return each.Get() == &clicked; });
    if (card != dataCells.end())
        SetPos(int32_t(card - dataCells.begin()));
}

void ForgeSlideList::OnDragBegin(const Touch& touch)
{
    pointMove = touch.at.x;
    img_select->Shown(false);
}

/// Moves the row by one card each time that the finger has moved far enough.
void ForgeSlideList::OnDrag(const Touch& touch)
{
    constexpr float step = 25; // distance of the finger for one card
    // Positive when the finger moves left: from x 100 to 70 gives 30, which is above the step, so
    // the next card is chosen.
    const float moved = pointMove - touch.at.x;
    if (std::abs(moved) <= step)
        return;
    const int32_t way = moved > 0 ? 1 : -1;
    SetPos(indexList + way);
    pointMove = touch.at.x - step * float(way);
}

void ForgeSlideList::OnDragEnd(const Touch&) { img_select->Shown(!dataCells.empty()); }
