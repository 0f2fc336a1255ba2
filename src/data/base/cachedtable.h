#pragma once

#include "data/tables/dbhandle.h"

#include <unordered_map>

/// The part of a CachedTable that doesn't depend on the class of its rows. It is compiled once.
class TableEdition {
protected:
    TableEdition(const char* table, const char* order, const char* where)
        : table_(table)
        , order_(order)
        , where_(where)
    {
    }

    /// Returns whether the tables are open and newer than what was read, or the player speaks another language.
    bool IsOld() const;
    std::vector<sql::Row> Read(const Class& rows) const;
    /// Returns the index of the first row of that id.
    std::optional<size_t> PlaceOf(int32_t id) const;
    void Forget();

private:
    const char* table_;
    const char* order_;
    const char* where_;
    mutable std::unordered_map<int32_t, size_t> byId_;
    mutable int32_t opened_ = -1; // before the first question
    mutable std::string_view language_;
};

/// The rows of a table that a port asks for again and again: read at the first question after the tables are open,
/// then kept until newer tables are opened or the player speaks another language.
/// `CachedTable<Base_rune> listBase { "base_rune" };`
template <class Row>
class CachedTable : TableEdition {
public:
    explicit CachedTable(const char* table, const char* order = "", const char* where = "")
        : TableEdition(table, order, where)
    {
    }

    const std::vector<Ptr<Row>>& All() const
    {
        if (IsOld())
            rows_ = sql::Typed<Row>(Read(Class::Of<Row>()));
        return rows_;
    }
    /// The first row of that id, without a walk; null when there is no such row.
    Ptr<Row> Find(int32_t id) const
    {
        All();
        const auto place = PlaceOf(id);
        return place ? rows_[*place] : nullptr;
    }
    /// The first row that passes the test, or null.
    template <class Test>
    Ptr<Row> First(Test&& test) const
    {
        for (const auto& row : All()) {
            if (test(*row))
                return row;
        }
        return nullptr;
    }
    void Clear()
    {
        rows_.clear();
        Forget();
    }

private:
    mutable std::vector<Ptr<Row>> rows_;
};
