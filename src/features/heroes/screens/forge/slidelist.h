#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// A hero whose card may result from the fusion. If the data is null, it is a random hero.
class ForgeSlideListCell : public UIDataController<Base_pet> {
public:
    int32_t Pid() const;

private:
    bool TakesPress() const override { return true; }
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<CommonCell> cell;
    Ref<Widget> obj;
};

/// A row of heroes that the player moves with a finger. The hero in the middle is chosen: `<ForgeSlideList id="targets"
/// centred="OnTarget"/>`.
class ForgeSlideList : public Box {
public:
    static constexpr int32_t Anybody = -1;

    /// Fills the list, and shows its middle. With `hasAnybody`, the first card stands for a random hero.
    void SetData(const std::vector<Ptr<Base_pet>>& heroes, bool hasAnybody);
    void ClearData() { SetData({}, /*hasAnybody=*/false); }
    /// Returns the id of the hero in the middle, or Anybody if that is the random card or the list is empty.
    int32_t SelectNumber() const;
    bool IsEmpty() const { return dataCells.empty(); }

    Signal<> centred;

private:
    bool TakesPress() const override { return true; }
    bool TakesDrag(glm::vec2 way) const override { return std::abs(way.x) >= std::abs(way.y); }
    void OnClickInside(Widget& clicked) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override;
    void OnFrame() override;
    void SetPos(int32_t index);

    std::vector<Ref<ForgeSlideListCell>> dataCells;
    Ref<Widget> img_select; // the frame around the card in the middle
    int32_t indexList = 0;
    float pointMove = 0; // position of the finger when the cards last moved
};
