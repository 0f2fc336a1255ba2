/*
 * Shows heroes as portraits with one of them selected, and leaves the decision about a new
 * selection to the screen. A click on a portrait or on a button for a neighbour emits
 * SelectHeadEvent; current_ and the highlight move when SetCurrSelect is called.
 */
#include "ui/common/heroes/headlist.h"

#include "data/heroes/records.h"
#include "platform/world.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(HeroPetHeadCell, cell, stars, selectObj)
DESCRIBE(HeroPetHeadList, SelectHeadEvent, OnClickShowOrClose)

void HeroPetHeadCell::Show(const Any& given)
{
    const auto hero = given.Record<User_pet>();
    const auto head = New<CommonCellData>(given);
    head->hideLv = true;
    cell->Data(head);
    stars->Grow(hero->grow);
    selectObj->Shown(isChosen);
}

void HeroPetHeadList::OnCreate() { pick.Add(*this, &HeroPetHeadList::OnPick); }

void HeroPetHeadList::SetData(const Ptr<User_pet>& select, std::vector<Ptr<User_pet>> heroes)
{
    heroes_ = std::move(heroes);
    Rows(heroes_);
    SetCurrSelect(select);
}

void HeroPetHeadList::SetCurrSelect(const Ptr<User_pet>& select)
{
    // Compares ids, so another record of the same hero is found too. Null or a hero outside the
    // list gives -1, which means no selection.
    const auto found = std::ranges::find_if(heroes_, [&](const auto& each) { return select && each->pid == select->pid; });
    current_ = found == heroes_.end() ? -1 : int32_t(found - heroes_.begin());
    Chosen(current_);
    if (current_ >= 0)
        ScrollToRow(current_);
}

void HeroPetHeadList::OnPick(int32_t row)
{
    if (row == current_)
        return;
    Chosen(current_); // the old selection stays until the screen calls SetCurrSelect
    SelectHeadEvent(heroes_.at(row));
}

bool HeroPetHeadList::HasNext(bool isLeft) const
{
    // The ends don't wrap around: of five heroes, row 4 has no next one. Without a selection both
    // directions are false, which keeps the index in OnClick_L_R within range.
    return current_ >= 0 && (isLeft ? current_ > 0 : current_ + 1 < int32_t(heroes_.size()));
}

void HeroPetHeadList::OnClick_L_R(bool isLeft)
{
    if (HasNext(isLeft))
        SelectHeadEvent(heroes_[current_ + (isLeft ? -1 : 1)]);
}

void HeroPetHeadList::OnClickShowOrClose()
{
    // Ignores clicks until the slide has ended.
    if (std::exchange(isTween_, true))
        return;
    isOut_ = !isOut_;
    touch = isOut_ ? Touchable::On : Touchable::Off;
    // At x 20 with a width of 100 the shift is -120, which puts the right edge at 0.
    const glm::vec2 away { isOut_ ? 0 : -Place().x - Place().w, 0 };
    world.tweens.To(*this, &Widget::shift, away, .5).With(Ease::QuadOut).Then(*this, [this] { isTween_ = false; });
    world.tweens.To(*this, &Widget::alpha, isOut_ ? 1.f : 0.f, .5);
}
