#include "presentation/sound/soundmanager.h"

#include "platform/world.h"
#include "testing/client.h"

#include <gtest/gtest.h>

TEST(Music, OfTheNextSceneTakesThePlaceOfTheLast)
{
    Client client;
    M::Common::SoundManager& sounds = *M::Common::SoundManager::I();
    const audio::Mixer& mixer = client.world.Get<audio::Mixer>();
    const auto pass = [&client] {
        for (int i = 0; i < 30; ++i)
            client.world.Frame(1 / 30.);
    };
    sounds.PlayKeyList({ "StageMap" });
    sounds.StopCurrentBg(0.5f);
    sounds.PlayKeyList({ "ChooseRole" }); // in the same playlist, while the first music is still fading out
    pass();
    EXPECT_EQ(mixer.NowPlaying("PlaylistController"), "ChooseRole");
    sounds.PlayKeyList({ "BgmStage1" }, "battle");
    pass();
    EXPECT_EQ(mixer.NowPlaying("battle"), "BgmStage1");
    EXPECT_EQ(mixer.NowPlaying("PlaylistController"), "");
    sounds.StopCurrentBg(0);
    pass();
    EXPECT_EQ(mixer.NowPlaying("battle"), "");
}
