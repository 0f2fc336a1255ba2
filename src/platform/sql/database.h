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

/// A row as an object of a described class. The code that reads rows is compiled once for all classes; Typed converts its result to the
/// wanted type.
using Row = std::shared_ptr<void>;
template <class T>
std::vector<Ptr<T>> Typed(const std::vector<Row>& rows)
{
    return std::vector<Ptr<T>>(rows.begin(), rows.end());
}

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
    template <class T>
    std::vector<Ptr<T>> Select(std::string_view text, const Values& values = {})
    {
        return Typed<T>(Select(Class::Of<T>(), text, values));
    }
    /// Returns the first row, or null if there is none.
    template <class T>
    Ptr<T> First(std::string_view text, const Values& values = {})
    {
        return Ptr<T>(First(Class::Of<T>(), text, values));
    }
    /// Runs a query, and returns each row of its result as an object of this class.
    std::vector<Row> Select(const Class& type, std::string_view text, const Values& values = {});
    /// Runs a query, and returns the first row of its result as an object of this class, or null if there is none.
    Row First(const Class& type, std::string_view text, const Values& values = {});
    /// Returns all rows with the names of their columns.
    Answer Ask(std::string_view text, const Values& values = {});
    /// Runs a statement that returns no rows.
    void Run(std::string_view text, const Values& values = {});

private:
    class Query;

    std::shared_ptr<Statement> Prepared(std::string_view text);

    struct TextHash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    sqlite3* file_ = nullptr;
    std::unordered_map<std::string, std::shared_ptr<Statement>, TextHash, std::equal_to<>> statements_;
};

}
