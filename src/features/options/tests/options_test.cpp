/*
 * Checks that a player's sound switches and volumes reach the mixer, and that the game's links
 * open pages of its own website. The fixture feeds stored settings to the shared DataPort::option
 * and reads the mixer back. The test of volumes instead runs a whole tour, since its values must
 * outlive a restart.
 */
#include "core/gamevo.h"
#include "core/globaldata.h"
#include "data/base/dataport.h"
#include "data/options/port.h"
#include "data/options/records.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "servers/website.h"
#include "testing/game.h"
#include "testing/players.h"
#include "ui/common/widgets/switch.h"
#include "ui/framework/views/uicontroller.h"

class OptionsTest : public GameTest {
protected:
    void Load(const char* setting)
    {
        DataPort::option->Load(json::object { { "uid", 7 }, { "setting", setting }, { "personaldata", "1" } });
    }
    std::pair<bool, bool> Muted() { return { mixer.IsMusicMuted(), mixer.AreSoundsMuted() }; }
    using Both = std::pair<bool, bool>; // whether music and sounds are muted

    audio::Mixer& mixer = world.Get<audio::Mixer>();
};

TEST_F(OptionsTest, SwitchesSilenceWhatTheyName)
{
    OptionBLL& options = *DataPort::option;
    Load("");
    EXPECT_EQ(Muted(), (Both { false, false })); // all sounds are on for a new player
    // The fight switch has no effect until the current place is a fight, where it mutes music and
    // sounds together.
    options.user->isPlayFightMusic(false);
    EXPECT_EQ(Muted(), (Both { false, false }));
    options.currentPlace(OptionBLL::Place::Fight);
    EXPECT_EQ(Muted(), (Both { true, true }));
    options.currentPlace(OptionBLL::Place::Town);
    // Back in town the fight switch no longer counts, so only the sounds fall silent.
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
    // One switch turned on again lifts the overall stop, but the other one stays off: the music
    // returns without the sounds.
    switches.at(0)->On(true);
    EXPECT_EQ(Muted(), (Both { false, true }));
}

TEST_F(OptionsTest, TheServerKnowsTheSwitchesOfAnotherDevice)
{
    Load(R"({"town":false,"fight":true,"ui":true,"stopAll":false})");
    EXPECT_EQ(Muted(), (Both { true, false }));
    // Drops the first device's state, so that the next result comes from the new setting alone.
    DataPort::Reset();
    // A value that is neither true nor false must leave everything audible.
    Load("{\"town\":\"what?\"}");
    EXPECT_EQ(Muted(), (Both { false, false }));
}

TEST(Options, APlayersVolumesHoldFromTheNextLoginOn)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    DataPort::option->SoundVolBG(0.25f);
    tour::Enter(run, "known"); // restarts the program on the same device
    EXPECT_FLOAT_EQ(run.TheClient().world.Get<audio::Mixer>().MusicVolume(), 0.25f);
    for (const bool isSilent : { false, true }) { // the start scene must have the same volume, although nobody is logged in there
        // Has to be set before the next line enters as somebody else.
        DataPort::option->user->isStopAllMusic(isSilent);
        tour::Enter(run, "nobody");
        ASSERT_TRUE(run.TheClient().PassUntil([&] { return bool(run.TheClient().ui->Find("btnEnter")); }));
        EXPECT_FLOAT_EQ(run.TheClient().world.Get<audio::Mixer>().MusicVolume(), isSilent ? 0 : 0.25f);
        tour::Enter(run, "known");
        // Holds after the silent pass too: the start scene had 0, but the chosen 0.25 isn't lost.
        EXPECT_FLOAT_EQ(run.TheClient().world.Get<audio::Mixer>().MusicVolume(), 0.25f);
    }
}

TEST_F(OptionsTest, LinksLeadToPages)
{
    const json::object login = client.game.Ask("known", "Main.test", {}).reply;
    const std::string contacts = values::Text(client.game.Ask("known", "Options.getSetInfo", {}).reply.at("settingInfo"));
    const std::string website = client.servers.web.Address();
    const size_t news = contacts.find(website);
    // Stops here if the address is absent, as substr would throw at npos.
    ASSERT_NE(news, std::string::npos);
    // The contacts separate their parts with '|'. A link from 10 with the next bar at 35 gives 25
    // characters; without a bar, substr runs to the end.
    for (const std::string& link : { GlobalData::I()->declareURL, GlobalData::I()->declareURL_zh,
             values::Text(login.at("baseInit").at("url_facebook")), contacts.substr(news, contacts.find('|', news) - news) }) {
        ASSERT_TRUE(link.starts_with(website)) << link;
        EXPECT_EQ(server::Page(link.substr(website.size())).status, 200) << link;
    }
    GlobalData::I()->currentLanguage(GlobalData::LanguageType::en);
    EXPECT_EQ(GameVO::URL_DECLARE(), std::string(GlobalData::I()->declareURL));
    GlobalData::I()->currentLanguage(GlobalData::LanguageType::zh_TW);
    EXPECT_EQ(GameVO::URL_DECLARE(), std::string(GlobalData::I()->declareURL_zh));
}
