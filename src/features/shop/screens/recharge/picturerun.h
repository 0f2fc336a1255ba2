#pragma once

#include "platform/ui/widgets.h"

struct Base_charge_ads;

/// A picture of the carousel.
class PictureRunCell : public Box {
public:
    void SetData(const Base_charge_ads& row);

private:
    Ref<Image> img;
    Ref<Label> txtName;
};

/// A carousel of advertisements, which changes automatically or when the player drags it. A tap sends the index of the current one. After
/// the last picture comes the first; if there are only two, they move back and forth.
class PictureRun : public Box {
public:
    void SetData(std::vector<Ptr<Base_charge_ads>> pictures);
    int32_t Current() const { return current_; }

    Signal<int32_t> pick;

protected:
    bool TakesPress() const override { return !pictures_.empty(); }
    bool TakesDrag(glm::vec2 way) const override { return pictures_.size() > 1 && std::abs(way.x) >= std::abs(way.y); }
    void OnClick(const Touch&) override { pick(current_); }
    void OnUp(const Touch&) override;
    void OnDragBegin(const Touch&) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

private:
    void OnStart() override { Repeat(1, 1, "runTime"); }
    void runTime();
    /// Returns the index of the picture that is `step` places beside the current one, or -1 if there is none.
    int32_t Beside(int32_t step) const;
    void Move(int32_t step);
    void Arrive();
    void Redraw();
    void Place(float offset);

    std::vector<Ref<PictureRunCell>> pics; // the left, the current and the right picture
    std::vector<Ref<Widget>> tips; // a dot for each picture
    std::vector<Ptr<Base_charge_ads>> pictures_;
    int32_t current_ = 0, step_ = 0, seconds_ = 0;
    float offset_ = 0;
    bool isHeld_ = false, isMoving_ = false;
};
