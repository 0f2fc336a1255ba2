#include "data/base/cachedtable.h"

TableEditions::Edition& TableEditions::Now() const { return editions_[DB::GetLanguageStr()]; }

bool TableEditions::IsOld() const { return DBH().IsOpen() && Now().opened != DBH().Opened(); }

/// Reads the rows from the database, and notes at which index each id is.
std::vector<sql::Row> TableEditions::Read(const Class& rows) const
{
    Edition& now = Now();
    now.opened = DBH().Opened();
    std::vector<sql::Row> read = DBH().SelectDB(rows, table_, where_, order_);
    now.byId.clear();
    const Field* id = rows.FindField("id");
    if (id && id->type->type == typeid(int32_t)) {
        for (size_t i = 0; i < read.size(); ++i)
            now.byId.emplace(*reinterpret_cast<const int32_t*>(static_cast<const char*>(read[i].get()) + id->offset), i);
    }
    return read;
}

std::optional<size_t> TableEditions::PlaceOf(int32_t id) const
{
    const auto& byId = Now().byId;
    const auto found = byId.find(id);
    return found == byId.end() ? std::nullopt : std::optional(found->second);
}

void TableEditions::Forget() { editions_.clear(); }
