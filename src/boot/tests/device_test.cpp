#include "platform/store/folder.h"
#include "platform/text/library.h"
#include "testing/players.h"
#include "testing/run.h"

#include <gtest/gtest.h>

#include <set>
#include <thread>

namespace {

using Path = std::filesystem::path;

/// Each source file that stores files on a device, and the names of these files.
const std::map<std::string, std::vector<std::string>> keepers {
    { "src/assets/packs/bundlecache.cpp", { "packs", "packs.unfinished" } },
    { "src/boot/program/firstvisit.cpp", {} }, // only copies files of the others
    { "src/boot/program/program.cpp", {} }, // only sets the folder
    { "src/game/debug/filelog.cpp", {} }, // logs, which the game never reads
    { "src/game/debug/screenshots.cpp", { "image" } },
    { "src/game/func.cpp", { "uid.txt" } },
    { "src/data/base/dbmanager.cpp", { "tables.db" } },
    { "src/features/skills/screens/panel/heropetmovie.cpp", { "films" } },
    { "src/platform/store/credentials.cpp", { "credentials", "credentials.key", "credentials.lock" } },
    { "src/platform/store/preferences.cpp", { "preferences.json", "preferences.json.latest" } },
    { "src/ui/framework/cells/smallcells.cpp", { "image" } },
};
const std::set<std::string> logins { "credentials", "credentials.key", "preferences.json", "preferences.json.latest" };

/// Replaces the file instead of writing into it, because a running client may still read the old one.
void Put(const Path& file, std::string_view content)
{
    std::filesystem::remove_all(file);
    store::Replace(file, content);
}

void PutFolder(const Path& file)
{
    std::filesystem::remove_all(file);
    std::filesystem::create_directories(file / "something");
}

/// What a crash, a broken disk, another program or another version can do to a file.
const std::vector<std::pair<const char*, void (*)(const Path&)>> damages {
    { "cut off", [](const Path& file) { Put(file, store::ReadAll(file).substr(0, std::filesystem::file_size(file) / 2)); } },
    { "something else", [](const Path& file) { Put(file, R"({"version":[2,{"x":null}]})"); } },
    { "a folder", PutFolder },
};

/// Gives extreme values to all numbers in the settings. The login stays valid.
void MakeOdd(const Path& preferences)
{
    json::object settings = json::parse(store::ReadAll(preferences)).as_object();
    for (auto& [name, value] : settings)
        if (value.is_int64())
            value = name.size() % 2 == 0 ? INT32_MIN : INT32_MAX;
        else if (value.is_double())
            value = 1e30;
    Put(preferences, json::serialize(settings));
}

class DeviceTest : public testing::Test {
protected:
    DeviceTest()
    {
        run_.Do({ "packs" });
        run_.Do({ "player", "known" });
        folder_ = run_.TheClient().world.Get<store::Folder>().Path();
    }

    /// Returns whether `path` is one of these files and folders, or lies in one of them.
    static bool IsOf(const std::set<std::string>& names, const Path& path) { return names.contains(*path.begin()); }

    std::vector<Path> Files() const
    {
        std::vector<Path> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_))
            if (entry.is_regular_file())
                files.push_back(entry.path().lexically_relative(folder_));
        return files;
    }

    /// Waits until the settings are written, because the thread that writes them would replace a damaged file. Until then, the newest
    /// settings are in a file of their own.
    void AwaitSettings() const
    {
        for (int32_t i = 0; i < 10'000 && std::filesystem::exists(folder_ / "preferences.json.latest"); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    void Restart(const char* button)
    {
        run_.Start();
        tour::OpenStartScene(run_.TheClient());
        run_.Until([&] { return bool(run_.TheUi().Find(button)); }, 60);
        run_.ForgiveFailures(); // the game logs an error for each file that it can't read
    }
    void GoToTown()
    {
        run_.Click("btnEnter");
        run_.Until([&] { return bool(run_.TheUi().Find("Main")); }, 60);
        run_.ForgiveFailures();
    }

    const Tour::Settings settings_;
    tour::Run run_ { settings_ };
    Path folder_;
};

}

TEST(Device, EverythingThatItKeepsIsKnown)
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
        const std::string source = entry.path();
        const bool isTest
            = source.find("/tests/") != source.npos || source.find("/benches/") != source.npos || source.starts_with("src/testing");
        if (entry.path().extension() != ".cpp" || isTest)
            continue;
        const std::string text = text::ReadFile(source);
        if (text.find("Get<store::Folder>") != text.npos || text.find("Get<Folder>") != text.npos)
            EXPECT_TRUE(keepers.contains(source)) << source << " keeps files: name them above, so that they are damaged below";
    }
}

TEST_F(DeviceTest, TheGameStartsWhateverIsLeftOfItsFiles)
{
    std::set<std::string> known;
    for (const auto& [source, names] : keepers)
        known.insert(names.begin(), names.end());
    for (const auto& [name, damage] : damages) {
        SCOPED_TRACE(name);
        AwaitSettings();
        for (const Path& file : Files()) {
            EXPECT_TRUE(IsOf(known, file)) << file;
            if (!IsOf(logins, file))
                damage(folder_ / file);
        }
        MakeOdd(folder_ / "preferences.json");
        Restart("btnEnter");
        GoToTown();
    }
    for (const std::string& name : known)
        if (!logins.contains(name))
            std::filesystem::is_directory(folder_ / name) ? Put(folder_ / name, "no folder") : PutFolder(folder_ / name);
    Restart("btnEnter");
    GoToTown();
}

TEST_F(DeviceTest, WhoeverHasLostTheLoginCanLogInAgain)
{
    for (const auto& [name, damage] : damages) {
        SCOPED_TRACE(name);
        AwaitSettings();
        damage(folder_ / "preferences.json");
        Restart("btnLogin");
        EXPECT_EQ(run_.TheUi().TextOf("inputAccount"), "known") << "a guest would have lost everything";
        run_.Click("btnLogin");
        run_.Until([&] { return bool(run_.TheUi().Find("btnEnter")); }, 60);
        run_.ForgiveFailures();
        for (const char* file : { "credentials", "credentials.key" }) {
            damage(folder_ / file);
            Restart("btnLogin");
            tour::KeepLogin(run_.TheClient().servers, "known");
        }
    }
}
