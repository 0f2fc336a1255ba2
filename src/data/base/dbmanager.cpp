#include "data/base/dbmanager.h"

#include "assets/loading/loadmanager.h"
#include "assets/packs/asset.h"
#include "assets/packs/sourcepacks.h"
#include "core/messagebus.h"
#include "data/base/build.h"
#include "data/texts/language.h"
#include "platform/guid.h"
#include "platform/store/folder.h"

#include <fmt/format.h>

DESCRIBE(DB::DBManager)

namespace DB {

namespace {

const bool registered = BeforeFirstScene(DBManager::CreateDBManager);
const bool fresh = OnFreshStart([] { DBManager::isServerMode = false; });

}

void DBManager::CreateDBManager() { CreateInstance(/*dontDestroyOnLoad=*/true); }

DBHandle& DBManager::DBH() const { return ::DBH(); }

void DBManager::OnCreate()
{
    M::BaseISingleton<DBManager>::OnCreate();
    if (I() == Ref<DBManager>(*this) && LoadManager::IsLoadLoadManagerAsset())
        Guard(this, "the tables", [&] { InitDB(); });
}

void DBManager::OnDestroy()
{
    if (I() != Ref<DBManager>(*this))
        return;
    Clear();
    M::BaseISingleton<DBManager>::OnDestroy();
}

void DBManager::InitDB()
{
    if (isInitDB_)
        return;
    if (sourcepacks::InUse())
        tables::UseSource();
    else if (const Ptr<TextAsset> shipped = LoadManager::GetBundleAsset<TextAsset>("db", "_db"))
        Open(shipped->text);
    else if (!DBH().IsOpen())
        throw std::runtime_error("the pack of the tables is not loaded");
    isInitDB_ = true;
    Guard(this, "the texts of the tables", M::Language::Init); // older databases contain no texts
    MessageBus::SendMessage(ConstUtility::MESSAGEDBINIT);
}

void DBManager::Open(std::string_view tables)
{
    const std::filesystem::path& folder = world.Get<store::Folder>().Path();
    if (isServerMode && ownFile_.empty())
        ownFile_ = folder / fmt::format("db_{}.sqlite", NewGuid());
    const std::filesystem::path file = isServerMode ? ownFile_ : folder / "tables.db";
    std::string last;
    Guard(this, "the tables of the last start", [&] { last = store::ReadAll(file); });
    if (last != tables)
        store::Replace(file, tables); // another client that has opened the old file can still read it
    DBH().Open(file);
    std::error_code ignored;
    if (isServerMode) // the open file stays readable, and a server that is killed leaves no file behind
        std::filesystem::remove(file, ignored);
}

void DBManager::ResetData()
{
    isInitDB_ = false;
    DBH().Clear();
}

void DBManager::Clear() { DBH().Clear(); }

}
