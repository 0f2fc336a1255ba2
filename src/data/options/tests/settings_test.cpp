#include "core/deviceinfo.h"
#include "data/options/gamesetting.h"
#include "testing/game.h"

TEST(DeviceInfo, ADevicesLevelTellsWhatItCanBear)
{
    const char* processors = "3 Fast One,2 Fair One,1 Slow One,-1 Odd One";
    const auto level = [&](const char* model, int64_t megabytes, double gigahertz, int32_t cores) {
        DeviceInfo device;
        device.CpuModel = model;
        device.TotalMemory = megabytes * 1024;
        device.CpuFrequence = int64_t(gigahertz * 1e6);
        device.CpuCores = cores;
        return device.Level(processors);
    };
    EXPECT_EQ(level("fast one", 1000, 1, 1), 3);
    EXPECT_EQ(level("Slow One", 9000, 3, 8), 1);
    for (const char* unknown : { "", "Other", "Odd One" }) {
        EXPECT_EQ(level(unknown, 6000, 2.2, 8), 3);
        EXPECT_EQ(level(unknown, 6000, 2.2, 3), 2);
        EXPECT_EQ(level(unknown, 3000, 2.2, 8), 2);
    }
}

TEST_F(GameTest, PictureSettingsOfTheDeviceStayInTheirLimits)
{
    using M::Settings::GameSetting;
    GameSetting::SetSceneResolution(7);
    EXPECT_EQ(GameSetting::ScreenQuality(), 0);
    GameSetting::SetSceneResolution(-2);
    EXPECT_EQ(GameSetting::ScreenQuality(), 3);
    for (const auto& [given, kept] : std::map<int, int> { { 5, 0 }, { -1, 0 }, { 2, 2 } }) {
        GameSetting::AutoAiMode(given);
        EXPECT_EQ(GameSetting::AutoAiMode(), kept);
    }
    EXPECT_FALSE(GameSetting::IsHDR());
    GameSetting::IsHDR(true);
    EXPECT_TRUE(GameSetting::IsHDR());
}
