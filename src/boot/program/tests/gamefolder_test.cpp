#include "boot/program/gamefolder.h"
#include "platform/store/folder.h"
#include "platform/world.h"

#include <gtest/gtest.h>

#include <fstream>

/// Two games with the same folder would overwrite each other's accounts, and with them the only copy of a guest's password.
TEST(GameFolder, GivesEachRunningGameADeviceOfItsOwn)
{
    World world;
    const auto folder = world.Get<store::Folder>().Path();
    auto first = std::make_optional<gamefolder::Device>(folder);
    const gamefolder::Device second(folder, 0), third(folder, 0);
    EXPECT_EQ((std::set { first->path, second.path, third.path }).size(), 3u);
    const auto path = first->path;
    EXPECT_THROW(gamefolder::Forget(folder, "device"), std::runtime_error);
    std::thread closing([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        first.reset();
    });
    EXPECT_EQ(gamefolder::Device(folder).path, path);
    closing.join();
}

/// `--fresh` deletes the game's data, but the player can name any folder, which may contain other files.
TEST(GameFolder, ForgetsOnlyWhatTheGameMade)
{
    World world;
    const auto folder = world.Get<store::Folder>().Path();
    std::filesystem::create_directories(folder / "servers");
    for (const char* own : { "letter.txt", "servers/photo.png" })
        std::ofstream(folder / own) << "mine";
    for (const char* part : { "device", "servers" })
        std::ofstream(gamefolder::Make(folder, part) / "save") << "the game's";
    gamefolder::Forget(folder, "device");
    EXPECT_THROW(gamefolder::Forget(folder, "servers"), std::runtime_error);
    EXPECT_FALSE(std::filesystem::exists(folder / "device"));
    for (const char* own : { "letter.txt", "servers/photo.png" })
        EXPECT_TRUE(std::filesystem::exists(folder / own)) << own;
}

/// Nothing can be stored in a home directory that was mounted read-only, for example. The message appears in the terminal.
TEST(GameFolder, SaysWhatHelpsWhereNothingCanBeKept)
{
    World world;
    const auto file = world.Get<store::Folder>().Path() / "file";
    std::ofstream(file) << "no folder";
    try {
        gamefolder::Make(file, "device");
        FAIL() << "it should have refused";
    } catch (const std::exception& error) {
        const std::string said = error.what();
        for (const std::string& part : { file.string(), std::string("--folder") })
            EXPECT_NE(said.find(part), said.npos) << said;
    }
}
