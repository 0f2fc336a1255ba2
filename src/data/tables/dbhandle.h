#pragma once

#include "platform/sql/database.h"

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
    void Clear();
    /// Changes whenever another file is opened, so that caches of rows know when to read them again.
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

    /// The plain values of the rows, in the order of the columns.
    sql::Answer SelectDB(
        std::string_view dbName, std::string_view where = {}, std::string_view orderBy = {}, const sql::Values& values = {});
    int32_t Count(std::string_view dbName, std::string_view where = {}, const sql::Values& values = {});

    /// The columns of a table, those of the current language under their plain names.
    const std::string& GetField(std::string_view dbName);

private:
    bool Ready();
    std::string Text(std::string_view dbName, std::string_view where, std::string_view orderBy);
    sql::Row FirstRow(
        const Class& rows, std::string_view dbName, std::string_view where, std::string_view orderBy, const sql::Values& values);
    sql::Row RowOf(const Class& rows, int64_t id);
    static std::optional<int64_t> Id(std::string_view text);

    std::unique_ptr<sql::Database> database_;
    int32_t opened_ = 0;
    bool asked_ = false; // somebody has queried before the tables were open, which is logged once
    std::map<std::string, std::string, std::less<>> fieldCaching_; // by the table and its language
    std::recursive_mutex mutex_;
};

/// Returns how the names of localised columns end in the current language: "_lang_en", or nothing.
std::string_view GetLanguageStr();

}

/// The tables of the running world.
DB::DBHandle& DBH();
