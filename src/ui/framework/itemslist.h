#pragma once

#include "commoncell.h"
#include "tableview.h"

// Awards side by side, and awards along a bar.

struct ItemsListVo {
    std::vector<std::string> awards; // "i_1001:5"
    bool hideNum = false;            // in the cells
    bool formatNum = false;          // no number below them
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

/// A bar with boxes along it at equal steps, the last at its end. Each is "100#i_1001:5": when it is reached, and what is in
/// it. The screen is told which one is clicked.
class newSliderBoxsController : public Box {
public:
    /// One character for each box says what became of it; "2" was opened.
    void SetData(const std::vector<std::string>& boxes, const std::string& status, float reached = 0);

    Signal<int32_t> OnClickCallback;

private:
    void OnClickBox(int32_t index) { OnClickCallback(index); }

    Ref<Bar> Slider;
    std::vector<Ref<GameObject>> listCell;
};

class newSliderBoxsCell : public Column {
public:
    void SetData(const std::string& number, const std::string& award, bool isOpened);
    Ref<CommonCell> cell;

private:
    Ref<Label> txt_number;
};

/// What a wish costs of one material: "12/10", with what is missing in red.
class WishCellMatrial : public Cell {
public:
    void Show(const Any& costData) override;

private:
    Ref<CommonCell> cell;
    Ref<Label> txt_num;
};
