#pragma once

#include "commoncell.h"
#include "tableview.h"

/// A screen that is one list of T: it sets `dataList` and calls a reload. The template's `<TableView id="tbView"
/// cell="RankCell"/>` says what a row looks like; with `cols` it is a grid.
template <class T>
class DataListController : public UIViewController<> {
public:
    void Reload() { Show(-2); }
    void ReloadToTop() { Show(0); }
    void ReloadToTopWithAnimation() { Show(-1); }

    std::vector<typename Bound<T>::Type> dataList;
    Ref<TableView> tbView;

private:
    void Show(int32_t startIndex)
    {
        if (!tbView)
            return;
        tbView->Rows(dataList);
        tbView->ReloadData(startIndex);
    }
};

/// A cell that shows its T as an item, with a mark of the screen's own over it. A click is for the screen, not for the tip.
template <class T>
class DressUpComCell : public UIDataController<T> {
public:
    void SetMark(bool mark) { objMark->Shown(mark); }
    bool IsMark() const { return objMark->object->Active(); }
    void SetGrey(bool grey) { comCell->setGrey(grey, true); }

protected:
    void UpdateUI() override
    {
        if (!comCell) {
            comCell = CommonCell::Create(*this);
            comCell->transform->Index(0);
            comCell->onPointerClick = [cell = Ref<DressUpComCell>(*this)](Ref<CommonCell>) {
                if (cell)
                    cell->OnClickCommonCell();
            };
        }
        comCell->Data(New<CommonCellData>(this->data));
    }
    virtual void OnClickCommonCell() { }

    Ref<Widget> objMark;
    Ref<CommonCell> comCell;
};
