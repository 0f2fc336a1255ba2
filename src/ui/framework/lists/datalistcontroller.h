#pragma once

#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

/// What screens that are a list and parts of screens that are one have in common; `Base` is what they are besides.
template <class Base>
class TableOwner : public Base {
public:
    /// Draws the list anew, where it stands.
    virtual void Reload() { Show(-2); }
    virtual void ReloadToTop() { Show(0); }
    virtual void ReloadToTopWithAnimation() { Show(-1); }

    Ref<TableView> tbView;

protected:
    void OnCreate() override
    {
        Base::OnCreate();
        SetTableView();
    }
    virtual void SetTableView()
    {
        tbView->newCell.Add(*this, &TableOwner::OnNewCell);
        tbView->updateCell.Add(*this, &TableOwner::OnUpdateCell);
    }

    virtual std::vector<Any> Rows() const = 0;
    /// For what cells can't do alone: to listen to a new one, and to add to one that shows a row.
    virtual void OnNewCell(Ref<Cell>, int32_t) { }
    virtual void OnUpdateCell(Ref<Cell>, int32_t) { }

    void Show(int32_t startIndex)
    {
        if (!tbView)
            return;
        tbView->Rows(Rows());
        tbView->ReloadData(startIndex);
    }
};

/// A T for each row.
template <class T, class Base>
class DataRows : public TableOwner<Base> {
public:
    std::vector<typename Bound<T>::Type> dataList;

protected:
    std::vector<Any> Rows() const override { return std::vector<Any>(dataList.begin(), dataList.end()); }
};

/// A screen that is one list of T: it sets `dataList` and calls a reload. The template's `<TableView id="tbView"
/// cell="RankCell"/>` says what a row looks like; RankCell is a UIDataController<T>.
template <class T>
class DataListController : public DataRows<T, UIViewController<>> { };

/// The same for a part of a screen.
template <class T>
class TableViewList : public DataRows<T, Component> { };

/// With several cells side by side, as the table's `cols` says, or as many as fit.
template <class T>
class GridDataListController : public DataListController<T> {
public:
    int32_t columnNum() const { return std::max(1, this->tbView->cols); }
};
