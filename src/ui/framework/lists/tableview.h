#pragma once

#include "platform/ui/list.h"

/// A long list that a screen draws anew by a call. `<TableView id="tbView" cell="RankCell"/>` gets its rows with `Rows`,
/// and each cell shows one by itself; a screen that has more to do with its cells hears of them here. `scrolled` tells when
/// it moves.
class TableView : public List {
public:
    /// `-2` keeps the place, `-1` slides in from the top, any other number is the line that shows first.
    void ReloadData(int32_t startIndex = -2);

    Signal<Ref<Cell>, int32_t> newCell; // once for each, with its first row
    Signal<Ref<Cell>, int32_t> updateCell; // whenever a cell has come to show a row

    bool movable = true;

protected:
    bool TakesDrag(glm::vec2 way) const override { return movable && List::TakesDrag(way); }
    void Filled(Cell& cell) override;

private:
    std::vector<Ref<Cell>> known_;
};
