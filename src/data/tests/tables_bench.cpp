#include "core/theworld.h"
#include "data/base/build.h"
#include "data/base/dbhandle.h"
#include "data/base/table.h"
#include "data/dungeons/rows.h"
#include "data/heroes/rows.h"
#include "platform/sql/database.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <sqlite3.h>

#include <chrono>

namespace {

constexpr auto allStages = "SELECT * FROM base_copy";

/// Makes a database with a thousand stages of 39 columns, a third of them texts.
std::filesystem::path ThousandStages()
{
    const auto file = std::filesystem::temp_directory_path() / "tables-bench.db";
    tables::Build(tables::ContentFolders("src"), file);
    sql::Database grown(file, sql::Database::Open::ToWrite);
    const sql::Answer rows = grown.Ask("SELECT * FROM base_copy LIMIT 40");
    std::string columns;
    for (size_t i = 1; i < rows.columns.size(); ++i)
        columns += "," + rows.columns[i];
    grown.Run("DELETE FROM base_copy WHERE id NOT IN (SELECT id FROM base_copy LIMIT 40)");
    for (int i = 1; i < 25; ++i)
        grown.Run(fmt::format("INSERT INTO base_copy SELECT id + {}{} FROM base_copy WHERE id < 100000", i * 100000, columns));
    return file;
}

double Seconds(const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// Reads all columns with plain SQLite calls, without creating objects.
void ReadBare(sqlite3_stmt* statement)
{
    while (sqlite3_step(statement) == SQLITE_ROW) {
        for (int i = 0; i < sqlite3_column_count(statement); ++i) {
            switch (sqlite3_column_type(statement, i)) {
            case SQLITE_INTEGER: benchmark::DoNotOptimize(sqlite3_column_int(statement, i)); break;
            case SQLITE_FLOAT: benchmark::DoNotOptimize(sqlite3_column_double(statement, i)); break;
            default:
                benchmark::DoNotOptimize(sqlite3_column_text(statement, i));
                benchmark::DoNotOptimize(sqlite3_column_bytes(statement, i));
            }
        }
    }
    sqlite3_reset(statement);
}

}

/// `ratio` compares reading rows into objects with plain SQLite calls. It should be at most 1.3.
static void RowsToObjects(benchmark::State& state)
{
    const auto file = ThousandStages();
    sql::Database tables(file);
    sqlite3* bare = nullptr;
    sqlite3_open_v2(file.c_str(), &bare, SQLITE_OPEN_READONLY | SQLITE_OPEN_NOMUTEX, nullptr);
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(bare, allStages, -1, &statement, nullptr);
    double ours = 1, theirs = 1; // the shortest times in seconds, as other work on the machine only adds time
    for (auto _ : state) {
        ours = std::min(ours, Seconds([&] { benchmark::DoNotOptimize(tables.Select<Base_copy>(allStages).size()); }));
        theirs = std::min(theirs, Seconds([&] { ReadBare(statement); }));
    }
    state.counters["rows"] = double(tables.Select<Base_copy>(allStages).size());
    state.counters["ratio"] = ours / theirs;
    sqlite3_finalize(statement);
    sqlite3_close(bare);
    std::filesystem::remove(file);
}
BENCHMARK(RowsToObjects)->Unit(benchmark::kMillisecond);

/// Should take less than 20 µs.
static void RowById(benchmark::State& state)
{
    World world;
    const RunningWorld running(world);
    tables::UseSource();
    for (auto _ : state)
        benchmark::DoNotOptimize(DBH().GetBaseData<Base_pet>(1004));
}
BENCHMARK(RowById)->Unit(benchmark::kMicrosecond);
