#include "data/base/cachedtable.h"

bool TableEdition::IsOld() const { return DBH().IsOpen() && (opened_ != DBH().Opened() || language_ != DB::GetLanguageStr()); }

std::vector<sql::Row> TableEdition::Read(const Class& rows) const
{
    opened_ = DBH().Opened();
    language_ = DB::GetLanguageStr();
    std::vector<sql::Row> read = DBH().SelectDB(rows, table_, where_, order_);
    byId_.clear();
    const Field* id = rows.FindField("id");
    if (id && id->type->type == typeid(int32_t)) {
        for (size_t i = 0; i < read.size(); ++i)
            byId_.emplace(*reinterpret_cast<const int32_t*>(static_cast<const char*>(read[i].get()) + id->offset), i);
    }
    return read;
}

std::optional<size_t> TableEdition::PlaceOf(int32_t id) const
{
    const auto found = byId_.find(id);
    return found == byId_.end() ? std::nullopt : std::optional(found->second);
}

void TableEdition::Forget()
{
    byId_.clear();
    opened_ = -1;
}
