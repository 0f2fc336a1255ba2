#include "platform/audio/sound.h"

#include "platform/text/settings.h"

#include <array>
#include <cmath>
#include <numbers>
#include <random>

DESCRIBE(audio::Tone, pitch, to, at, length, volume)

namespace audio {

text::Library<Sound> sounds;

namespace {

Tone ReadTone(const text::Line& line)
{
    Tone tone;
    line.Here([&] { FromJson(tone.kind, json::value(line.words[0])); });
    line.NothingBelow();
    text::Settings settings(Class::Of<Tone>(), line, 1);
    line.Here([&] { settings.To(tone); });
    return tone;
}

Sound::Take ReadTake(const text::Line& line)
{
    line.Only(1, { "file" });
    Sound::Take take;
    for (const auto& [name, value] : line.notes)
        take.file = value;
    for (const text::Line& tone : line.below)
        take.tones.push_back(ReadTone(tone));
    if (take.file.empty() && take.tones.empty())
        line.Fail("a take needs a file or tones");
    return take;
}

/// Makes a short signal of two harmonious notes for a sound without a description. The notes depend on the name, so that different sounds
/// can be told apart.
Sound Improvise(const std::string& name)
{
    const float scale[] { 523.25f, 587.33f, 659.26f, 783.99f, 880.f, 1046.5f };
    const size_t seed = std::hash<std::string>()(name);
    Sound sound;
    sound.bus = "UI";
    sound.volume = 0.5f;
    // each with its kind, pitch, no glide, begin, length and volume
    sound.takes.push_back({ "",
        { { Tone::Kind::Pluck, scale[seed % 6], 0, 0, 0.16f, 0.7f }, { Tone::Kind::Bell, scale[seed / 6 % 6], 0, 0.07f, 0.3f, 0.5f } } });
    return sound;
}

}

Sound::Sound(const text::Line& line)
{
    line.Only(2, { "bus", "volume", "ducking", "voices", "tune" });
    for (const auto& [name, value] : line.notes) {
        line.Here([&] {
            if (name == "bus")
                bus = value;
            else if (name == "volume")
                FromJson(volume, json::value(value));
            else if (name == "ducking")
                FromJson(ducking, json::value(value));
            else if (name == "voices")
                FromJson(voices, json::value(value));
            else // `tune` stands in the texts of versions before 2026-12-31
                takes.push_back({ "music/" + line.Word(1, "the name"), {} });
        });
    }
    if (voices < 1)
        line.Fail("a sound needs at least one voice");
    for (const text::Line& take : line.below) {
        if (take.words[0] != "take")
            take.Fail("here stand takes");
        takes.push_back(ReadTake(take));
    }
    if (takes.empty())
        line.Fail("a sound needs a take");
}

float Sound::Take::Length() const
{
    float end = 0;
    for (const Tone& tone : tones)
        end = std::max(end, tone.at + tone.length);
    return end;
}

namespace {

/// Returns the recording of a piece of music. Packs of other servers may have them elsewhere, so the name can include its pack.
Sound RecordingOf(const std::string& name)
{
    Sound sound;
    sound.takes.push_back({ name.find('/') == name.npos ? "music/" + name : name, {} });
    return sound;
}

/// Returns the sound that a text describes, or else one that `make` generates from the name. Generated ones are kept in `made`.
const Sound& FindOrMake(std::map<std::string, Sound>& made, const std::string& name, Sound (*make)(const std::string&))
{
    if (const Sound* known = sounds.Find(name))
        return *known;
    const auto found = made.find(name);
    return found != made.end() ? found->second : made.emplace(name, make(name)).first->second;
}

}

const Sound& FindSound(const std::string& name)
{
    static std::map<std::string, Sound> made;
    return FindOrMake(made, name, Improvise);
}

const Sound& FindTune(const std::string& name)
{
    static std::map<std::string, Sound> made;
    return FindOrMake(made, name, RecordingOf);
}

namespace {

/// Returns the sine of an angle in periods. It reads a table, because rendering a sound needs a great many values.
float Sine(double periods)
{
    constexpr int steps = 2048;
    static const std::vector<float> table = [] {
        std::vector<float> made;
        for (int i = 0; i <= steps; ++i)
            made.push_back(float(std::sin(2 * std::numbers::pi * i / steps)));
        return made;
    }();
    const auto place = float((periods - double(int64_t(periods))) * steps);
    const size_t step = std::min(size_t(place), size_t(steps - 1)); // rounding to float may make the fraction 1
    return table[step] + (table[step + 1] - table[step]) * (place - float(step));
}

/// Returns one sample of a tone: its pitch and overtones, some of which fade sooner. `phase` is in periods, `t` in seconds since its
/// beginning.
float Wave(Tone::Kind kind, double phase, float t, float length)
{
    const float left = 1 - t / length;
    switch (kind) {
    case Tone::Kind::Bell:
        return (Sine(phase) + 0.45f * std::exp(-9 * t) * Sine(phase * 2.76) + 0.2f * std::exp(-16 * t) * Sine(phase * 5.4))
            * std::exp(-4 * t / length) * std::min(1.f, left * 8);
    case Tone::Kind::Pluck:
        return (Sine(phase) + 0.5f * Sine(phase * 2) * left + 0.25f * Sine(phase * 3) * left * left) * std::exp(-5 * t / length)
            * std::min(1.f, left * 8);
    case Tone::Kind::Flute: return (Sine(phase) + 0.12f * Sine(phase * 2)) * std::min({ 1.f, t * 12, left * 4 }) * 0.8f;
    case Tone::Kind::Hum:
        return (Sine(phase) + 0.4f * Sine(phase * 2.003) + 0.2f * Sine(phase * 1.498))
            * std::min({ 1.f, t / std::min(0.5f, length * 0.2f), left * 3 }) * 0.6f;
    default: return 0;
    }
}

/// Adds filtered noise. A low-pass filter removes more of the noise the lower its frequency is; the division by sqrt(share) compensates for
/// that loss of volume.
void AddNoise(const Tone& tone, size_t from, size_t count, std::vector<float>& to)
{
    std::minstd_rand source(uint32_t(tone.pitch) + 1);
    float low = 0, lower = 0;
    for (size_t i = 0; i < count && from + i < to.size(); ++i) {
        const float t = float(i) / Rate, left = 1 - float(i) / float(count);
        const float pitch = tone.to > 0 ? tone.to + (tone.pitch - tone.to) * left : tone.pitch;
        const float share = std::min(1.f, pitch * 6.28f / Rate);
        low += ((float(source()) / 1073741824.f - 1) - low) * share; // 2^30 scales the random number to -1 ... 1
        lower += (low - lower) * share;
        to[from + i] += tone.volume * 1.6f * lower / std::sqrt(share) * left * left * std::min(1.f, t * 400);
    }
}

void AddTone(const Tone& tone, std::vector<float>& to)
{
    const auto from = size_t(tone.at * Rate), count = size_t(tone.length * Rate);
    if (tone.kind == Tone::Kind::Noise)
        return AddNoise(tone, from, count, to);
    double phase = 0;
    for (size_t i = 0; i < count && from + i < to.size(); ++i) {
        const float done = float(i) / float(count);
        phase += (tone.to > 0 ? tone.pitch + (tone.to - tone.pitch) * done : tone.pitch) / Rate;
        to[from + i] += tone.volume * Wave(tone.kind, phase, float(i) / Rate, tone.length);
    }
}

}

Samples Render(const std::vector<Tone>& tones)
{
    struct Wall {
        size_t ear, later; // in samples
        float strength;
    };
    static constexpr Wall walls[] { { 0, 570, 0.2f }, { 1, 830, 0.2f }, { 1, 1310, 0.12f }, { 0, 1690, 0.12f } };
    std::vector<float> mixed(size_t(Sound::Take { "", tones }.Length() * Rate) + 1 + walls[3].later);
    for (const Tone& tone : tones)
        AddTone(tone, mixed);
    Samples samples;
    samples.reserve(mixed.size() * 2);
    for (size_t i = 0; i < mixed.size(); ++i) {
        std::array<float, 2> ears { mixed[i], mixed[i] };
        for (const Wall& wall : walls)
            ears[wall.ear] += i < wall.later ? 0 : mixed[i - wall.later] * wall.strength;
        for (const float value : ears)
            samples.push_back(int16_t(std::tanh(value * 0.5f) * 30000)); // tanh limits loud sums softly
    }
    return samples;
}

}
