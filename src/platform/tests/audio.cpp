#include "platform/audio/mixer.h"
#include "platform/audio/sound.h"
#include "platform/world.h"

#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <thread>

using namespace audio;

namespace {

struct AudioTest : testing::Test {
    AudioTest()
    {
        if (!sounds.Has("TestTick"))
            text::Read("sound TestTick bus=UI volume=0.5 voices=2\n  take\n    pluck 900 length=0.1\n", "sounds.txt");
    }
    void Pass(double seconds)
    {
        for (double left = seconds; left > 1e-6; left -= 0.01)
            world.Frame(0.01);
    }

    World world;
    Mixer& mixer = world.Get<Mixer>();
};

}

TEST_F(AudioTest, SoundsEndWithoutADevice)
{
    const Voice late = mixer.Play("TestTick", { .delay = 0.2 });
    Pass(0.25);
    EXPECT_TRUE(mixer.IsPlaying(late));
    Pass(0.1);
    EXPECT_FALSE(mixer.IsPlaying(late));

    const auto bird = world.Create("Bird");
    const Voice first = mixer.Play("TestTick", { .loop = true, .follows = bird });
    const Voice second = mixer.Play("TestTick", { .loop = true });
    const Voice third = mixer.Play("TestTick", { .loop = true });
    Pass(1);
    EXPECT_FALSE(mixer.IsPlaying(first)) << "two at once are allowed";
    EXPECT_TRUE(mixer.IsPlaying(second));
    mixer.StopBus("UI");
    EXPECT_FALSE(mixer.IsPlaying(third));
    const Voice song = mixer.Play("unheard of", { .loop = true, .follows = bird });
    bird->Destroy();
    Pass(0.03);
    EXPECT_FALSE(mixer.IsPlaying(song));
}

TEST_F(AudioTest, AListGoesRound)
{
    mixer.PlayList("Town", { "TestTick", "TestDawn" });
    EXPECT_EQ(mixer.NowPlaying("Town"), "TestTick");
    Pass(0.15);
    EXPECT_EQ(mixer.NowPlaying("Town"), "TestDawn");
    Pass(60);
    EXPECT_NE(mixer.NowPlaying("Town"), "");
    mixer.StopList();
    EXPECT_EQ(mixer.NowPlaying("Town"), "");
    Pass(2);
    EXPECT_EQ(mixer.NowPlaying("Town"), "");
}

TEST_F(AudioTest, TheSameSoundTwiceAtOnceIsOne)
{
    const Voice first = mixer.Play("TestTick");
    EXPECT_EQ(mixer.Play("TestTick"), first);
    EXPECT_NE(mixer.Play("TestTick", { .pitch = 2 }), first);
    EXPECT_NE(mixer.Play("TestTick", { .place = glm::vec3(1) }), first) << "two blows in two places are two";
    Pass(0.05);
    EXPECT_NE(mixer.Play("TestTick"), first);
    EXPECT_EQ(mixer.Play(""), 0u);
}

TEST_F(AudioTest, PlaysOnADevice)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    const Voice voice = mixer.Play("TestTick", { .pitch = 2 });
    EXPECT_TRUE(mixer.IsPlaying(voice));
    Pass(0.06);
    EXPECT_FALSE(mixer.IsPlaying(voice)) << "at twice the pitch it takes half the time";
}

TEST_F(AudioTest, MusicBeginsWhenItIsComposed)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    mixer.PlayList("Town", { "TestDawn" });
    EXPECT_EQ(mixer.NowPlaying("Town"), "TestDawn");
    EXPECT_EQ(Mix_Playing(-1), 0) << "nobody waits for the composer";
    for (int i = 0; i < 1000 && Mix_Playing(-1) == 0; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        world.Frame(0.01);
    }
    EXPECT_EQ(Mix_Playing(-1), 1);
    EXPECT_GT(FindTune("TestDawn").takes[0].Length(), 80);
}

TEST_F(AudioTest, AnEndedSoundLeavesItsChannelAlone)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    mixer.Play("TestTick");
    for (int i = 0; i < 100 && Mix_Playing(-1) > 0; ++i) // the card is done before the world's clock is
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    mixer.Play("TestTick", { .loop = true });
    Pass(0.3);
    EXPECT_EQ(Mix_Playing(-1), 1);
}
