#pragma once

#include "platform/sql/database.h"

#include <optional>

namespace server {

/// The file in which the game server keeps its players. Each batch of changes is there whole or not at all, also after a
/// kill. Only one process can have it open.
class Archive {
public:
    /// Grows whenever earlier versions would misread what this one writes. They refuse a file with a higher number.
    static constexpr int64_t format = 1;

    enum Part : int32_t { State, Notes, Shared };
    /// One value of one player, as JSON. The shared ones belong to nobody (0).
    struct Entry {
        int64_t owner = 0;
        int32_t part = State;
        std::string key, value;
    };

    /// Throws when the file is damaged, in use or of a later version, and leaves it as it is. A missing or empty one is made from its
    /// copy, if there is one.
    explicit Archive(const std::filesystem::path& file);

    std::vector<Ptr<Entry>> ReadAll();
    void Write(const std::vector<Entry>& changes);
    /// Copies what is written by now. Throws when it can't, and keeps the earlier copy.
    void Copy();

    static std::filesystem::path CopyOf(const std::filesystem::path& file) { return file.parent_path() / "copy.db"; }

private:
    std::filesystem::path file_;
    sql::Database database_;
};

}
