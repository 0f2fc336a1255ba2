#pragma once

#include "ui/framework/cells/commoncell.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

// Lists of awards, and awards along a progress bar.

struct ItemsListVo {
    std::vector<std::string> awards; // award texts, such as "i_1001:5"
    bool hideNum = false; // hides the number in the cells
    bool formatNum = false; // hides the number below them
};

/// Shows one award with its number below.
class ItemListCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<CommonCell> cell;
    Ref<Label> txt_num;
};

/// A scrollable row of awards.
class ItemsList : public TableView {
public:
    void SetData(ItemsListVo vo) { vo_ = std::move(vo); }
    void UpdateList(int32_t startIndex = -2);
    const ItemsListVo& Vo() const { return vo_; }

private:
    ItemsListVo vo_;
};

/// One box on a progress bar: the value at which it opens, its content, and a character for its state.
struct SliderBoxsCellVo {
    std::string number, award;
    char statu = '0';

    static constexpr char Opened = '2';
};

class newSliderBoxsCell : public Column {
public:
    void SetData(const SliderBoxsCellVo& vo);
    Ref<CommonCell> cell;

private:
    Ref<Label> txt_number;
};

/// A progress bar with boxes at equal distances, the last one at its end. The screen sets the progress.
class newSliderBoxsController : public Box {
public:
    /// Sets the boxes, each as "100#i_1001:5", and their states, one character of `status` for each.
    void SetData(const std::vector<std::string>& boxes, const std::string& status);

    Ref<Bar> Slider;
    /// Sent with the index of the clicked box. Without a handler, a click opens the tip for its award.
    Signal<int32_t> OnClickCallback;

private:
    void PutAt(newSliderBoxsCell& box, float share) const;

    std::vector<Ref<newSliderBoxsCell>> listCell;
};

struct WishCellMatrialVo {
    std::string costData; // an award text, such as "i_1001:10"
};

/// Shows how much of a material the player has and needs for a wish: "12/10", in red if it isn't enough.
class WishCellMatrial : public UIDataController<WishCellMatrialVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txt_num;
};
