#pragma once

#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The common base of screens, and parts of screens, that consist of a list. `Base` is their other base class.
template <class Base>
class TableOwner : public Base {
public:
    /// Updates the list and keeps its scroll position.
    virtual void Reload() { Show(-2); } // -2 keeps the scroll position
    virtual void ReloadToTop() { Show(0); }
    virtual void ReloadToTopWithAnimation() { Show(-1); } // -1 lets the rows slide in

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
    /// Callbacks for subclasses: a cell was created; a cell was filled with a row.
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

/// A list with a record T for each row.
template <class T, class Base>
class DataRows : public TableOwner<Base> {
public:
    std::vector<typename Bound<T>::Type> dataList;

protected:
    std::vector<Any> Rows() const override { return std::vector<Any>(dataList.begin(), dataList.end()); }
};

/// A screen that consists of a list of T. It sets `dataList` and calls Reload. The template's `<TableView id="tbView"
/// cell="RankCell"/>` names the template for a row; RankCell is a UIDataController<T>.
template <class T>
class DataListController : public DataRows<T, UIViewController<>> { };

/// A part of a screen that consists of a list of T.
template <class T>
class TableViewList : public DataRows<T, Component> { };

/// A screen with a grid of T. The number of columns is the table's `cols`, or as many as fit.
template <class T>
class GridDataListController : public DataListController<T> {
public:
    int32_t columnNum() const { return std::max(1, this->tbView->cols); }
};
