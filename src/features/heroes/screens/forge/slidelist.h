#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// A hero who may come out of the furnace. Null stands for a random one.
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

/// A row of heroes that a finger turns. The one in the middle is chosen: `<ForgeSlideList id="targets" centred="OnTarget"/>`.
class ForgeSlideList : public Box {
public:
    static constexpr int32_t Anybody = -1;

    /// Begins in the middle. `hasAnybody` puts the random card before the heroes.
    void SetData(const std::vector<Ptr<Base_pet>>& heroes, bool hasAnybody);
    void ClearData() { SetData({}, false); }
    /// The id of the hero in the middle; Anybody for the random card, or without a row.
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
    Ref<Widget> img_select; // the frame around the middle
    int32_t indexList = 0;
    float pointMove = 0; // where the finger was at the last step
};
