#include "servers/archive.h"

#include "servers/game.h"
#include "servers/kept.h"

#include "core/log.h"
#include "platform/guard.h"
#include "platform/store/folder.h"

using server::Archive;

DESCRIBE(Archive::Entry, owner, part, key, value)

namespace {

bool HoldsSomething(const std::filesystem::path& file)
{
    std::error_code none;
    return std::filesystem::file_size(file, none) > 0 && !none;
}

constexpr auto table = "CREATE TABLE IF NOT EXISTS kept (owner INTEGER, part INTEGER, key TEXT, value TEXT, UNIQUE (owner, part, key))";

void Put(sql::Database& database, const Archive::Entry& entry)
{
    database.Run("INSERT INTO kept VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value",
        { entry.owner, entry.part, entry.key, entry.value });
}

bool IsWhole(const std::filesystem::path& file)
try {
    sql::Database copy(file);
    return copy.Ask("PRAGMA quick_check").rows.at(0).at(0) == json::value("ok")
        && copy.Ask("SELECT count(*) FROM kept").rows.at(0).at(0).as_int64() > 0;
} catch (const std::exception&) {
    return false;
}

}

Archive::Archive(std::filesystem::path folder)
    : folder_(std::move(folder))
{
    std::filesystem::create_directories(folder_);
    if (!HoldsSomething(File()))
        TakeCopy();
    Blame(File(), [this] { Open(); }, [this] { return Advice(); });
}

/// A copy without its folders, or a file that a power failure has emptied, must not begin anew in silence: the host may still have the
/// players somewhere.
void Archive::TakeCopy() const
{
    constexpr auto ways = "Put a copy of the whole folder in its place; without one, --fresh begins a new world, without its players";
    if (HoldsSomething(CopyFile()) && !IsWhole(CopyFile()))
        throw std::runtime_error(fmt::format("{} is missing, and {} is damaged. {}", File().string(), CopyFile().string(), ways));
    if (HoldsSomething(CopyFile())) {
        for (const char* journal : { "-wal", "-shm" }) // of the lost file; SQLite would mix it with this one
            std::filesystem::remove(File().string() + journal);
        store::Replace(File(), store::ReadAll(CopyFile()), store::Readers::OwnerOnly, store::Survives::PowerCut);
        spdlog::error("{} was missing, and has been made from its copy", File().string());
    } else if (HoldsSomething(folder_.parent_path() / "accounts.json") && OldFiles().empty()) {
        throw std::runtime_error(fmt::format("{} is missing or empty, though this world has accounts. {}", File().string(), ways));
    }
}

void Archive::Open()
{
    database_.emplace(File(), sql::Database::Open::ToWrite);
    written_ = database_->Ask("PRAGMA user_version").rows.at(0).at(0).as_int64(); // 0 in a new file, and in those before the mark
    if (written_ > format)
        throw OfLaterVersion(
            "A later version of the game has played in this world. Update this one, or choose another world with --folder.");
    std::error_code ignored; // some disks know no rights
    using std::filesystem::perms;
    std::filesystem::permissions(File(), perms::owner_read | perms::owner_write, ignored); // players write to each other
    // A kill loses nothing. A power failure may take the last few answers, but none of them waits for the disk.
    database_->Run("PRAGMA journal_mode = WAL");
    database_->Run("PRAGMA synchronous = NORMAL");
    database_->Run(table);
}

void Archive::NoteMended()
{
    database_->Run(fmt::format("PRAGMA user_version = {}", format));
    written_ = format;
}

std::string Archive::Advice() const
{
    if (IsWhole(CopyFile()))
        return "Move this file away: then everybody has again what they had when the world was last started, or when its day began";
    return fmt::format("{}. Put a copy of the whole folder in its place. Without one, the program sqlite3 can still read most of it, and "
                       "--fresh begins a new world",
        HoldsSomething(CopyFile()) ? fmt::format("Its copy, {}, is damaged, too", CopyFile().string()) : "It has no copy");
}

void Archive::ReadAll(const std::function<void(const Entry&)>& take)
{
    const auto read = [&] {
        for (const auto& entry : database_->Select<Entry>("SELECT * FROM kept ORDER BY rowid"))
            take(*entry);
    };
    Blame(File(), read, [this] { return Advice(); });
}

std::vector<std::filesystem::path> Archive::OldFiles() const
{
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(folder_))
        if (file.path().extension() == ".json" && HoldsSomething(file.path()))
            files.push_back(file.path());
    return files;
}

void Archive::Write(const std::vector<Entry>& changes)
{
    database_->Run("BEGIN");
    try {
        for (const Entry& entry : changes)
            Put(*database_, entry);
        database_->Run("COMMIT");
    } catch (const std::exception&) {
        try {
            database_->Run("ROLLBACK");
        } catch (const std::exception&) { // SQLite has done so itself, as it does when the disk is full
        }
        throw;
    }
}

void Archive::KeepCopy(int64_t day)
{
    if (std::exchange(copied_, day) == day)
        return;
    std::vector<Entry> entries;
    for (const auto& entry : database_->Select<Entry>("SELECT * FROM kept ORDER BY rowid"))
        entries.push_back(std::move(*entry));
    if (entries.empty()) { // nobody has come yet
        copied_ = 0;
        return;
    }
    copying_ = std::async(std::launch::async, [this, entries = std::move(entries), written = written_] {
        Guard(nullptr, "copying the players", [&] { MakeCopy(entries, written); });
    });
}

void Archive::MakeCopy(const std::vector<Entry>& entries, int64_t written) const
{
    const std::filesystem::path half = CopyFile().string() + ".new";
    const auto drop = [](const std::filesystem::path* file) {
        std::error_code ignored;
        std::filesystem::remove(*file, ignored);
    };
    const std::unique_ptr<const std::filesystem::path, decltype(drop)> dropped(&half, drop);
    store::Replace(half, "", store::Readers::OwnerOnly); // SQLite fills an empty file, and keeps its rights
    {
        sql::Database copy(half, sql::Database::Open::ToWrite);
        copy.Run("BEGIN");
        copy.Run(table);
        for (const Entry& entry : entries)
            Put(copy, entry);
        copy.Run(fmt::format("PRAGMA user_version = {}", written));
        copy.Run("COMMIT");
    }
    if (!IsWhole(half))
        throw std::runtime_error("the new copy is damaged");
    store::Replace(CopyFile(), store::ReadAll(half), store::Readers::OwnerOnly, store::Survives::PowerCut);
}
