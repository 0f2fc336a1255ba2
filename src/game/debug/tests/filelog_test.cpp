#include "core/theworld.h"
#include "game/debug/filelog.h"
#include "platform/store/folder.h"
#include "platform/world.h"

#include <boost/json.hpp>
#include <gtest/gtest.h>

using namespace M;
using M::KilnFileDebug::Debug, M::KilnFileDebug::FileType;

TEST(FileLog, CopiesEachLineInTheFormOfItsFile)
{
    World world;
    const RunningWorld running(world);
    const auto table = KilnFileDebug::KilnFileDebug::CreateDebugFile("table", false, FileType::CSV);
    const auto list = KilnFileDebug::KilnFileDebug::CreateDebugFile("list", false, FileType::JSON);
    EXPECT_EQ(KilnFileDebug::KilnFileDebug::CreateDebugFile("table", false, FileType::CSV), table);
    spdlog::error("one, two\nthree");
    Debug::LogWarning("four", DLogType::Network);
    table->object->Active(false);
    list->object->Destroy(When::Now);
    spdlog::warn("nobody copies this");
    for (const auto& entry : std::filesystem::directory_iterator(world.Get<store::Folder>().Path())) {
        const std::string text = store::ReadAll(entry.path());
        if (entry.path().extension() == ".json") {
            const auto lines = boost::json::parse(text).as_array();
            ASSERT_EQ(lines.size(), 2u);
            EXPECT_EQ(lines[0].at("l"), "one, two\nthree");
            EXPECT_EQ(lines[1].at("l"), "[Network] four");
        } else {
            EXPECT_EQ(std::ranges::count(text, '\n'), 3);
            EXPECT_NE(text.find(",one  twothree,"), text.npos) << text;
        }
    }
}
