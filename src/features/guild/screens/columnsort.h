#pragma once

#include "platform/ui/widgets.h"

#include <algorithm>

/// Sorts the rows of a list by its columns. A column is sorted downwards first, and the other way each time it is pressed again. An
/// arrow shows which one it was.
class ColumnSort {
public:
    template <class Rows, class Key>
    void Sort(Rows& rows, int32_t column, const std::vector<Ref<Image>>& arrows, Key key)
    {
        const bool isUp = isUp_.at(size_t(column));
        Reset(arrows, column);
        isUp_[size_t(column)] = !isUp;
        column_ = column;
        SortAgain(rows, key);
        if (size_t(column) < arrows.size()) {
            arrows[size_t(column)]->Shown(true);
            arrows[size_t(column)]->turn = isUp ? 180 : 0;
        }
    }
    /// Puts rows that were read anew into the order that the arrow shows.
    template <class Rows, class Key>
    void SortAgain(Rows& rows, Key key) const
    {
        if (column_ < 0)
            return;
        const bool isUp = !isUp_[size_t(column_)];
        std::ranges::stable_sort(rows, [&](const auto& a, const auto& b) { return isUp ? key(*a) < key(*b) : key(*a) > key(*b); });
    }
    int32_t Column() const { return column_; }
    /// Hides all arrows. Every column but `besides` begins downwards again.
    void Reset(const std::vector<Ref<Image>>& arrows, int32_t besides = -1)
    {
        for (const auto& arrow : arrows)
            arrow->Shown(false);
        if (besides < 0) {
            isUp_ = {};
            column_ = -1;
        }
    }

private:
    std::array<bool, 6> isUp_ {}; // the way that the next press sorts each column
    int32_t column_ = -1; // that the rows are sorted by
};
