#pragma once

#include "platform/describe.h"

#include <filesystem>

struct sqlite3;

namespace sql {

/// What stands for a question mark of a statement: a number, a text, a boolean or null.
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
/// In the order of the question marks.
using Values = std::vector<Value>;

/// The answer to any query: numbers, texts and nulls, in the order of the columns.
struct Answer {
    std::vector<std::string> columns;
    std::vector<json::array> rows;
};

/// A text as it may stand in a condition, with its quotes. Bound values are better where they can be given.
std::string Quoted(std::string_view text);

class Statement;

/// One open file. Statements are prepared once and kept; whatever SQLite refuses throws, with its reason and the
/// statement.
class Database {
public:
    enum class Open { ToRead, ToWrite };
    explicit Database(const std::filesystem::path& file, Open how = Open::ToRead);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    /// Every row as a new object of a described class. Each column fills the member of exactly its name; one without
    /// a member is left out, and a null or missing one leaves the member as it was.
    template <class T> std::vector<Ptr<T>> Select(std::string_view text, const Values& values = {});
    /// The first row, or none.
    template <class T> Ptr<T> First(std::string_view text, const Values& values = {});
    Answer Ask(std::string_view text, const Values& values = {});
    /// For a statement without an answer.
    void Run(std::string_view text, const Values& values = {});

private:
    /// Runs one statement; the last row leaves it ready for the next time.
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
