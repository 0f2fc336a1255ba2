#pragma once

#include "data/tables/dbhandle.h"

#include <unordered_map>

/// The rows of a table that a port asks for again and again: read at the first question after the tables are open,
/// then kept until newer tables are opened or the player speaks another language.
/// `CachedTable<Base_rune> listBase { "base_rune" };`
template <class Row>
class CachedTable {
public:
    explicit CachedTable(const char* table, const char* order = "", const char* where = "")
        : table_(table)
        , order_(order)
        , where_(where)
    {
    }

    const std::vector<Ptr<Row>>& All() const
    {
        if (DBH().IsOpen() && read_ != Current())
            Read();
        return rows_;
    }
    /// The first row of that id, without a walk; null when there is no such row.
    Ptr<Row> Find(int32_t id) const
    {
        All();
        const auto found = byId_.find(id);
        return found == byId_.end() ? nullptr : rows_[found->second];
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
        byId_.clear();
        read_ = {};
    }

private:
    /// The tables and the language of their names.
    struct Edition {
        int32_t opened = -1; // before the first question
        std::string_view language;
        bool operator==(const Edition&) const = default;
    };
    static Edition Current() { return { DBH().Opened(), DB::GetLanguageStr() }; }

    void Read() const
    {
        read_ = Current();
        rows_ = DBH().SelectDB<Row>(table_, where_, order_);
        byId_.clear();
        if constexpr (requires(const Row& row) { row.id; }) {
            for (size_t i = 0; i < rows_.size(); ++i)
                byId_.emplace(rows_[i]->id, i);
        }
    }

    const char* table_;
    const char* order_;
    const char* where_;
    mutable std::vector<Ptr<Row>> rows_;
    mutable std::unordered_map<int32_t, size_t> byId_;
    mutable Edition read_;
};
