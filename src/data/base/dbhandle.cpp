#include "data/base/dbhandle.h"

#include "core/log.h"
#include "core/theworld.h"
#include "platform/text/terms.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"

#include <fmt/format.h>

namespace DB {

void DBHandle::Open(const std::filesystem::path& file)
{
    Clear();
    database_ = std::make_unique<sql::Database>(file);
    ++opened_;
}

void DBHandle::Clear()
{
    database_.reset();
    fieldCaching_.clear();
    asked_ = false;
}

bool DBHandle::Ready()
{
    if (!database_ && !asked_) {
        spdlog::warn("the tables are asked before they are open");
        asked_ = true;
    }
    return database_ != nullptr;
}

std::string DBHandle::Text(std::string_view dbName, std::string_view where, std::string_view orderBy)
{
    std::string text = fmt::format("SELECT {} FROM {} db", GetField(dbName), dbName);
    if (!where.empty())
        text.append(" WHERE ").append(where);
    if (!orderBy.empty())
        text.append(" ORDER BY ").append(orderBy);
    return text;
}

std::vector<sql::Row> DBHandle::SelectDB(
    const Class& rows, std::string_view dbName, std::string_view where, std::string_view orderBy, const sql::Values& values)
{
    const std::lock_guard lock(mutex_);
    return Ready() ? database_->Select(rows, Text(dbName, where, orderBy), values) : std::vector<sql::Row>();
}

sql::Row DBHandle::FirstRow(
    const Class& rows, std::string_view dbName, std::string_view where, std::string_view orderBy, const sql::Values& values)
{
    const std::lock_guard lock(mutex_);
    return Ready() ? database_->First(rows, Text(dbName, where, orderBy), values) : nullptr;
}

sql::Answer DBHandle::SelectDB(std::string_view dbName, std::string_view where, std::string_view orderBy, const sql::Values& values)
{
    const std::lock_guard lock(mutex_);
    return Ready() ? database_->Ask(Text(dbName, where, orderBy), values) : sql::Answer();
}

int32_t DBHandle::Count(std::string_view dbName, std::string_view where, const sql::Values& values)
{
    const std::lock_guard lock(mutex_);
    if (!Ready())
        return 0;
    GetField(dbName); // throws if there is no such table
    const sql::Answer answer = database_->Ask(fmt::format("SELECT count(*) FROM {} WHERE {}", dbName, where.empty() ? "1" : where), values);
    return answer.rows.at(0).at(0).to_number<int32_t>();
}

namespace {

/// Replaces a field such as `name` by the column for the current language, such as `name_lang_en`.
void Replace(std::vector<std::string>& fields, std::string_view column, std::string_view suffix)
{
    std::string base(column);
    base.erase(base.find(suffix), suffix.size());
    std::erase(fields, fmt::format("`{}`", base));
    fields.push_back(fmt::format("`{}` as `{}`", column, base));
}

/// Returns the columns for a query. Those with the current language's suffix replace those without it.
std::string FieldList(const sql::Answer& columns, std::string_view suffix)
{
    std::vector<std::string> fields, localised;
    for (const json::array& row : columns.rows) {
        const std::string_view column = row.at(0).as_string();
        if (!suffix.empty() && column.ends_with(suffix))
            localised.emplace_back(column);
        else
            fields.push_back(fmt::format("`{}`", column));
    }
    for (const std::string& column : localised)
        Replace(fields, column, suffix);
    return values::Join(fields);
}

}

const std::string& DBHandle::GetField(std::string_view dbName)
{
    static const std::string all = "*";
    const std::lock_guard lock(mutex_);
    if (dbName == "base_language" || !Ready())
        return all;
    const std::string_view suffix = GetLanguageStr();
    const std::string key = std::string(dbName).append(suffix);
    if (const auto known = fieldCaching_.find(key); known != fieldCaching_.end())
        return known->second;
    const sql::Answer columns = database_->Ask("SELECT name FROM pragma_table_info(?)", { dbName });
    if (columns.rows.empty())
        throw std::runtime_error(fmt::format("there is no table '{}'", dbName));
    return fieldCaching_.emplace(key, FieldList(columns, suffix)).first->second;
}

/// Returns the row with that id from the table that is named like the class, or null.
sql::Row DBHandle::RowOf(const Class& rows, int64_t id) { return FirstRow(rows, values::Lower(rows.name), "id = ?", {}, { id }); }

std::optional<int64_t> DBHandle::Id(std::string_view text)
{
    text.remove_prefix(text.starts_with('+'));
    return values::FindNumber<int64_t>(text);
}

std::string_view GetLanguageStr()
{
    static constexpr std::pair<std::string_view, std::string_view> suffixes[] = { { "en", "_lang_en" }, { "zh-CN", "_lang_hans" },
        { "zh-TW", "_lang_hant" }, { "ko", "_lang_kr" }, { "ja", "_lang_jp" }, { "vi", "_lang_vnm" } };
    const std::string_view language = TheWorld().Get<text::Terms>().language;
    const auto found = std::ranges::find(suffixes, language, &std::pair<std::string_view, std::string_view>::first);
    return found == std::end(suffixes) ? std::string_view() : found->second;
}

}

DB::DBHandle& DBH() { return TheWorld().Get<DB::DBHandle>(); }
