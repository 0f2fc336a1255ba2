#pragma once

#include "platform/sql/database.h"

#include <fstream>
#include <future>
#include <optional>

namespace server {

/// The folder with the players and accounts of a world: `players.db`, and `copy.db` with the state at the beginning of the day. Each batch
/// of changes is written completely or not at all, even if the process is killed. Only one process can open the folder at a time.
class Archive {
public:
    /// The version of the file format. It increases when earlier versions would misread the new files, or when data that they have written
    /// needs a repair (see Repair). Earlier versions refuse files with a higher number.
    static constexpr int64_t format = 5;

    /// `State` is what the client knows of a player, `Notes` what only the server keeps, and `Shared` what belongs to all players.
    enum Part : int32_t { State, Notes, Shared, Account };
    /// One value of one player, as JSON. Shared values and accounts have the owner 0, and are deleted by writing an empty object.
    struct Entry {
        int64_t owner = 0;
        int32_t part = State;
        std::string key, value;

        /// Long values are compressed. `Text` decompresses them, and `Length` returns the length of that text without doing so.
        std::string Text() const;
        size_t Length() const;
    };

    /// Opens the files. If the players' file is missing, an intact copy replaces it. Any other fault throws an exception with advice for
    /// the host, and all files stay as they are.
    explicit Archive(std::filesystem::path folder);

    /// Passes all values to `take` one by one, in the order in which they were first written. An exception from `take` is reported as
    /// damage to the file.
    void ReadAll(const std::function<void(const Entry& entry)>& take);
    /// The same for the values of one owner.
    void ReadAll(int64_t owner, const std::function<void(const Entry& entry)>& take);
    /// Throws when there is no such value.
    Entry Read(int64_t owner, Part part, const std::string& key);
    /// The file in which versions before 2026-12-29 kept all accounts. It is deleted once a copy of the new file contains them, too.
    std::filesystem::path OldAccounts() const { return folder_.parent_path() / "accounts.json"; }
    /// Writes all changes in one transaction. Throws if that fails, such as on a full disk.
    void Write(const std::vector<Entry>& changes);
    /// Deletes all values of these players.
    void Remove(const std::vector<int64_t>& players);
    /// The format of the version that last wrote the file, until `NoteMended` confirms that all its data has been repaired.
    int64_t Written() const { return written_; }
    void NoteMended();

    /// Copies the file once a day, on a thread of its own. If that fails, such as on a full disk, the earlier copy stays and the next
    /// attempt is an hour later. `now` is in seconds.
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
    std::ifstream file_; // stays open, since closing it would release SQLite's lock on the file
    std::optional<sql::Database> database_;
    int64_t written_ = 0;
    int64_t triedOn_ = 0, triedAt_ = 0; // when the last copy was begun: the day, and the second
    bool isCopied_ = false;
    std::future<bool> copying_; // destroyed first, which waits for the end of the copying
};

}
