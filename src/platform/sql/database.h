#pragma once

#include "platform/describe.h"

#include <filesystem>

struct sqlite3;

namespace sql {

/// The value of one placeholder ("?") of a statement: a number, a text, a boolean or null.
struct Value : json::value {
    Value(json::value value)
        : json::value(std::move(value))
    {
    }
    Value(std::string_view text)
        : json::value(json::string(text))
    {
    }
    Value(const std::string& text)
        : Value(std::string_view(text))
    {
    }
    Value(const char* text)
        : Value(std::string_view(text))
    {
    }
    template <class Number>
        requires std::is_arithmetic_v<Number>
    Value(Number number)
        : json::value(number)
    {
    }
};
/// The values of all placeholders, in order.
using Values = std::vector<Value>;

/// The result of a query: numbers, texts and nulls, in the order of the columns.
struct Answer {
    std::vector<std::string> columns;
    std::vector<json::array> rows;
};

class Statement;

/// An open database file. Statements are prepared once and cached. Every error of SQLite is thrown, with its message and the
/// statement.
class Database {
public:
    enum class Open { ToRead, ToWrite };
    explicit Database(const std::filesystem::path& file, Open how = Open::ToRead);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    /// Returns every row as a new object of a described class. Each column fills the member of exactly its name. Columns without
    /// a member are ignored; members without a column, or whose column is null, keep their value.
    template <class T> std::vector<Ptr<T>> Select(std::string_view text, const Values& values = {});
    /// Returns the first row, or null if there is none.
    template <class T> Ptr<T> First(std::string_view text, const Values& values = {});
    Answer Ask(std::string_view text, const Values& values = {});
    /// Runs a statement that returns no rows.
    void Run(std::string_view text, const Values& values = {});

private:
    /// Runs one statement. After its last row it is reset for the next use.
    class Query {
    public:
        Query(Database& database, std::string_view text, const Values& values);
        ~Query();
        bool Next();
        void Fill(void* row, const Class& type);

    private:
        friend class Database;
        std::shared_ptr<Statement> statement_;
    };

    std::shared_ptr<Statement> Prepared(std::string_view text);

    struct TextHash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    sqlite3* file_ = nullptr;
    std::unordered_map<std::string, std::shared_ptr<Statement>, TextHash, std::equal_to<>> statements_;
};

template <class T>
std::vector<Ptr<T>> Database::Select(std::string_view text, const Values& values)
{
    std::vector<Ptr<T>> rows;
    for (Query query(*this, text, values); query.Next();)
        query.Fill(rows.emplace_back(New<T>()).get(), Class::Of<T>());
    return rows;
}

template <class T>
Ptr<T> Database::First(std::string_view text, const Values& values)
{
    Query query(*this, text, values);
    if (!query.Next())
        return nullptr;
    const Ptr<T> row = New<T>();
    query.Fill(row.get(), Class::Of<T>());
    return row;
}

}
