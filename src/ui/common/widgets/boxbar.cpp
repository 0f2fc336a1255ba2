/*
 * Turns awards, numbers of points and states into boxes along a bar. Each overload of SetData
 * hands its data to the next, from texts to lists to BoxOfBar, and the last one fills the cells
 * and the bar. Placed then spreads the cells by the same `whole_` that scales the bar. A click
 * runs through the controller's Press to that of the cell, which decides between the callback and
 * the tip.
 */
#include "ui/common/widgets/boxbar.h"

#include "data/texts/language.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/awards/tipawardbox.h"

#include <cmath>

DESCRIBE(SliderBoxsController, OnClickCallback, templetCell, Press)
DESCRIBE(SliderBoxsCell, imgIcon, mark, fxOpens, txtNum)

/// Creates the bar below the boxes.
void SliderBoxsController::OnCreate()
{
    bar_ = AddChild<Bar>("bar");
    bar_->frame = "well";
    bar_->fill = "barexp";
    bar_->pad = { 3, 3, 3, 3 };
    bar_->h = 20;
    pad.right = 31; // half the width of the last box
}

void SliderBoxsController::SetData(const std::string& awards, const std::string& conditionsNum, const std::string& status, int32_t curNum)
{
    SetData(values::Split(awards, '|'), values::Split(conditionsNum, ','), values::Split(status, ','), curNum);
}

void SliderBoxsController::SetData(const std::vector<std::string>& awards, const std::vector<std::string>& conditionsNum,
    const std::vector<std::string>& status, int32_t curNum)
{
    std::vector<BoxOfBar> boxes;
    for (size_t i = 0; i < std::min({ awards.size(), conditionsNum.size(), status.size() }); ++i)
        boxes.push_back({ awards[i], values::ParseInt(conditionsNum[i]), BoxOfBar::State(values::ParseInt(status[i])), "" });
    SetData(std::move(boxes), curNum);
}

void SliderBoxsController::SetData(std::vector<BoxOfBar> boxes, int32_t curNum, int32_t whole)
{
    Shown(true);
    boxes_ = std::move(boxes);
    // Cells are only added. If there are fewer boxes than before, the surplus cells are hidden
    // below and used again later.
    while (cells_.size() < boxes_.size()) {
        const auto cell = templates.Make<SliderBoxsCell>(templetCell, *this);
        // The index can be bound once, since a cell keeps its position in `cells_`.
        cell->click.Bind(*this, "Press", { int32_t(cells_.size()) });
        cells_.push_back(cell);
    }
    for (size_t i = 0; i < cells_.size(); ++i) {
        cells_[i]->Shown(i < boxes_.size());
        if (i < boxes_.size())
            cells_[i]->SetContent(boxes_[i], curNum);
    }
    // The bar never ends before the last box: if that needs 30 points, a `whole` of 0 or 20 gives
    // 30, and 15 points fill half.
    whole_ = std::max(whole, boxes_.empty() ? 0 : boxes_.back().number);
    bar_->value = whole_ > 0 ? std::min(float(curNum) / float(whole_), 1.f) : 0;
}

/// Moves each box to the place where the bar reaches its number of points.
void SliderBoxsController::Placed()
{
    const float room = Place().w - pad.left - pad.right;
    for (size_t i = 0; i < std::min(boxes_.size(), cells_.size()); ++i) {
        const float share = whole_ > 0 ? float(boxes_[i].number) / float(whole_) : 1;
        SliderBoxsCell& cell = *cells_[i];
        // With a room of 600, a box at 10 of 30 points and 60 wide is shifted by 200 - 30 = 170,
        // so its middle marks the spot.
        cell.shift.x = room * share - cell.Place().w / 2;
    }
}

void SliderBoxsController::Press(int32_t index)
{
    if (cells_.at(size_t(index))->Press())
        OnClickCallback(index);
}

void SliderBoxsCell::SetContent(const BoxOfBar& box, int32_t curNum)
{
    box_ = box;
    curNum_ = curNum;
    isRattling_ = box.state == BoxOfBar::State::Claimable;
    const bool isClaimed = box.state == BoxOfBar::State::Claimed;
    txtNum->text = std::to_string(box.number) + box.unit;
    fxOpens->Shown(isRattling_);
    mark->Shown(isClaimed);
    imgIcon->grey = isClaimed;
    dot = isRattling_;
}

bool SliderBoxsCell::Press()
{
    // The state alone isn't enough, as `curNum_` must also have reached the box's number.
    if (IsClaimable())
        return true;
    TipAwardBox::Show(box_.award, box_.info.empty() ? M::Language::DebugGet(153) : box_.info); // "In this chest"
    return false;
}

/// Shakes a box now and then while it can be claimed.
void SliderBoxsCell::OnFrame()
{
    constexpr double pause = 1.6, rattle = 0.5;
    const double at = std::fmod(world.clock.RealNow(), pause);
    // Outside the first 0.5 of each 1.6 seconds the angle is 0, so a box doesn't stay tilted.
    imgIcon->turn = isRattling_ && at < rattle ? float(7 * std::sin(at * 50)) : 0;
}
