#include "boot/program/gamefolder.h"
#include "platform/store/folder.h"
#include "platform/world.h"

#include <gtest/gtest.h>

#include <fstream>

/// `--fresh` may be given together with any folder.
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
