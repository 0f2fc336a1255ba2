#pragma once

#include "platform/ui/list.h"

/// A list that a screen updates by a call. `<TableView id="tbView" cell="RankCell"/>` receives its rows with `Rows`, and each
/// cell shows its row itself. Screens that need access to the cells use the signals. `scrolled` is sent when it is scrolled.
class TableView : public List {
public:
    /// Updates the list. `startIndex` is the first visible row; -2 keeps the scroll position, -1 lets the rows slide in.
    void ReloadData(int32_t startIndex = -2);

    Signal<Ref<Cell>, int32_t> newCell; // a cell was created and has its first row
    Signal<Ref<Cell>, int32_t> updateCell; // a cell was filled with a row

    bool movable = true;

protected:
    bool TakesDrag(glm::vec2 way) const override { return movable && List::TakesDrag(way); }
    void Filled(Cell& cell) override;

private:
    std::vector<Ref<Cell>> known_;
};
