#include "tableview.h"

DESCRIBE(TableView, movable)

void TableView::ReloadData(int32_t startIndex)
{
    Refresh();
    if (startIndex >= 0)
        ScrollToRow(startIndex);
    else if (startIndex == -1)
        Offset(-0.25f * Room());
}
