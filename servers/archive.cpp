#include "servers/archive.h"

#include "servers/game.h"
#include "servers/kept.h"

#include "core/log.h"
#include "platform/digest/digest.h"
#include "platform/guard.h"
#include "platform/store/folder.h"

#include <cstring>

using server::Archive;

namespace {

/// A row of the table `kept`.
struct Kept {
    int64_t number = 0, owner = 0;
    int32_t part = 0;
    std::string key, value;

    operator Archive::Entry() { return { owner, part, std::move(key), std::move(value) }; }
};

}

DESCRIBE(Kept, number, owner, part, key, value)

namespace {

bool HoldsSomething(const std::filesystem::path& file)
{
    std::error_code none;
    return std::filesystem::file_size(file, none) > 0 && !none;
}

constexpr auto table = "CREATE TABLE IF NOT EXISTS kept (owner INTEGER, part INTEGER, key TEXT, value TEXT, UNIQUE (owner, part, key))";

constexpr std::string_view packedHead = "\x1F\x8B"; // the first bytes of gzip data; no JSON begins with them
bool IsPacked(std::string_view value) { return value.starts_with(packedHead); }

/// Writes an entry. Long values are compressed, as strangers may fill their players' bags: each row repeats the names of its columns, so
/// this saves more than nine tenths.
void Put(sql::Database& database, const Archive::Entry& entry)
{
    constexpr size_t longest = 4'000;
    if (entry.part >= Archive::Shared && entry.value == "{}") // deleted, such as a guild that was dissolved
        return void(database.Run("DELETE FROM kept WHERE owner = ? AND part = ? AND key = ?", { entry.owner, entry.part, entry.key }));
    const bool isLong = entry.value.size() > longest;
    database.Run(fmt::format("INSERT INTO kept VALUES (?, ?, ?, {}) ON CONFLICT DO UPDATE SET value = excluded.value",
                     isLong ? "CAST(? AS BLOB)" : "?"),
        { entry.owner, entry.part, entry.key, isLong ? digest::Gzip(entry.value) : entry.value });
}

/// Returns whether the file is an undamaged database with at least one entry.
bool IsWhole(const std::filesystem::path& file)
try {
    sql::Database copy(file);
    return copy.Ask("PRAGMA quick_check").rows.at(0).at(0) == json::value("ok")
        && copy.Ask("SELECT count(*) FROM kept").rows.at(0).at(0).as_int64() > 0;
} catch (const std::exception&) {
    return false;
}

}

std::string Archive::Entry::Text() const { return IsPacked(value) ? digest::Gunzip(value) : value; }

size_t Archive::Entry::Length() const
{
    uint32_t length = 0; // gzip writes the original length into the last four bytes
    if (!IsPacked(value) || value.size() < sizeof(length))
        return value.size();
    std::memcpy(&length, value.data() + value.size() - sizeof(length), sizeof(length));
    return length;
}

Archive::Archive(std::filesystem::path folder)
    : folder_(std::move(folder))
{
    std::filesystem::create_directories(folder_);
    if (!HoldsSomething(File()))
        TakeCopy();
    Blame(File(), [this] { Open(); }, [this] { return Advice(); });
}

/// Replaces a missing or empty players' file by its copy. If there is no copy and the world isn't new, it throws instead of beginning with
/// an empty file: the host may still have the players somewhere.
void Archive::TakeCopy() const
{
    constexpr auto ways = "Put a copy of the whole folder in its place; without one, --fresh begins a new world, without its players";
    if (HoldsSomething(CopyFile()) && !IsWhole(CopyFile()))
        throw std::runtime_error(fmt::format("{} is missing, and {} is damaged. {}", File().string(), CopyFile().string(), ways));
    if (HoldsSomething(CopyFile())) {
        for (const char* journal : { "-wal", "-shm" }) // journals of the lost file, which SQLite would apply to this one
            std::filesystem::remove(File().string() + journal);
        store::Replace(File(), store::ReadAll(CopyFile()), store::Readers::OwnerOnly, store::Survives::PowerCut);
        spdlog::error("{} was missing, and has been made from its copy", File().string());
    } else if (HoldsSomething(OldAccounts()) || HoldsSomething(folder_.parent_path() / "identity.pem")) {
        throw std::runtime_error(fmt::format("{} is missing or empty, though this world isn't new. {}", File().string(), ways));
    }
}

/// Opens the players' file for reading and writing. Throws if a later version of the game has written it.
void Archive::Open()
{
    database_.emplace(File(), sql::Database::Open::ToWrite);
    // 0 in a new file, and in those of versions before 2026-12-28, which didn't set it
    written_ = database_->Ask("PRAGMA user_version").rows.at(0).at(0).as_int64();
    if (written_ > format)
        throw OfLaterVersion(
            "A later version of the game has played in this world. Update this one, or choose another world with --folder.");
    std::error_code ignored; // some file systems have no permissions
    using std::filesystem::perms;
    std::filesystem::permissions(File(), perms::owner_read | perms::owner_write, ignored); // the file holds private messages
    // A killed process loses nothing. A power failure may lose the last few answers, but none of them has to wait for the disk.
    database_->Run("PRAGMA journal_mode = WAL");
    database_->Run("PRAGMA synchronous = NORMAL");
    database_->Run(table);
    file_.open(File(), std::ios::binary);
    // Versions before 2026-12-29 had no accounts in this file. The next format only added these, so there is nothing to repair.
    if (constexpr int64_t beforeAccounts = 4; written_ == beforeAccounts)
        NoteMended();
}

void Archive::NoteMended()
{
    database_->Run(fmt::format("PRAGMA user_version = {}", format));
    written_ = format;
}

/// Returns what the host can do when the players' file is damaged.
std::string Archive::Advice() const
{
    if (IsWhole(CopyFile()))
        return "Move this file away: then everybody has again what they had when the world was last started, or when its day began";
    return fmt::format("{}. Put a copy of the whole folder in its place. Without one, the program sqlite3 can still read most of it, and "
                       "--fresh begins a new world",
        HoldsSomething(CopyFile()) ? fmt::format("Its copy, {}, is damaged, too", CopyFile().string()) : "It has no copy");
}

// The entries are read in parts, so that they are never in memory all at once.
void Archive::ReadAll(const std::function<void(const Entry&)>& take)
{
    int64_t last = 0;
    const auto next
        = [&] { return database_->Select<Kept>("SELECT rowid AS number, * FROM kept WHERE rowid > ? ORDER BY rowid LIMIT 50", { last }); };
    const auto read = [&] {
        for (auto some = next(); !some.empty(); some = next())
            for (const auto& each : some) {
                take(*each);
                last = each->number;
            }
    };
    Blame(File(), read, [this] { return Advice(); });
}

void Archive::ReadAll(int64_t owner, const std::function<void(const Entry&)>& take)
{
    const auto read = [&] {
        for (const auto& each : database_->Select<Kept>("SELECT * FROM kept WHERE owner = ? ORDER BY rowid", { owner }))
            take(*each);
    };
    Blame(File(), read, [this] { return Advice(); });
}

Archive::Entry Archive::Read(int64_t owner, Part part, const std::string& key)
{
    const auto kept = database_->First<Kept>("SELECT * FROM kept WHERE owner = ? AND part = ? AND key = ?", { owner, int32_t(part), key });
    if (!kept)
        throw std::runtime_error(fmt::format("{} has no {} of {}", File().string(), key, owner));
    return *kept;
}

void Archive::Write(const std::vector<Entry>& changes)
{
    EndCopying();
    database_->Run("BEGIN");
    try {
        for (const Entry& entry : changes)
            Put(*database_, entry);
        database_->Run("COMMIT");
    } catch (const std::exception&) {
        try {
            database_->Run("ROLLBACK");
        } catch (const std::exception&) { // SQLite has already rolled back, as it does on a full disk
        }
        throw;
    }
}

// What is shared stays, even if a damaged file names its owner, 0, as a player.
void Archive::Remove(const std::vector<int64_t>& players)
{
    for (const int64_t player : players)
        database_->Run("DELETE FROM kept WHERE owner = ? AND part IN (?, ?)", { player, int32_t(State), int32_t(Notes) });
}

/// Checks whether the thread that copies the file has finished, and notes the result.
void Archive::EndCopying()
{
    if (!copying_.valid() || copying_.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return;
    isCopied_ = copying_.get();
    database_->Run("PRAGMA wal_autocheckpoint = 1000");
    std::error_code ignored;
    if (isCopied_ && written_ == format) // versions before 2026-12-29, which need the old file, can't open this world any more
        std::filesystem::remove(OldAccounts(), ignored);
}

void Archive::KeepCopy(int64_t day, int64_t now)
{
    constexpr int64_t pause = 3'600;
    EndCopying();
    const bool isDue = triedOn_ != day || (!isCopied_ && now >= triedAt_ + pause);
    if (!isDue || copying_.valid() || database_->Ask("SELECT 1 FROM kept LIMIT 1").rows.empty()) // an empty world needs no copy
        return;
    triedOn_ = day;
    triedAt_ = now;
    isCopied_ = false;
    // The journal is written into the file now, and then not again until the copy is finished.
    database_->Run("PRAGMA wal_checkpoint(TRUNCATE)");
    database_->Run("PRAGMA wal_autocheckpoint = 0");
    copying_ = std::async(std::launch::async, [this] { return Guard(nullptr, "copying the players", [this] { MakeCopy(); }); });
}

/// Copies the file, and replaces the last copy when the new one is complete. An incomplete copy is deleted, as players need the space on
/// the disk.
void Archive::MakeCopy()
{
    const std::filesystem::path half = CopyFile().string() + ".new";
    const auto drop = [](const std::filesystem::path* file) {
        std::error_code ignored;
        std::filesystem::remove(*file, ignored);
    };
    const std::unique_ptr<const std::filesystem::path, decltype(drop)> dropped(&half, drop);
    // an empty file with the right permissions, also in place of one that a killed process has left
    store::Replace(half, "", store::Readers::OwnerOnly);
    std::error_code unknown;
    if (std::filesystem::space(folder_, unknown).available < std::filesystem::file_size(File()))
        throw std::runtime_error("the disk has no room for it");
    file_.clear();
    file_.seekg(0);
    if (!(std::ofstream(half, std::ios::binary) << file_.rdbuf()).flush())
        throw std::runtime_error("the disk is full or fails");
    // the copy needs no journal; this also syncs it to the disk
    sql::Database(half, sql::Database::Open::ToWrite).Run("PRAGMA journal_mode = DELETE");
    if (!IsWhole(half))
        throw std::runtime_error("the new copy is damaged");
    std::filesystem::rename(half, CopyFile());
}
