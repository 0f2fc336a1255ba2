#pragma once

#include <algorithm>
#include <functional>
#include <vector>

namespace Viz::PoolManage {

/// Reuses the cells or rows of one screen whenever its list is built again. T is a pointer to them: `PoolManage<Ptr<Row>>` or
/// `PoolManage<Ref<Cell>>`.
template <class T>
class PoolManage {
public:
    using AddCell = std::function<T()>;
    explicit PoolManage(AddCell addCell)
        : addCell(std::move(addCell))
    {
    }

    /// Returns an unused cell, or creates one if there is none.
    T Pop()
    {
        std::erase_if(listUnUsed, [](const T& item) { return !item; }); // cells that were destroyed in the meantime
        if (listUnUsed.empty())
            return listUsed.emplace_back(addCell());
        listUsed.push_back(listUnUsed.front());
        listUnUsed.erase(listUnUsed.begin());
        return listUsed.back();
    }
    /// Returns a cell to the pool. Does nothing if it is already there.
    void Push(const T& item)
    {
        const T kept = item; // a copy, because `item` may refer to an entry of the list that changes
        if (std::ranges::find(listUnUsed, kept) != listUnUsed.end())
            return;
        std::erase(listUsed, kept);
        listUnUsed.push_back(kept);
    }
    /// Returns all cells to the pool.
    void ToPool()
    {
        listUnUsed.insert(listUnUsed.end(), listUsed.begin(), listUsed.end());
        listUsed.clear();
    }

    /// Calls the function for all used or all unused cells. It may take cells from the pool and return them.
    void Each(bool isUse, const std::function<void(const T&)>& action) const
    {
        for (const T& item : std::vector(isUse ? listUsed : listUnUsed))
            action(item);
    }
    /// Returns any cell, if possible an unused one; null if there is none.
    T GetData() const { return !listUnUsed.empty() ? listUnUsed.front() : !listUsed.empty() ? listUsed.front() : T(); }

private:
    std::vector<T> listUsed, listUnUsed;
    AddCell addCell;
};

}
