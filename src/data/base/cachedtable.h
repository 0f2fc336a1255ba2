#pragma once

#include "data/tables/dbhandle.h"

#include <map>
#include <unordered_map>

/// The part of a CachedTable that doesn't depend on the class of its rows. It is compiled once.
class TableEditions {
protected:
    TableEditions(const char* table, const char* order, const char* where)
        : table_(table)
        , order_(order)
        , where_(where)
    {
    }

    /// Returns whether the tables are open and newer than what was read in the present language.
    bool IsOld() const;
    std::vector<sql::Row> Read(const Class& rows) const;
    /// Returns the index of the first row of that id.
    std::optional<size_t> PlaceOf(int32_t id) const;
    void Forget();

private:
    struct Edition {
        int32_t opened = -1; // by which tables; before the first question none
        std::unordered_map<int32_t, size_t> byId;
    };
    Edition& Now() const;

    const char* table_;
    const char* order_;
    const char* where_;
    mutable std::map<std::string_view, Edition> editions_; // by language: the servers speak those of all players
};

/// The rows of a table that a port asks for again and again, in the present language: read at the first question after the tables are open,
/// then kept until newer tables are opened.
/// `CachedTable<Base_rune> listBase { "base_rune" };`
template <class Row>
class CachedTable : TableEditions {
public:
    explicit CachedTable(const char* table, const char* order = "", const char* where = "")
        : TableEditions(table, order, where)
    {
    }

    const std::vector<Ptr<Row>>& All() const
    {
        std::vector<Ptr<Row>>& rows = rows_[DB::GetLanguageStr()];
        if (IsOld())
            rows = sql::Typed<Row>(Read(Class::Of<Row>()));
        return rows;
    }
    /// The first row of that id, without a walk; null when there is no such row.
    Ptr<Row> Find(int32_t id) const
    {
        const std::vector<Ptr<Row>>& rows = All();
        const auto place = PlaceOf(id);
        return place ? rows[*place] : nullptr;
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
    mutable std::map<std::string_view, std::vector<Ptr<Row>>> rows_; // by language
};
