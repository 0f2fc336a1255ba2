#include "platform/sql/database.h"

#include "platform/store/fault.h"

#include <fmt/format.h>
#include <sqlite3.h>
#include <unistd.h>

namespace sql {

namespace {

/// How many prepared statements are cached. Beyond that, all are dropped: so many different ones mean that values are written into their
/// texts, so that none is used again.
constexpr size_t mostStatements = 256;

/// Returns whether the disk is full, which some systems report as a read or write error.
bool IsDiskFull(const std::filesystem::path& file)
{
    constexpr uintmax_t enough = 1 << 20;
    std::error_code unknown;
    return std::filesystem::space(file, unknown).available < enough && !unknown;
}

/// Returns the kind of SQLite's latest error.
store::Fault::Kind KindOfError(sqlite3* file)
{
    using Kind = store::Fault::Kind;
    switch (sqlite3_errcode(file) & 0xFF) {
    case SQLITE_FULL: return Kind::Full;
    case SQLITE_IOERR: return IsDiskFull(sqlite3_db_filename(file, "main")) ? Kind::Full : Kind::Failing;
    case SQLITE_BUSY:
    case SQLITE_LOCKED: return Kind::InUse;
    case SQLITE_PERM:
    case SQLITE_READONLY:
    case SQLITE_CANTOPEN: return Kind::Foreign;
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB: return Kind::Damaged;
    default: return Kind::Other;
    }
}

[[noreturn]] void Throw(sqlite3* file, std::string_view what)
{
    throw store::Fault(KindOfError(file), fmt::format("{} ({})", sqlite3_errmsg(file), what));
}

json::value ValueAt(sqlite3_stmt* statement, int column)
{
    switch (sqlite3_column_type(statement, column)) {
    case SQLITE_INTEGER: return sqlite3_column_int64(statement, column);
    case SQLITE_FLOAT: return sqlite3_column_double(statement, column);
    case SQLITE_NULL: return nullptr;
    default: break;
    }
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    return json::string(text, sqlite3_column_bytes(statement, column));
}

}

/// A compiled statement, which can be run again and again with other values.
class Statement {
public:
    Statement(sqlite3* file, std::string_view text)
        : file_(file)
    {
        const char* rest = nullptr;
        if (sqlite3_prepare_v3(file, text.data(), int(text.size()), SQLITE_PREPARE_PERSISTENT, &statement_, &rest) != SQLITE_OK)
            Throw(file, text);
        if (text.substr(rest - text.data()).find_first_not_of("; \t\r\n") != text.npos || !statement_) {
            sqlite3_finalize(statement_);
            throw std::invalid_argument(fmt::format("one statement at a time ({})", text));
        }
    }
    ~Statement() { sqlite3_finalize(statement_); }
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    void Bind(const Values& values)
    {
        if (int(values.size()) != sqlite3_bind_parameter_count(statement_))
            throw std::invalid_argument(fmt::format("{} values given ({})", values.size(), sqlite3_sql(statement_)));
        for (int i = 0; i < int(values.size()); ++i)
            Bind(i + 1, values[i]);
    }

    // Advances to the next row of the result. Returns false after the last one.
    bool Step()
    {
        const int result = sqlite3_step(statement_);
        if (result != SQLITE_ROW && result != SQLITE_DONE)
            Throw(file_, sqlite3_sql(statement_));
        return result == SQLITE_ROW;
    }

    void Reset()
    {
        sqlite3_reset(statement_);
        sqlite3_clear_bindings(statement_);
    }

    // Copies the current row into an object of this class.
    void Fill(void* row, const Class& type)
    {
        if (type_ != &type)
            Match(type);
        for (const Target& target : targets_)
            target.read(statement_, target.column, static_cast<char*>(row) + target.field->offset, *target.field);
    }

    Answer Rows()
    {
        Answer answer;
        const int columns = sqlite3_column_count(statement_);
        for (int i = 0; i < columns; ++i)
            answer.columns.emplace_back(sqlite3_column_name(statement_, i));
        while (Step()) {
            json::array& row = answer.rows.emplace_back();
            for (int i = 0; i < columns; ++i)
                row.push_back(ValueAt(statement_, i));
        }
        return answer;
    }

private:
    using Read = void (*)(sqlite3_stmt* from, int column, void* to, const Field& field);
    /// The member that a column of the result fills, and the function that converts its values.
    struct Target {
        int column;
        const Field* field;
        Read read;
    };

    void Bind(int place, const json::value& value)
    {
        if (value.is_string())
            sqlite3_bind_text(statement_, place, value.get_string().data(), int(value.get_string().size()), SQLITE_TRANSIENT);
        else if (value.is_double())
            sqlite3_bind_double(statement_, place, value.get_double());
        else if (value.is_bool())
            sqlite3_bind_int(statement_, place, value.get_bool());
        else if (value.is_null())
            sqlite3_bind_null(statement_, place);
        else
            sqlite3_bind_int64(statement_, place, value.to_number<int64_t>());
    }

    // Finds the member of the class that each column fills.
    void Match(const Class& type)
    {
        targets_.clear();
        for (int i = 0; i < sqlite3_column_count(statement_); ++i) {
            if (const Field* field = type.FindField(sqlite3_column_name(statement_, i)))
                targets_.push_back({ i, field, ReaderOf(*field) });
        }
        type_ = &type;
    }

    // For a null, SQLite returns 0. So the column's type, which takes longer to get, is checked only for 0.
    template <class T, auto get>
    static void ReadNumber(sqlite3_stmt* from, int column, void* to, const Field&)
    {
        const auto value = get(from, column);
        if (value != 0 || sqlite3_column_type(from, column) != SQLITE_NULL) [[likely]]
            *static_cast<T*>(to) = static_cast<T>(value);
    }

    static void ReadText(sqlite3_stmt* from, int column, void* to, const Field&)
    {
        if (const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(from, column))) [[likely]]
            static_cast<std::string*>(to)->assign(text, sqlite3_column_bytes(from, column));
    }

    /// Reads a property, or a member of any other type that can be read from data.
    static void ReadOther(sqlite3_stmt* from, int column, void* to, const Field& field)
    {
        const json::value value = ValueAt(from, column);
        if (!value.is_null())
            field.Edit(static_cast<char*>(to) - field.offset, [&](void* member) { field.type->read(member, value); });
    }

    // Returns the function that reads a member of this type. The usual types don't take the detour over JSON.
    static Read ReaderOf(const Field& field)
    {
        const std::type_info& type = field.type->type;
        if (field.property)
            return ReadOther;
        if (type == typeid(int32_t))
            return ReadNumber<int32_t, sqlite3_column_int>;
        if (type == typeid(std::string))
            return ReadText;
        if (type == typeid(float))
            return ReadNumber<float, sqlite3_column_double>;
        if (type == typeid(double))
            return ReadNumber<double, sqlite3_column_double>;
        if (type == typeid(int64_t))
            return ReadNumber<int64_t, sqlite3_column_int64>;
        if (type == typeid(bool))
            return ReadNumber<bool, sqlite3_column_int>;
        return ReadOther;
    }

    sqlite3* file_ = nullptr;
    sqlite3_stmt* statement_ = nullptr;
    const Class* type_ = nullptr;
    std::vector<Target> targets_;
};

Database::Database(const std::filesystem::path& file, Open how)
{
    const int flags = how == Open::ToRead ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
    // The file stays locked while it is open, because locking it for each query takes longer than reading a row. `schema_version` makes
    // SQLite read the file, and so detects files that aren't databases.
    if (sqlite3_open_v2(file.c_str(), &file_, flags | SQLITE_OPEN_NOMUTEX, nullptr) == SQLITE_OK
        && sqlite3_exec(file_, "PRAGMA locking_mode = EXCLUSIVE; PRAGMA schema_version", nullptr, nullptr, nullptr) == SQLITE_OK
        && (how == Open::ToRead || sqlite3_db_readonly(file_, "main") == 0)) {
        if (how == Open::ToRead) // a database from a server must not fill the disk with temporary files
            sqlite3_exec(file_, "PRAGMA temp_store = MEMORY", nullptr, nullptr, nullptr);
        return;
    }
    // If the file belongs to another user, SQLite's error depends on the journal file beside it. So the access rights are checked here.
    using Kind = store::Fault::Kind;
    const bool isRefused = ::access(file.c_str(), F_OK) == 0 && ::access(file.c_str(), how == Open::ToRead ? R_OK : W_OK) != 0;
    const Kind kind = !isRefused ? KindOfError(file_) : errno == EROFS ? Kind::Failing : Kind::Foreign;
    const store::Fault fault(kind, fmt::format("{} ({})", sqlite3_errmsg(file_), file.string()));
    sqlite3_close(file_);
    throw fault;
}

Database::~Database()
{
    statements_.clear();
    sqlite3_close_v2(file_);
}

/// Runs a statement. The destructor resets it for its next use.
class Database::Query {
public:
    Query(Database& database, std::string_view text, const Values& values)
        : statement_(database.Prepared(text))
    {
        statement_->Bind(values);
    }
    ~Query() { statement_->Reset(); }
    Statement* operator->() const { return statement_.get(); }

private:
    std::shared_ptr<Statement> statement_;
};

std::vector<Row> Database::Select(const Class& type, std::string_view text, const Values& values)
{
    std::vector<Row> rows;
    for (const Query query(*this, text, values); query->Step();)
        query->Fill(rows.emplace_back(type.record()).get(), type);
    return rows;
}

Row Database::First(const Class& type, std::string_view text, const Values& values)
{
    const Query query(*this, text, values);
    if (!query->Step())
        return nullptr;
    Row row = type.record();
    query->Fill(row.get(), type);
    return row;
}

Answer Database::Ask(std::string_view text, const Values& values) { return Query(*this, text, values)->Rows(); }

void Database::Run(std::string_view text, const Values& values)
{
    for (const Query query(*this, text, values); query->Step();) { }
}

/// Returns a compiled statement, from the cache if possible.
std::shared_ptr<Statement> Database::Prepared(std::string_view text)
{
    const auto known = statements_.find(text);
    if (known != statements_.end() && known->second.use_count() == 1)
        return known->second;
    const auto made = std::make_shared<Statement>(file_, text);
    if (known != statements_.end())
        return made; // the cached statement is in use by an outer query
    if (statements_.size() >= mostStatements)
        statements_.clear();
    return statements_.emplace(text, made).first->second;
}

}
