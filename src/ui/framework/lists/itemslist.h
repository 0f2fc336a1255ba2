#pragma once

#include "ui/framework/cells/commoncell.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

// Awards side by side, and awards along a bar.

struct ItemsListVo {
    std::vector<std::string> awards; // "i_1001:5"
    bool hideNum = false; // in the cells
    bool formatNum = false; // no number below them
};

/// One award with its number below.
class ItemListCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<CommonCell> cell;
    Ref<Label> txt_num;
};

/// A strip of awards that can be scrolled.
class ItemsList : public TableView {
public:
    void SetData(ItemsListVo vo) { vo_ = std::move(vo); }
    void UpdateList(int32_t startIndex = -2);
    const ItemsListVo& Vo() const { return vo_; }

private:
    ItemsListVo vo_;
};

/// One box along a bar: the number that opens it, what is in it, and the character that says what became of it.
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

/// A bar with boxes along it at equal steps, the last at its end. The screen moves the bar.
class newSliderBoxsController : public Box {
public:
    /// Each box is "100#i_1001:5", and has a character of `status`.
    void SetData(const std::vector<std::string>& boxes, const std::string& status);

    Ref<Bar> Slider;
    /// Which box was clicked. When nobody listens, its prize tells about itself.
    Signal<int32_t> OnClickCallback;

private:
    void PutAt(newSliderBoxsCell& box, float share) const;

    std::vector<Ref<newSliderBoxsCell>> listCell;
};

struct WishCellMatrialVo {
    std::string costData; // "i_1001:10"
};

/// What a wish costs of one material: "12/10", with what is missing in red.
class WishCellMatrial : public UIDataController<WishCellMatrialVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txt_num;
};
