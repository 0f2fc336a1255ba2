#pragma once

#include "data/tables/dbhandle.h"

#include <map>
#include <unordered_map>

/// The rows of a table that a port asks for again and again, in the present language: read at the first question after the tables are open,
/// then kept until newer tables are opened.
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

    const std::vector<Ptr<Row>>& All() const { return Now().rows; }
    /// The first row of that id, without a walk; null when there is no such row.
    Ptr<Row> Find(int32_t id) const
    {
        const Edition& now = Now();
        const auto found = now.byId.find(id);
        return found == now.byId.end() ? nullptr : now.rows[found->second];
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
    void Clear() { editions_.clear(); }

private:
    /// The rows in one language.
    struct Edition {
        int32_t opened = -1; // by which tables; before the first question none
        std::vector<Ptr<Row>> rows;
        std::unordered_map<int32_t, size_t> byId;
    };

    const Edition& Now() const
    {
        Edition& now = editions_[DB::GetLanguageStr()];
        if (DBH().IsOpen() && std::exchange(now.opened, DBH().Opened()) != DBH().Opened())
            Read(now);
        return now;
    }
    void Read(Edition& now) const
    {
        now.rows = DBH().SelectDB<Row>(table_, where_, order_);
        now.byId.clear();
        if constexpr (requires(const Row& row) { row.id; }) {
            for (size_t i = 0; i < now.rows.size(); ++i)
                now.byId.emplace(now.rows[i]->id, i);
        }
    }

    const char* table_;
    const char* order_;
    const char* where_;
    mutable std::map<std::string_view, Edition> editions_; // by language: the servers speak those of all players
};
