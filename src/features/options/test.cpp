#include "core/deviceinfo.h"
#include "core/gamesetting.h"
#include "data/ports/dataport.h"
#include "data/records/account.h"
#include "features/options/optionbll.h"
#include "features/options/switch.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "testing/players.h"
#include "ui/framework/uicontroller.h"

TEST(Options, ADevicesLevelTellsWhatItCanBear)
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

class OptionsTest : public GameTest {
protected:
    void Load(const char* setting) { DataPort::option->Load(json::object { { "uid", 7 }, { "setting", setting }, { "personaldata", "1" } }); }
    std::pair<bool, bool> Muted() { return { mixer.IsMusicMuted(), mixer.AreSoundsMuted() }; }
    using Both = std::pair<bool, bool>; // music, sounds

    audio::Mixer& mixer = world.Get<audio::Mixer>();
};

TEST_F(OptionsTest, SwitchesSilenceWhatTheyName)
{
    OptionBLL& options = *DataPort::option;
    Load("");
    EXPECT_EQ(Muted(), (Both { false, false })); // a new player hears everything
    options.user->isPlayFightMusic(false);
    EXPECT_EQ(Muted(), (Both { false, false }));
    options.currentPlace(OptionBLL::Place::Fight);
    EXPECT_EQ(Muted(), (Both { true, true }));
    options.currentPlace(OptionBLL::Place::Town);
    options.user->isPlayUiMusic(false);
    EXPECT_EQ(Muted(), (Both { false, true }));
    options.user->isStopAllMusic(true);
    EXPECT_EQ(Muted(), (Both { true, true }));
}

TEST_F(OptionsTest, TwoSwitchesOffSilenceEverything)
{
    Load("");
    const auto panel = templates.Make("OptionsSoundsSwitch", world, UIController::Canvas());
    const auto switches = panel->FindAll<Switch>();
    client.Pass(0.1);
    switches.at(0)->On(false);
    EXPECT_FALSE(DataPort::option->user->isStopAllMusic());
    switches.at(1)->On(false);
    EXPECT_TRUE(DataPort::option->user->isStopAllMusic());
    switches.at(0)->On(true);
    EXPECT_EQ(Muted(), (Both { false, true }));
}

TEST_F(OptionsTest, TheServerKnowsTheSwitchesOfAnotherDevice)
{
    Load(R"({"town":false,"fight":true,"ui":true,"stopAll":false})");
    EXPECT_EQ(Muted(), (Both { true, false }));
    DataPort::Reset();
    Load("{\"town\":\"what?\"}");
    EXPECT_EQ(Muted(), (Both { false, false }));
}

TEST_F(OptionsTest, PictureSettingsOfTheDeviceStayInTheirLimits)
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

TEST(Options, APlayersVolumesHoldFromTheNextLoginOn)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    DataPort::option->SoundVolBG(0.25f);
    tour::Enter(run, "known"); // the program starts anew on the same device
    EXPECT_FLOAT_EQ(run.TheClient().world.Get<audio::Mixer>().MusicVolume(), 0.25f);
}
