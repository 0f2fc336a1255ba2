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
        std::ranges::stable_sort(rows, [&](const auto& a, const auto& b) { return isUp ? key(*a) < key(*b) : key(*a) > key(*b); });
        Reset(arrows, column);
        isUp_[size_t(column)] = !isUp;
        if (size_t(column) < arrows.size()) {
            arrows[size_t(column)]->Shown(true);
            arrows[size_t(column)]->turn = isUp ? 180 : 0;
        }
    }
    /// Hides all arrows. Every column but `besides` begins downwards again.
    void Reset(const std::vector<Ref<Image>>& arrows, int32_t besides = -1)
    {
        for (const auto& arrow : arrows)
            arrow->Shown(false);
        if (besides < 0)
            isUp_ = {};
    }

private:
    std::array<bool, 6> isUp_ {};
};
