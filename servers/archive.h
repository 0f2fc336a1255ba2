#pragma once

#include "platform/sql/database.h"

#include <fstream>
#include <future>
#include <optional>

namespace server {

/// The folder in which a world keeps its players and accounts. It knows the files there: `players.db`, `copy.db` of the day's beginning,
/// and those of earlier versions. Each batch of changes is there whole or not at all, also after a kill. Only one process can have it open.
class Archive {
public:
    /// Grows whenever earlier versions would misread what this one writes, or have left something to mend (see Repair). They refuse a file
    /// with a higher number.
    static constexpr int64_t format = 5;

    enum Part : int32_t { State, Notes, Shared, Account };
    /// One value of one player, as JSON. Shared ones and accounts belong to nobody (0); an empty object deletes them.
    struct Entry {
        int64_t owner = 0;
        int32_t part = State;
        std::string key, value;

        /// Long values are packed in the file. These return the text, and its length without unpacking it.
        std::string Text() const;
        size_t Length() const;
    };

    /// Where the file of the players is missing, the copy takes its place, if it is whole. Everything else that is wrong is thrown, with
    /// what the host can do about it, and all files stay as they are.
    explicit Archive(std::filesystem::path folder);

    /// Hands on all values one by one, in the order in which they were first written. Whatever `take` throws is a fault of the file.
    void ReadAll(const std::function<void(const Entry& entry)>& take);
    /// The same with the values of one owner.
    void ReadAll(int64_t owner, const std::function<void(const Entry& entry)>& take);
    /// Throws when there is no such value.
    Entry Read(int64_t owner, Part part, const std::string& key);
    /// The file of earlier versions with all accounts. It stays until there is a copy that has them, too.
    std::filesystem::path OldAccounts() const { return folder_.parent_path() / "accounts.json"; }
    void Write(const std::vector<Entry>& changes);
    /// The format of the version that wrote the file, until everything in it is mended.
    int64_t Written() const { return written_; }
    void NoteMended();

    /// Makes a new copy once a day, on a thread of its own. The earlier one stays if that fails, as on a full disk, and it is tried again
    /// an hour later. `now` is in seconds.
    void KeepCopy(int64_t day, int64_t now);

private:
    std::filesystem::path File() const { return folder_ / "players.db"; }
    std::filesystem::path CopyFile() const { return folder_ / "copy.db"; }
    void Open();
    void TakeCopy() const;
    std::string Advice() const;
    void MakeCopy();
    void EndCopying();

    std::filesystem::path folder_;
    std::ifstream file_; // stays open: closing it would give up the lock that SQLite has on the file
    std::optional<sql::Database> database_;
    int64_t written_ = 0;
    int64_t triedOn_ = 0, triedAt_ = 0; // the last copy: the day, and the second
    bool isCopied_ = false;
    std::future<bool> copying_; // ends before anything else here
};

}
