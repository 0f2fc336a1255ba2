#pragma once

#include "platform/sql/database.h"

#include <map>
#include <mutex>
#include <optional>

class World;

namespace DB {

/// The database of the game's static tables. Texts come in the player's language.
///
///     const Ptr<Base_pet> hero = DBH().GetBaseData<Base_pet>(1001);            // null if there is no such row
///     for (const auto& stage : DBH().SelectDB<Base_copy>("base_copy", "part=? and type=?", "id", { part, type }))
///
/// Conditions and orders are SQL. Values from outside belong into the question marks, never into the text. Each
/// answer has rows of its own, which the caller may keep and change. Until the tables are open, lists are empty and
/// rows are null.
class DBHandle {
public:
    explicit DBHandle(World&) { }

    void Open(const std::filesystem::path& file);
    bool IsOpen() const { return database_ != nullptr; }
    /// Closes the database.
    void Clear();
    /// Returns a number that changes whenever another file is opened, so that caches know when to read their rows again.
    int32_t Opened() const { return opened_; }

    template <class T>
    std::vector<Ptr<T>> SelectDB(
        std::string_view dbName, std::string_view where = {}, std::string_view orderBy = {}, const sql::Values& values = {})
    {
        return sql::Typed<T>(SelectDB(Class::Of<T>(), dbName, where, orderBy, values));
    }
    std::vector<sql::Row> SelectDB(const Class& rows, std::string_view dbName, std::string_view where = {}, std::string_view orderBy = {},
        const sql::Values& values = {});

    /// Returns the first row, or null.
    template <class T>
    Ptr<T> SelectFirstDB(
        std::string_view dbName, std::string_view where = {}, std::string_view orderBy = {}, const sql::Values& values = {})
    {
        return Ptr<T>(FirstRow(Class::Of<T>(), dbName, where, orderBy, values));
    }

    /// Returns the row with that id from the table that is named like the class, or null.
    template <class T>
    Ptr<T> GetBaseData(int32_t id)
    {
        return Ptr<T>(RowOf(Class::Of<T>(), id));
    }
    /// The same for an id in text form. Returns null if that is no number.
    template <class T>
    Ptr<T> GetBaseData(std::string_view id)
    {
        const std::optional<int64_t> number = Id(id);
        return number ? Ptr<T>(RowOf(Class::Of<T>(), *number)) : nullptr;
    }

    /// Returns the values of the rows without converting them to a class, in the order of the columns.
    sql::Answer SelectDB(
        std::string_view dbName, std::string_view where = {}, std::string_view orderBy = {}, const sql::Values& values = {});
    int32_t Count(std::string_view dbName, std::string_view where = {}, const sql::Values& values = {});

    /// Returns the columns of a table for a query. Those for the current language get the names without its suffix.
    const std::string& GetField(std::string_view dbName);

private:
    /// Returns whether the tables are open.
    bool Ready();
    /// Returns the text of a query.
    std::string Text(std::string_view dbName, std::string_view where, std::string_view orderBy);
    sql::Row FirstRow(
        const Class& rows, std::string_view dbName, std::string_view where, std::string_view orderBy, const sql::Values& values);
    sql::Row RowOf(const Class& rows, int64_t id);
    static std::optional<int64_t> Id(std::string_view text);

    std::unique_ptr<sql::Database> database_;
    int32_t opened_ = 0;
    bool asked_ = false; // whether a query came before the tables were open; this is logged only once
    std::map<std::string, std::string, std::less<>> fieldCaching_; // the key is the name of the table and the language
    std::recursive_mutex mutex_;
};

/// Returns the suffix of columns for the current language, such as "_lang_en"; empty for the default language.
std::string_view GetLanguageStr();

}

/// Returns the database of the running world.
DB::DBHandle& DBH();
