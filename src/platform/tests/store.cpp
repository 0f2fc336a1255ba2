#include "platform/store/credentials.h"
#include "platform/store/folder.h"
#include "platform/store/lock.h"
#include "platform/store/preferences.h"
#include "platform/tests/fulldisk.h"
#include "platform/world.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sys/stat.h>

namespace {

using namespace std::string_literals;

struct StoreTest : testing::Test {
    StoreTest() { outer.Get<store::Folder>().Path(); }
    std::filesystem::path Folder() { return outer.Get<store::Folder>().Path(); }

    /// Calls `use` with a new world that has the same files, as after a restart of the program.
    template <class Use>
    void Restart(Use use)
    {
        World world;
        world.Get<store::Folder>().Use(Folder());
        use(world);
    }

    World outer;
};

}

TEST_F(StoreTest, PreferencesOutliveTheProgram)
{
    Restart([](World& world) {
        auto& preferences = world.Get<store::Preferences>();
        EXPECT_EQ(preferences.Get("rate", 30), 30);
        preferences.Set("rate", 60);
        preferences.Set("volume", 0.25f);
        preferences.Set("name", "Änne \xC3(");
        preferences.Set("gone", 1);
        preferences.Remove("gone");
    });
    Restart([](World& world) {
        auto& preferences = world.Get<store::Preferences>();
        EXPECT_EQ(preferences.Get("rate", 30), 60);
        EXPECT_EQ(preferences.Get("volume", 1.f), 0.25f);
        EXPECT_EQ(preferences.Get("name", ""), "Änne \xC3(");
        EXPECT_EQ(preferences.Get("name", 5), 5);
        EXPECT_FALSE(preferences.Has("gone"));
    });
}

/// The file with the newest values remains if the program was killed. A power failure may have damaged it.
TEST_F(StoreTest, NewestPreferencesAreFound)
{
    const std::pair<const char*, int> cases[] { { R"({"rate":60})", 60 }, { "", 30 }, { R"({"rate":6)", 30 }, { "[60]", 30 } };
    for (const auto& [latest, rate] : cases) {
        SCOPED_TRACE(latest);
        store::Replace(Folder() / "preferences.json", R"({"rate":30})");
        store::Replace(Folder() / "preferences.json.latest", latest);
        for (int start = 0; start < 2; ++start)
            Restart([&](World& world) { EXPECT_EQ(world.Get<store::Preferences>().Get("rate", 0), rate); });
    }
}

TEST_F(StoreTest, FullDiskLosesNothing)
{
    Restart([](World& world) {
        world.Get<store::Preferences>().Set("rate", 60);
        world.Get<store::Credentials>().Set("password", "open sesame");
    });
    std::string causes;
    onFailure = [&](const Failure& failure) { causes += failure.cause; };
    Restart([&](World& world) {
        auto& preferences = world.Get<store::Preferences>();
        auto& credentials = world.Get<store::Credentials>();
        std::optional<FullDisk> full(8);
        preferences.Set("rate", 30);
        credentials.Set("password", "another"); // a login must continue although the password can't be saved
        full.reset();
        EXPECT_EQ(preferences.Get("rate", 0), 30);
        EXPECT_EQ(credentials.Get("password"), "another");
    }); // when the program ends, there is space on the disk again
    onFailure = nullptr;
    for (const char* file : { "preferences.json", "credentials" })
        EXPECT_NE(causes.find(file), causes.npos) << causes;
    Restart([](World& world) {
        EXPECT_EQ(world.Get<store::Preferences>().Get("rate", 0), 30);
        EXPECT_EQ(world.Get<store::Credentials>().Get("password"), "another");
    });
}

TEST_F(StoreTest, CredentialsAreReadableForTheUserAlone)
{
    Restart([](World& world) { world.Get<store::Credentials>().Set("password", "open sesame \xC3("); });
    for (const auto& entry : std::filesystem::directory_iterator(Folder())) {
        EXPECT_EQ(store::ReadAll(entry.path()).find("sesame"), std::string::npos) << entry.path();
        EXPECT_EQ(entry.status().permissions(), std::filesystem::perms(0600)) << entry.path();
    }
    Restart([](World& world) { EXPECT_EQ(world.Get<store::Credentials>().Get("password"), "open sesame \xC3("); });

    int failures = 0;
    onFailure = [&](const Failure&) { ++failures; };
    const char other = store::ReadAll(Folder() / "credentials").at(20) == 'x' ? 'y' : 'x';
    std::fstream(Folder() / "credentials", std::ios::in | std::ios::out).seekp(20).put(other);
    Restart([](World& world) { EXPECT_EQ(world.Get<store::Credentials>().Get("password"), ""); });
    onFailure = nullptr;
    EXPECT_EQ(failures, 1);
}

TEST_F(StoreTest, WindowsKeepEachOthersCredentials)
{
    store::Credentials first(Folder()), second(Folder());
    first.Set("anna", "open sesame");
    second.Set("bert", "another");
    first.Set("carla", "third");
    second.Set("anna", "changed");
    first.Read();
    EXPECT_EQ(first.Get("anna") + " " + first.Get("bert") + " " + first.Get("carla"), "changed another third");
    second.Set("bert", "");
    first.Set("carla", "fourth");
    EXPECT_EQ(first.Names(""), (std::vector<std::string> { "anna", "carla" }));
}

/// The file with the credentials may contain a guest's only password.
TEST_F(StoreTest, DamagedFilesAreKeptAside)
{
    const std::pair<const char*, const char*> cases[] { { "credentials", "credentials" }, { "credentials.key", "credentials" },
        { "preferences.json", "preferences.json" } };
    for (const auto& [damaged, unusable] : cases) {
        SCOPED_TRACE(damaged);
        Restart([](World& world) {
            world.Get<store::Credentials>().Set("password", "open sesame");
            world.Get<store::Preferences>().Set("rate", 60);
        });
        const std::string before = store::ReadAll(Folder() / unusable);
        std::ofstream(Folder() / damaged, std::ios::app) << "x";
        onFailure = [](const Failure&) { };
        Restart([](World& world) {
            world.Get<store::Credentials>().Set("password", "another");
            world.Get<store::Preferences>().Set("rate", 30);
        });
        onFailure = nullptr;
        EXPECT_TRUE(store::ReadAll(Folder() / (unusable + std::string(".damaged"))).starts_with(before));
        EXPECT_TRUE(std::filesystem::exists(Folder() / (damaged + std::string(".damaged"))));
        for (const auto& entry : std::filesystem::directory_iterator(Folder()))
            std::filesystem::remove(entry.path());
    }
}

TEST_F(StoreTest, LocksAreSharedOrExclusive)
{
    using store::Lock;
    const auto file = Folder() / "lock";
    {
        const Lock first(file, Lock::Kind::Shared);
        EXPECT_TRUE(Lock::Try(file, Lock::Kind::Shared));
        EXPECT_FALSE(Lock::Try(file, Lock::Kind::Exclusive));
    }
    using std::filesystem::perms;
    std::filesystem::permissions(file, perms::others_read, std::filesystem::perm_options::add);
    const std::optional<Lock> alone = Lock::Try(file, Lock::Kind::Exclusive);
    EXPECT_EQ(std::filesystem::status(file).permissions(), perms::owner_read | perms::owner_write) << "others could lock it, too";
    EXPECT_TRUE(alone);
    EXPECT_FALSE(Lock::Try(file, Lock::Kind::Shared));
}
