#pragma once

#include <algorithm>
#include <functional>
#include <vector>

namespace Viz::PoolManage {

/// The cells or rows of one screen, used again at every rebuild. T names them: `PoolManage<Ptr<Row>>`, `PoolManage<Ref<Cell>>`.
template <class T>
class PoolManage {
public:
    using AddCell = std::function<T()>;
    explicit PoolManage(AddCell addCell)
        : addCell(std::move(addCell))
    {
    }

    T Pop()
    {
        std::erase_if(listUnUsed, [](const T& item) { return !item; }); // cells that somebody destroyed
        if (listUnUsed.empty())
            return listUsed.emplace_back(addCell());
        listUsed.push_back(listUnUsed.front());
        listUnUsed.erase(listUnUsed.begin());
        return listUsed.back();
    }
    /// Gives one back; a second time changes nothing.
    void Push(const T& item)
    {
        const T kept = item; // may stand in the list that it leaves
        if (std::ranges::find(listUnUsed, kept) != listUnUsed.end())
            return;
        std::erase(listUsed, kept);
        listUnUsed.push_back(kept);
    }
    /// Gives back all.
    void ToPool()
    {
        listUnUsed.insert(listUnUsed.end(), listUsed.begin(), listUsed.end());
        listUsed.clear();
    }

    /// The action may take and give back.
    void Each(bool isUse, const std::function<void(const T&)>& action) const
    {
        for (const T& item : std::vector(isUse ? listUsed : listUnUsed))
            action(item);
    }
    /// Any of them, a free one first.
    T GetData() const { return !listUnUsed.empty() ? listUnUsed.front() : !listUsed.empty() ? listUsed.front() : T(); }

private:
    std::vector<T> listUsed, listUnUsed;
    AddCell addCell;
};

}
