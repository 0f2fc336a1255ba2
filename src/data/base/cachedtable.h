#pragma once

#include "data/base/dbhandle.h"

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

    /// Returns whether the cached rows of the current language must be read again, because the tables were opened since.
    bool IsOld() const;
    std::vector<sql::Row> Read(const Class& rows) const;
    /// Returns the index of the first row with that id.
    std::optional<size_t> PlaceOf(int32_t id) const;
    /// Forgets that the rows were read, so they are read again at the next access.
    void Forget();

private:
    struct Edition {
        int32_t opened = -1; // number of the opened tables that the rows were read from; -1 before the first reading
        std::unordered_map<int32_t, size_t> byId;
    };
    /// Returns the edition for the current language.
    Edition& Now() const;

    const char* table_;
    const char* order_;
    const char* where_;
    mutable std::map<std::string_view, Edition> editions_; // the key is the language: a server answers players of several languages
};

/// The rows of a table, cached for each language. They are read at the first access and again after newer tables were opened. Usage:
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
    /// Returns the first row with that id, or null. Uses an index.
    Ptr<Row> Find(int32_t id) const
    {
        const std::vector<Ptr<Row>>& rows = All();
        const auto place = PlaceOf(id);
        return place ? rows[*place] : nullptr;
    }
    /// Returns the first row that passes the test, or null.
    template <class Test>
    Ptr<Row> First(Test&& test) const
    {
        for (const auto& row : All()) {
            if (test(*row))
                return row;
        }
        return nullptr;
    }
    /// Drops the cached rows of all languages.
    void Clear()
    {
        rows_.clear();
        Forget();
    }

private:
    mutable std::map<std::string_view, std::vector<Ptr<Row>>> rows_; // the key is the language
};
