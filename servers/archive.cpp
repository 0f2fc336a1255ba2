#include "servers/archive.h"

using server::Archive;

DESCRIBE(Archive::Entry, owner, part, key, value)

Archive::Archive(const std::filesystem::path& file)
    : database_(file, sql::Database::Open::ToWrite)
{
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write); // it holds letters
    // A kill loses nothing. A power failure may take the last few answers, but none of them waits for the disk.
    database_.Run("PRAGMA journal_mode = WAL");
    database_.Run("PRAGMA synchronous = NORMAL");
    database_.Run("CREATE TABLE IF NOT EXISTS kept (owner INTEGER, part INTEGER, key TEXT, value TEXT, UNIQUE (owner, part, key))");
}

std::vector<Ptr<Archive::Entry>> Archive::ReadAll() { return database_.Select<Entry>("SELECT * FROM kept ORDER BY rowid"); }

void Archive::Write(const std::vector<Entry>& changes)
{
    database_.Run("BEGIN");
    try {
        for (const auto& [owner, part, key, value] : changes)
            database_.Run(
                "INSERT INTO kept VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value", { owner, part, key, value });
        database_.Run("COMMIT");
    } catch (const std::exception&) {
        database_.Run("ROLLBACK");
        throw;
    }
}
