#pragma once

#include "core/managers.h"
#include "data/base/dbhandle.h"

namespace DB {

/// Opens the database of tables as soon as the asset packs are up to date, and then sends the message "db_init".
class DBManager : public M::BaseISingleton<DBManager> {
public:
    /// Creates the manager. It is never deleted.
    static void CreateDBManager();

    DBHandle& DBH() const;
    /// Opens the database from the asset pack "db". Does nothing if it is already open.
    void InitDB();
    /// Writes the content of a database to a file, unless the file already has the same content, and opens it.
    void Open(std::string_view tables);
    /// Makes the next InitDB open the pack's file again.
    void ResetData();
    void Clear();

    /// True in battle servers. Several can run on one machine, so each writes its own file.
    static inline bool isServerMode = false;

    void OnCreate() override;
    void OnDestroy() override;

private:
    std::filesystem::path ownFile_; // a battle server's own file; it is deleted once it is open
    bool isInitDB_ = false;
};

}
