#pragma once

#include "platform/ui/widgets.h"

#include <algorithm>

/// Sorts the rows of a list by a column, and marks the column with an arrow. The first press on a column sorts in descending order. Each
/// further press on it reverses the order, even if other columns were pressed in between.
class ColumnSort {
public:
    template <class Rows, class Key>
    void Sort(Rows& rows, int32_t column, const std::vector<Ref<Image>>& arrows, Key key)
    {
        const bool isUp = isUp_.at(size_t(column));
        HideAll(arrows);
        isUp_[size_t(column)] = !isUp;
        column_ = column;
        SortAgain(rows, key);
        if (size_t(column) < arrows.size()) {
            arrows[size_t(column)]->Shown(true);
            arrows[size_t(column)]->turn = isUp ? 180 : 0;
        }
    }
    /// Sorts rows that were loaded again by the same column as before.
    template <class Rows, class Key>
    void SortAgain(Rows& rows, Key key) const
    {
        if (column_ < 0)
            return;
        const bool isUp = !isUp_[size_t(column_)];
        std::ranges::stable_sort(rows, [&](const auto& a, const auto& b) { return isUp ? key(*a) < key(*b) : key(*a) > key(*b); });
    }
    int32_t Column() const { return column_; }
    /// Hides the arrow and forgets the sorting: the next press on any column sorts downwards.
    void Reset(const std::vector<Ref<Image>>& arrows)
    {
        HideAll(arrows);
        isUp_ = {};
        column_ = -1;
    }

private:
    static void HideAll(const std::vector<Ref<Image>>& arrows)
    {
        for (const auto& arrow : arrows)
            arrow->Shown(false);
    }

    std::array<bool, 6> isUp_ {}; // for each column: whether the next press sorts upwards
    int32_t column_ = -1; // the column by which the rows are sorted, or -1
};
