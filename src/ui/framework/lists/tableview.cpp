#include "ui/framework/lists/tableview.h"

DESCRIBE(TableView, movable)

void TableView::ReloadData(int32_t startIndex)
{
    Refresh();
    if (startIndex >= -1) // -2 keeps the position, and with -1 the rows slide in
        BeginAt(startIndex < 0 ? startIndex : startIndex * std::max(1, cols));
}

void TableView::Filled(Cell& cell)
{
    const int32_t row = cell.row;
    if (std::ranges::find(known_, Ref<Cell>(cell)) == known_.end()) {
        known_.emplace_back(cell);
        newCell(cell, row);
    }
    updateCell(cell, row);
}
