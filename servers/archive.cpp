#include "servers/archive.h"

#include "servers/game.h"
#include "servers/kept.h"

#include "core/log.h"
#include "platform/store/folder.h"

using server::Archive;

DESCRIBE(Archive::Entry, owner, part, key, value)

namespace {

const std::filesystem::path& MadeFromCopy(const std::filesystem::path& file)
{
    std::error_code none;
    const bool isThere = std::filesystem::exists(file) && !std::filesystem::is_empty(file);
    if (const auto copy = Archive::CopyOf(file); !isThere && std::filesystem::exists(copy, none)) {
        for (const char* journal : { "-wal", "-shm" }) // of the lost file; SQLite would mix it with this one
            std::filesystem::remove(file.string() + journal);
        store::Replace(file, store::ReadAll(copy), store::Readers::OwnerOnly, store::Survives::PowerCut);
        spdlog::error("{} was missing, and has been made from its copy", file.string());
    }
    return file;
}

}

Archive::Archive(const std::filesystem::path& file)
    : file_(MadeFromCopy(file))
    , database_(file, sql::Database::Open::ToWrite)
{
    const int64_t written
        = database_.Ask("PRAGMA user_version").rows.at(0).at(0).as_int64(); // 0 in a new file, and in those before the mark
    if (written > format)
        throw OfLaterVersion(
            "A later version of the game has played in this world. Update this one, or choose another world with --folder.");
    using std::filesystem::perms;
    std::filesystem::permissions(file, perms::owner_read | perms::owner_write); // players write to each other
    // A kill loses nothing. A power failure may take the last few answers, but none of them waits for the disk.
    database_.Run("PRAGMA journal_mode = WAL");
    database_.Run("PRAGMA synchronous = NORMAL");
    database_.Run("CREATE TABLE IF NOT EXISTS kept (owner INTEGER, part INTEGER, key TEXT, value TEXT, UNIQUE (owner, part, key))");
    if (written < format)
        database_.Run(fmt::format("PRAGMA user_version = {}", format));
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
    } catch (const std::exception& error) {
        const std::string_view why = error.what();
        try {
            database_.Run("ROLLBACK");
        } catch (const std::exception&) { // SQLite has done so itself, as it does when the disk is full
        }
        if (why.starts_with("database or disk is full") || why.starts_with("disk I/O error"))
            throw Refusal(Say({ "The disk of this world is full, so nothing can be saved. Make room there.",
                              "服务器磁盘已满，无法保存。请清理磁盘空间。" }),
                "err");
        throw;
    }
}

void Archive::Copy()
{
    const std::filesystem::path copy = CopyOf(file_), half = copy.string() + ".new";
    const auto drop = [&](const std::filesystem::path* file) {
        std::error_code ignored;
        std::filesystem::remove(*file, ignored);
    };
    const std::unique_ptr<const std::filesystem::path, decltype(drop)> dropped(&half, drop);
    store::Replace(half, "", store::Readers::OwnerOnly); // SQLite fills an empty file, and keeps its rights
    database_.Run("VACUUM INTO ?", { half.string() });
    store::Replace(copy, store::ReadAll(half), store::Readers::OwnerOnly, store::Survives::PowerCut);
}
