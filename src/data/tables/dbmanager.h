#pragma once

#include "core/managers.h"
#include "data/tables/dbhandle.h"

namespace DB {

/// Opens the tables when the asset packs are current, and tells it: the message "db_init".
class DBManager : public M::BaseISingleton<DBManager> {
public:
    /// Creates the manager, which stays until the program ends.
    static void CreateDBManager();

    DBHandle& DBH() const;
    /// Opens the file that came with the pack "db". Does nothing while the tables are open.
    void InitDB();
    /// Writes these tables to a file, unless it holds the same ones already, and opens it.
    void Open(std::string_view tables);
    /// Makes the next InitDB open the pack's file again.
    void ResetData();
    void Clear();

    /// Battle servers of one machine have a file each.
    static inline bool isServerMode = false;

    void OnCreate() override;
    void OnDestroy() override;

private:
    std::filesystem::path ownFile_; // a battle server's own file, which has no name once it is open
    bool isInitDB_ = false;
};

}
