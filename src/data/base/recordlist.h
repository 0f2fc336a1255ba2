#pragma once

#include "data/base/record.h"

#include <algorithm>
#include <unordered_map>

/// Calls `use` with each row of a server's reply: `rows` is one object, an array of them, or null for none. A row that causes an exception
/// is logged and skipped.
template <class Use>
void ForEachRow(const json::value& rows, Use&& use)
{
    const auto useRow = [&](const json::value& row) {
        try {
            use(RowOf(row));
        } catch (...) {
            ReportRow(row);
        }
    };
    if (const json::array* list = rows.if_array())
        std::ranges::for_each(*list, useRow);
    else if (!rows.is_null())
        useRow(rows);
}

/// The records of one kind in the order in which they arrived, identified by one member. A row with a known id refreshes the existing
/// record, so whoever holds a pointer to it sees the new values.
template <class T, class Id = int32_t>
class RecordList {
public:
    explicit RecordList(Id T::* id = &T::id)
        : id_(id)
    {
    }

    struct Loaded {
        Ptr<T> record;
        bool isNew;
    };
    /// Refreshes the record with the row's id, or adds a new one. A wrong row adds none.
    Loaded Load(const json::object& row)
    {
        if (const Ptr<T> known = Find(IdOf(row))) {
            known->SetData(row);
            return { known, false };
        }
        return { Add(NewRecord<T>(row)), true };
    }
    /// Loads one row or an array of rows.
    void Load(const json::value& rows)
    {
        ForEachRow(rows, [this](const json::object& row) { Load(row); });
    }
    /// Replaces all records with those of an array.
    void Replace(const json::value& rows)
    {
        Clear();
        Load(rows);
    }

    /// Returns the id in a row. Throws if it is missing.
    Id IdOf(const json::object& row) const
    {
        static_assert(sizeof(id_) == sizeof(ptrdiff_t));
        const RecordKey& key = RecordClass::Of<T>().KeyOf(std::bit_cast<ptrdiff_t>(id_));
        const json::value* value = row.if_contains(key.name);
        if (!value)
            throw std::invalid_argument("a row without its id");
        Id id {};
        key.read(&id, *value);
        return id;
    }

    /// Returns null if there is no such record.
    Ptr<T> Find(const Id& id) const
    {
        const auto found = byId_.find(id);
        return found == byId_.end() ? nullptr : found->second;
    }
    /// Adds a record. An older one with the same id stays in the list, but Find no longer returns it.
    Ptr<T> Add(Ptr<T> record)
    {
        byId_[(*record).*id_] = record;
        return records_.emplace_back(std::move(record));
    }
    bool Remove(const Id& id)
    {
        return byId_.erase(id) && std::erase_if(records_, [&](const Ptr<T>& each) { return (*each).*id_ == id; });
    }
    void Clear() { records_.clear(), byId_.clear(); }
    /// Sorts the records; equal ones keep their order.
    template <class Less> void Sort(Less less) { std::stable_sort(records_.begin(), records_.end(), less); }

    const std::vector<Ptr<T>>& All() const { return records_; }
    const Ptr<T>& operator[](size_t index) const { return records_.at(index); }
    size_t size() const { return records_.size(); }
    bool empty() const { return records_.empty(); }
    auto begin() const { return records_.begin(); }
    auto end() const { return records_.end(); }

private:
    Id T::* id_;
    std::vector<Ptr<T>> records_;
    std::unordered_map<Id, Ptr<T>> byId_;
};
