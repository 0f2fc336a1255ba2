#include "platform/audio/limiter.h"
#include "platform/audio/mixer.h"
#include "platform/audio/sound.h"
#include "platform/media.h"
#include "platform/tests/await.h"
#include "platform/world.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <atomic>
#include <cmath>
#include <numbers>
#include <thread>

using namespace audio;

namespace {

struct AudioTest : testing::Test {
    AudioTest()
    {
        if (!sounds.Has("TestTick"))
            text::Read("sound TestTick bus=UI volume=0.5 voices=2\n  take\n    pluck 900 length=0.1\n"
                       "sound TestDrone\n  take\n    hum 60 length=3\n",
                "sounds.txt");
    }
    void Pass(double seconds)
    {
        for (double left = seconds; left > 1e-6; left -= 0.01)
            world.Frame(0.01);
    }

    World world;
    Mixer& mixer = world.Get<Mixer>();
};

/// Makes a recording: a tone of some seconds, as a .wav file.
void MakeRecording(const std::string& name, double seconds)
{
    const auto count = uint32_t(seconds * Rate) * 2;
    std::string file;
    const auto add = [&file](auto... numbers) { (file.append(reinterpret_cast<const char*>(&numbers), sizeof numbers), ...); };
    file += "RIFF";
    add(count * 2 + 36);
    file += "WAVEfmt ";
    add(uint32_t(16), uint16_t(1), uint16_t(2), uint32_t(Rate), uint32_t(Rate * 4), uint16_t(4), uint16_t(16));
    file += "data";
    add(count * 2);
    for (uint32_t i = 0; i < count; ++i)
        add(int16_t(i / 2 % 100 * 100));
    const auto kept = std::make_shared<const std::string>(std::move(file));
    media::Offer(name, *kept, kept);
}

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

/// A player leaves the town for its map and for fights, and returns.
TEST_F(AudioTest, AListGoesOnAfterThePieceThatWasHeard)
{
    mixer.PlayList("Town", { "TestDay", "TestNight" });
    Pass(20);
    for (int i = 0; i < 2; ++i) {
        mixer.PlayList("Town", { "TestMap" });
        Pass(20);
        mixer.PlayList("Town", { "TestDay", "TestNight" });
        EXPECT_EQ(mixer.NowPlaying("Town"), "TestNight");
        Pass(0.4); // at first, another screen takes its place at once
    }
    Pass(20);
    mixer.StopList();
    mixer.PlayList("Town", { "TestDay", "TestNight" });
    EXPECT_EQ(mixer.NowPlaying("Town"), "TestDay");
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
    Pass(0.2);
    std::vector<Voice> blows;
    for (float i = 0; i < 5; ++i)
        blows.push_back(mixer.Play("TestTick", { .place = glm::vec3(i) }));
    EXPECT_TRUE(std::ranges::all_of(blows, [this](Voice blow) { return mixer.IsPlaying(blow); }))
        << "a battle server, which has no device, cuts off nothing that players may hear";
    Pass(0.2);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    const Voice loudest = mixer.Play("TestTick", { .place = glm::vec3(0) });
    for (float i = 1; i < 5; ++i)
        mixer.Play("TestTick", { .place = glm::vec3(i) });
    EXPECT_TRUE(mixer.IsPlaying(loudest)) << "a blow that hits five enemies isn't softer than one that hits one";
}

TEST_F(AudioTest, PlaysOnADevice)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    const Voice voice = mixer.Play("TestTick", { .pitch = 2 });
    EXPECT_TRUE(mixer.IsPlaying(voice));
    Pass(0.08);
    EXPECT_FALSE(mixer.IsPlaying(voice)) << "at twice the pitch it takes half the time";
}

TEST_F(AudioTest, MusicBeginsWhenItsRecordingIsThere)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    if (!sounds.Has("TestFilm"))
        text::Read("sound TestFilm bus=Plot\n  take file=music/TestFilm\n", "sounds.txt");
    const auto wait = [this](int count) {
        for (int i = 0; i < 1000 && Mix_Playing(-1) < count; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            world.Frame(0.01);
        }
        return Mix_Playing(-1);
    };
    mixer.PlayList("Town", { "TestEvening" });
    Pass(0.2);
    EXPECT_EQ(mixer.NowPlaying("Town"), "TestEvening");
    EXPECT_EQ(Mix_Playing(-1), 0) << "its pack hasn't come yet";
    MakeRecording("music/TestEvening", 0.2);
    EXPECT_EQ(wait(1), 1);
    MakeRecording("music/TestFilm", 10);
    mixer.Play("TestFilm"); // films have music of their own
    EXPECT_EQ(wait(2), 2);
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    EXPECT_EQ(Mix_Playing(-1), 2) << "the sound card repeats music by itself, so that it doesn't wait for a frame";
}

/// The start prepares short sounds before the first packs have come.
TEST_F(AudioTest, ARecordingIsHeardAsSoonAsItsPackHasCome)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    if (!sounds.Has("TestGong"))
        text::Read("sound TestGong bus=UI\n  take file=signals/TestGong\n", "sounds.txt");
    mixer.Ready("TestGong");
    mixer.Play("TestGong", { .pitch = 2 });
    Pass(0.1);
    MakeRecording("signals/TestGong", 1);
    const Voice gong = mixer.Play("TestGong"), higher = mixer.Play("TestGong", { .pitch = 2 });
    Pass(0.3);
    EXPECT_TRUE(mixer.IsPlaying(gong));
    EXPECT_TRUE(mixer.IsPlaying(higher));
}

TEST_F(AudioTest, AnEndedSoundLeavesItsChannelAlone)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    mixer.Play("TestTick");
    // real time passes, until the sound card has finished; the world's clock stands still
    EXPECT_TRUE(Await([] { return Mix_Playing(-1) == 0; }));
    mixer.Play("TestTick", { .loop = true });
    Pass(0.3);
    EXPECT_EQ(Mix_Playing(-1), 1);
}

/// The sound card disappears, as when a headset is unplugged or the system's sound service restarts.
TEST_F(AudioTest, WhatLastsIsHeardOnAnotherCardWhenItsOwnHasGone)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    const Voice loop = mixer.Play("TestTick", { .loop = true });
    mixer.Play("TestTick", { .delay = 0.2 });
    SDL_Event gone {};
    gone.type = SDL_AUDIODEVICEREMOVED;
    gone.adevice.which = 2;
    SDL_PushEvent(&gone);
    world.Frame(0.01);
    EXPECT_EQ(Mix_Playing(-1), 1);
    Pass(0.25);
    EXPECT_TRUE(mixer.IsPlaying(loop));
    EXPECT_EQ(Mix_Playing(-1), 2);
}

TEST_F(AudioTest, WithoutAnotherCardThereIsSilenceUntilOneComes)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    const auto bird = world.Create("Bird");
    mixer.ear = bird;
    const Voice loop = mixer.Play("TestTick", { .loop = true, .follows = bird });
    MakeRecording("music/TestDawn", 1);
    mixer.PlayList("Town", { "TestDawn" }); // starts only when it has been decoded
    setenv("SDL_AUDIODRIVER", "no such driver", 1);
    SDL_Event gone {};
    gone.type = SDL_AUDIODEVICEREMOVED;
    gone.adevice.which = 2;
    SDL_PushEvent(&gone);
    Pass(0.1);
    const Voice tick = mixer.Play("TestTick");
    mixer.Stop(tick);
    mixer.Pause(loop, true);
    mixer.Pause(loop, false);
    Pass(2);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Pass(4);
    EXPECT_TRUE(mixer.IsPlaying(loop));
    EXPECT_GE(Mix_Playing(-1), 1);
}

namespace {

/// Records what the sound card gets. Time is measured in samples, because on a busy machine the card is slow.
struct Heard {
    Heard()
    {
        Mix_SetPostMix(
            [](void* self, Uint8* stream, int length) {
                Heard& heard = *static_cast<Heard*>(self);
                const auto* samples = reinterpret_cast<const int16_t*>(stream);
                for (int i = 0; i < length / 2; i += 2) {
                    heard.jump = std::max(heard.jump.load(), std::abs(samples[i] - std::exchange(heard.last, samples[i])));
                    heard.loudest = std::max(heard.loudest.load(), std::abs(int(samples[i])));
                }
                heard.count += length / 4;
            },
            this);
    }
    ~Heard() { Mix_SetPostMix(nullptr, nullptr); }
    void Wait(double seconds) const
    {
        for (const int end = count + int(seconds * Rate); count < end;)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    /// Returns the volume of the next tenth of a second, after the card has received the latest change.
    int Now()
    {
        Wait(0.06);
        loudest = 0;
        Wait(0.1);
        return loudest;
    }

    std::atomic<int> jump { 0 }, loudest { 0 }, count { 0 };
    int last = 0; // written by the sound card's thread
};

}

/// Voices and thuds are short hums.
TEST(Sound, IsAsLoudWhenItIsShort)
{
    const auto loudest = [](float length) { return std::ranges::max(Render({ { Tone::Kind::Hum, 200, 0, 0, length } })); };
    EXPECT_GT(loudest(0.12f), loudest(2) * 8 / 10);
}

/// A loud blow in the middle of quiet music. The music gets louder, before the blow and a while after it. The blow gets the full volume,
/// without being cut off.
TEST(Limiter, MakesLouderWithoutClipping)
{
    constexpr int soft = 5000, loud = 30'000;
    constexpr double wave = 2 * std::numbers::pi * 220 / Rate; // the phase; the wave begins again each second
    Samples samples;
    for (int i = 0; i < 4 * Rate; ++i) {
        const auto value = int16_t((i / Rate == 1 ? loud : soft) * std::sin(i * wave));
        samples.insert(samples.end(), { value, value });
    }
    Limiter limiter(2);
    for (size_t i = 0; i < samples.size(); i += 2046) // sound cards also ask for samples in odd portions
        limiter.Apply(std::span(samples).subspan(i, std::min<size_t>(2046, samples.size() - i)));
    const auto loudest = [&](double second) {
        const auto begin = samples.begin() + std::ptrdiff_t(second * 2 * Rate);
        return *std::max_element(begin, begin + Rate);
    };
    EXPECT_NEAR(loudest(0.2), 2 * soft, 10);
    EXPECT_NEAR(loudest(1.2), 32'000, 100);
    EXPECT_NEAR(loudest(3.2), 2 * soft, 10);
    int jump = 0;
    for (size_t i = 2; i < samples.size(); i += 2)
        jump = std::max(jump, std::abs(samples[i] - samples[i - 2]));
    EXPECT_LT(jump, 1.1 * wave * 32'000) << "it clicks";
}

TEST_F(AudioTest, ASoundThatGivesWayIsNotKeptByAPause)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    const Heard heard;
    for (int i = 0; i < 3; ++i) // the sound allows two voices
        mixer.Play("TestTick", { .loop = true });
    mixer.PauseBus("UI", true);
    heard.Wait(0.1);
    Pass(0.1);
    EXPECT_EQ(Mix_Playing(-1), 2);
}

TEST_F(AudioTest, APauseDoesNotClick)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    Heard heard;
    const Voice drone = mixer.Play("TestDrone", { .loop = true });
    Pass(0.01);
    const int full = heard.Now();
    heard.jump = 0;
    for (const bool isPaused : { true, false, true }) {
        mixer.Pause(drone, isPaused);
        heard.Wait(0.1);
        Pass(0.1);
        EXPECT_EQ(heard.Now() > full / 2, !isPaused);
        EXPECT_EQ(Mix_Paused(-1), isPaused ? 1 : 0);
    }
    EXPECT_LT(heard.jump, full / 20);
}

TEST_F(AudioTest, MusicFadesWhileAFrameLastsAndMakesRoomForVoices)
{
    if (!sounds.Has("TestHum"))
        text::Read("sound TestHum\n  take\n    hum 60 length=60\nsound TestVoice ducking=0.7 volume=0.001\n  take\n    hum 90 length=60\n",
            "sounds.txt");
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    Heard heard;
    mixer.PlayList("Town", { "TestHum" });
    for (int i = 0; i < 2000 && Mix_Playing(-1) == 0; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        world.Frame(0.001);
    }
    heard.Wait(0.7); // until the music has faded in
    const int full = heard.Now();
    const Voice voice = mixer.Play("TestVoice");
    Pass(0.3);
    EXPECT_LT(heard.Now(), full / 2);
    mixer.Stop(voice);
    Pass(1);
    EXPECT_GT(heard.Now(), full * 9 / 10);
    mixer.ListVolume(0.2f);
    Pass(0.3);
    mixer.ListVolume(1);
    Pass(0.2);
    EXPECT_LT(heard.Now(), full * 2 / 3) << "it leaps up after a talk";
    Pass(1);
    EXPECT_GT(heard.Now(), full * 9 / 10);
    heard.jump = 0;
    mixer.StopList("Town", 0.1);
    EXPECT_LT(heard.Now(), full) << "no frame has passed";
    world.Frame(0.5);
    EXPECT_EQ(heard.Now(), 0);
    EXPECT_LT(heard.jump, full / 10) << "it broke off";
}

TEST_F(AudioTest, MusicAndSoundsHaveSwitchesOfTheirOwn)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    Heard heard;
    for (const auto& [bus, isMusic] : { std::pair("BG", true), { "Music", true }, { "UI", false } }) {
        const Voice voice = mixer.Play("TestDrone", { .bus = bus, .loop = true });
        EXPECT_TRUE(Await([] { return Mix_Playing(-1) == 1; }, [this] { world.Frame(0.001); })) << bus;
        for (const bool mutesMusic : { true, false }) {
            mixer.MuteMusic(mutesMusic);
            mixer.MuteSounds(!mutesMusic);
            Pass(0.01);
            EXPECT_EQ(heard.Now() > 0, mutesMusic != isMusic) << bus;
        }
        mixer.Stop(voice);
        EXPECT_TRUE(Await([] { return Mix_Playing(-1) == 0; }, [this] { world.Frame(0.001); })) << bus;
    }
}

/// The sound card finishes a sound before the mixer knows, which still updates the direction from which it was heard.
TEST_F(AudioTest, NothingIsHeardFromWhereTheLastSoundWas)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    const auto ear = world.Create("Ear");
    mixer.ear = ear;
    Heard heard;
    mixer.Play("TestTick", { .place = glm::vec3(25, 0, 0) });
    heard.Wait(0.2);
    Pass(0.2);
    mixer.Play("TestTick", { .loop = true });
    EXPECT_GT(heard.Now(), 0) << "only the right speaker plays it";
}

/// Each heavy blow shakes the camera, so that it is heard a little from the left and a little from the right in turn.
TEST_F(AudioTest, ASoundThatPassesInFrontDoesNotClick)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(mixer.Open());
    mixer.ear = world.Create("Ear");
    const auto bird = world.Create("Bird");
    mixer.Play("TestDrone", { .loop = true, .follows = bird });
    Heard heard;
    const int full = heard.Now();
    heard.jump = 0;
    for (int i = 0; i < 20; ++i) {
        bird->transform->position = { i % 2 ? 0.1f : -0.1f, 0, -5 };
        Pass(0.01);
        heard.Wait(0.03);
    }
    EXPECT_LT(heard.jump, full / 20);
}
