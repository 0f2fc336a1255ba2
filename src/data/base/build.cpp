#include "data/base/build.h"

#include "core/theworld.h"
#include "data/base/dbhandle.h"
#include "data/base/table.h"
#include "data/texts/language.h"
#include "platform/sql/database.h"
#include "platform/text/sheet.h"
#include "platform/text/terms.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"

#include <set>

#include <fmt/format.h>
#include <unistd.h>

namespace tables {

namespace {

using Files = std::vector<std::filesystem::path>;
using text::Sheet;

/// Whether a column contains whole numbers, or text. All others contain fractions.
bool IsWhole(const Field& field)
{
    return field.type->type == typeid(int32_t) || field.type->type == typeid(int64_t) || field.type->type == typeid(bool);
}
bool IsText(const Field& field) { return field.type->type == typeid(std::string); }

std::string Traditional(const std::string& simplified) { return traditional ? traditional(simplified) : simplified; }

/// Writes the rows of one table into the database.
class Maker {
public:
    Maker(std::string_view table, const Class& rows)
        : table_(table)
        , rows_(rows)
    {
        for (const Field& field : rows.fields)
            columns_.emplace_back(field.name);
        if (table == "base_language") // the columns of this table are languages, so the traditional one is added here
            columns_.emplace_back("ch_lang_hant");
    }

    /// Adds the rows of a file. A table can have several files, which belong to different features.
    void Add(Sheet sheet)
    {
        for (const std::string& column : sheet.columns) {
            if (!rows_.FindField(column))
                AddLanguage(sheet, column);
        }
        sheets_.push_back(std::move(sheet));
    }

    void Write(sql::Database& into)
    {
        std::string create, places;
        for (const std::string& column : columns_) {
            create += fmt::format("{}`{}` {}", create.empty() ? "" : ", ", column, TypeOf(column));
            places += places.empty() ? "?" : ",?";
        }
        into.Run(fmt::format("CREATE TABLE `{}` ({})", table_, create));
        for (const Sheet& sheet : sheets_) {
            for (const Sheet::Row& row : sheet.rows)
                into.Run(fmt::format("INSERT INTO `{}` VALUES ({})", table_, places), Values(sheet, row));
        }
    }

private:
    /// Returns whether the table's ids are unique. The table of weapon skills is an exception: it has several rows with the same id, one
    /// for each level.
    bool HasKey() const
    {
        const Field* id = rows_.FindField("id");
        return id && IsWhole(*id) && table_ != "base_wskill_lvup";
    }

    /// Returns the SQL type of a column.
    std::string_view TypeOf(const std::string& column) const
    {
        const Field* field = rows_.FindField(column);
        if (!field || IsText(*field))
            return "TEXT";
        return !IsWhole(*field) ? "REAL" : column == "id" && HasKey() ? "INTEGER PRIMARY KEY" : "INTEGER";
    }

    /// Adds a column for another language, such as `name_lang_hans` for `name`, and the one for traditional Chinese, whose texts are made
    /// from the simplified ones.
    void AddLanguage(const Sheet& sheet, const std::string& column)
    {
        const size_t ending = column.rfind("_lang_");
        const Field* base = ending == column.npos ? nullptr : rows_.FindField(column.substr(0, ending));
        if (!base || !IsText(*base))
            sheet.Throw(1, fmt::format("{} has no column '{}'", table_, column));
        for (const std::string_view also : { std::string_view(column).substr(ending), std::string_view("_lang_hant") }) {
            const std::string name = column.substr(0, ending).append(also);
            if (std::ranges::find(columns_, name) == columns_.end())
                columns_.push_back(name);
        }
    }

    /// Returns the values of a row in the order of the columns. Throws if another row has the same id.
    sql::Values Values(const Sheet& sheet, const Sheet::Row& row)
    {
        sql::Values values;
        for (const std::string& column : columns_)
            values.push_back(Value(sheet, row, column));
        const auto id = std::ranges::find(columns_, "id") - columns_.begin();
        if (HasKey() && !ids_.insert(values.at(id).to_number<int64_t>()).second)
            sheet.Throw(row.line, fmt::format("{} has a row {} already", table_, values[id].to_number<int64_t>()));
        return values;
    }

    json::value Value(const Sheet& sheet, const Sheet::Row& row, const std::string& column) const
    {
        const std::string cell = Cell(sheet, row, column);
        const Field* field = rows_.FindField(column);
        if (!field || IsText(*field))
            return json::string(cell);
        if (cell.empty())
            return 0;
        try {
            return IsWhole(*field) ? json::value(values::ParseLong(cell)) : json::value(values::ParseDouble(cell));
        } catch (const std::exception& error) {
            sheet.Throw(row.line, fmt::format("{}: {}", column, error.what()));
        }
    }

    /// Returns the value for a column. If the text for a language is missing, it returns that of the nearest language.
    std::string Cell(const Sheet& sheet, const Sheet::Row& row, const std::string& column) const
    {
        const auto place = std::ranges::find(sheet.columns, column);
        if (place != sheet.columns.end() && !row.cells[place - sheet.columns.begin()].empty())
            return row.cells[place - sheet.columns.begin()];
        const size_t ending = column.rfind("_lang_");
        if (ending == column.npos)
            return {};
        const std::string base = column.substr(0, ending);
        return column.ends_with("_lang_hant") ? Traditional(Cell(sheet, row, base + "_lang_hans")) : Cell(sheet, row, base);
    }

    std::string_view table_;
    const Class& rows_;
    std::vector<std::string> columns_;
    std::vector<Sheet> sheets_;
    std::set<int64_t> ids_;
};

/// Returns all files with tables in these folders, sorted by their paths.
Files SheetsIn(const Files& folders)
{
    Files sheets;
    for (const auto& folder : folders) {
        for (const auto& entry : std::filesystem::directory_iterator(folder)) {
            if (entry.path().extension() == ".tsv")
                sheets.push_back(entry.path());
        }
    }
    std::ranges::sort(sheets);
    return sheets;
}

}

Files ContentFolders(const std::filesystem::path& below)
{
    Files folders;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(below)) {
        if (entry.is_directory() && entry.path().filename() == "content")
            folders.push_back(entry.path());
    }
    std::ranges::sort(folders);
    return folders;
}

/// Builds the database of the game's tables. Each file is named like its table.
void Build(const Files& folders, const std::filesystem::path& file)
{
    std::map<std::string, Maker> tables;
    for (const Known& known : All())
        tables.try_emplace(values::Lower(known.table), known.table, Class::Of(*known.rows));
    for (const auto& sheet : SheetsIn(folders)) {
        if (sheet.stem() == "texts")
            continue;
        const auto table = tables.find(values::Lower(sheet.stem().string()));
        if (table == tables.end())
            throw std::runtime_error(fmt::format("{}: there is no such table", sheet.string()));
        table->second.Add(Sheet::Read(sheet));
    }
    // The new database is written to another file, so the old one stays until the new one is complete.
    const std::filesystem::path made = file.string() + ".new";
    std::filesystem::remove(made);
    {
        sql::Database into(made, sql::Database::Open::ToWrite);
        into.Run("PRAGMA journal_mode = OFF");
        into.Run("PRAGMA synchronous = OFF");
        into.Run("BEGIN");
        for (auto& [name, maker] : tables)
            maker.Write(into);
        into.Run("COMMIT");
    }
    std::filesystem::rename(made, file);
}

/// Joins the texts of all folders in one sheet, and adds a column with traditional Chinese.
std::string MergeTexts(const Files& folders)
{
    std::string merged = "id\ten\tzh\tzh-TW\n";
    std::map<std::string, std::string> known;
    for (const auto& file : SheetsIn(folders)) {
        if (file.stem() != "texts")
            continue;
        const Sheet sheet = Sheet::Read(file);
        if (sheet.columns != std::vector<std::string> { "id", "en", "zh" })
            sheet.Throw(1, "the columns of texts are id, en, zh");
        for (const Sheet::Row& row : sheet.rows) {
            const auto [place, isNew] = known.try_emplace(row.cells[0], fmt::format("{}:{}", sheet.name, row.line));
            if (!isNew)
                sheet.Throw(row.line, fmt::format("text {} is there already ({})", row.cells[0], place->second));
            merged += fmt::format("{}\t{}\n", fmt::join(row.cells, "\t"), Traditional(row.cells[2]));
        }
    }
    return merged;
}

namespace {

/// Tables that are built from their sources into a temporary file, which is removed when the program ends.
struct Made {
    explicit Made(const std::filesystem::path& source)
        : texts(MergeTexts(ContentFolders(source)))
    {
        Build(ContentFolders(source), file);
    }
    ~Made() { std::filesystem::remove(file); }

    std::string texts;
    std::filesystem::path file = std::filesystem::temp_directory_path() / fmt::format("tables-{}.db", getpid());
};

}

void UseSource(const std::filesystem::path& source)
{
    static const Made made(source);
    TheWorld().Get<text::Terms>().Read(made.texts);
    DBH().Open(made.file);
    M::Language::Init();
}

}
