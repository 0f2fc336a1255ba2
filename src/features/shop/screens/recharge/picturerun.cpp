#include "features/shop/screens/recharge/picturerun.h"

#include "data/shop/rows.h"
#include "platform/world.h"

DESCRIBE(PictureRunCell, img, txtName)
DESCRIBE(PictureRun, pics, tips, pick, runTime)

namespace {

constexpr float swipe = 40; // how far the player must drag to change the picture
constexpr double moveSeconds = 0.3;

}

void PictureRunCell::SetData(const Base_charge_ads& row)
{
    img->src = "icon/chargepic/" + row.pic;
    txtName->text = row.name;
}

void PictureRun::SetData(std::vector<Ptr<Base_charge_ads>> pictures)
{
    pictures_ = std::move(pictures);
    current_ = seconds_ = 0;
    Redraw();
}

int32_t PictureRun::Beside(int32_t step) const
{
    const auto count = int32_t(pictures_.size());
    if (count > 2)
        return (current_ + step + count) % count;
    return current_ + step < count ? current_ + step : -1;
}

/// Shows the current picture between its neighbours, and marks its dot.
void PictureRun::Redraw()
{
    for (int32_t i = 0; i < std::ssize(pics); ++i) {
        if (const int32_t picture = Beside(i - 1); picture >= 0)
            pics[i]->SetData(*pictures_[picture]);
    }
    for (int32_t i = 0; i < std::ssize(tips); ++i) {
        tips[i]->Shown(pictures_.size() > 1 && i < std::ssize(pictures_));
        tips[i]->alpha = i == current_ ? 1 : 0.3f;
    }
    Place(0);
}

/// Moves the pictures. The neighbours of the current one are hidden unless it is moving.
void PictureRun::Place(float offset)
{
    offset_ = offset;
    for (int32_t i = 0; i < std::ssize(pics); ++i) {
        pics[i]->Shown(Beside(i - 1) >= 0 && (i == 1 || offset != 0));
        pics[i]->shift.x = float(i - 1) * Widget::Place().w + offset;
    }
}

/// Called each second: shows the next picture when the time of the current one is over.
void PictureRun::runTime()
{
    if (IsPressed() || isMoving_ || pictures_.size() < 2 || ++seconds_ != pictures_[current_]->time)
        return;
    Move(Beside(1) >= 0 ? 1 : -1);
}

void PictureRun::OnUp(const Touch&) { seconds_ = 0; }

void PictureRun::OnDragBegin(const Touch&) { isHeld_ = !isMoving_; }

void PictureRun::OnDrag(const Touch& touch)
{
    const float half = Widget::Place().w / 2;
    if (isHeld_)
        Place(std::clamp(touch.at.x - touch.start.x, -half, half));
}

void PictureRun::OnDragEnd(const Touch& touch)
{
    if (!std::exchange(isHeld_, false))
        return;
    const float moved = touch.at.x - touch.start.x;
    Move(moved >= swipe && Beside(-1) >= 0 ? -1 : moved <= -swipe && Beside(1) >= 0 ? 1 : 0);
}

/// Moves to the picture on the left (-1) or on the right (1), or back to the current one (0).
void PictureRun::Move(int32_t step)
{
    seconds_ = 0;
    step_ = step;
    isMoving_ = true;
    world.tweens.Value(*this, offset_, -float(step) * Widget::Place().w, moveSeconds, [this](float offset) { Place(offset); })
        .Then(*this, &PictureRun::Arrive);
}

void PictureRun::Arrive()
{
    isMoving_ = false;
    current_ = std::max(0, Beside(step_));
    Redraw();
}
