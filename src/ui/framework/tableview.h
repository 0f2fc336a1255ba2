#pragma once

#include "uiviewcontroller.h"

/// A long list whose screen asks for it to be drawn anew. `-2` keeps the place, `-1` slides in from the top, any other
/// number is the first row shown.
class TableView : public List {
public:
    void ReloadData(int32_t startIndex = -2);

    bool movable = true;

protected:
    bool TakesDrag(glm::vec2 way) const override { return movable && List::TakesDrag(way); }
};

/// A part of a screen that shows a list of T in its table view. The cells are UIDataController<T>.
template <class T>
class TableViewList : public Component {
public:
    void Reload() { Show(-2); }
    void ReloadToTop() { Show(0); }
    void ReloadToTopWithAnimation() { Show(-1); }

    std::vector<typename Bound<T>::Type> dataList;
    Ref<TableView> tbView;

private:
    void Show(int32_t startIndex)
    {
        tbView->Rows(dataList);
        tbView->ReloadData(startIndex);
    }
};
