#include "platform/audio/sound.h"

#include <cmath>
#include <random>

// Music for those who have no recordings. The same name always gives the same piece.

namespace audio {

namespace {

using Kind = Tone::Kind;

class Composer {
public:
    explicit Composer(std::string_view name)
        : chance(uint32_t(std::hash<std::string_view>()(name)) | 1)
    {
    }

    /// So many half tones above the ground tone.
    float Pitch(int step) const { return ground * std::pow(2.f, float(step) / 12); }

    /// The end rings on into nothing; it starts anew on the beat.
    std::vector<Tone> End(float length)
    {
        for (Tone& tone : tones)
            tone.length = std::min(tone.length, length - tone.at);
        return std::move(tones);
    }

    std::minstd_rand chance;
    float beat = 0.5f, ground = 196;
    std::vector<Tone> tones;
};

/// Sixteen bars: soft chords below, a plucked melody that walks along the chord's notes above.
std::vector<Tone> Calm(Composer&& music)
{
    auto& [chance, beat, ground, tones] = music;
    beat = 0.46f + float(chance() % 5) * 0.03f;
    ground = 196 * std::pow(2.f, float(chance() % 5) / 12);
    const int chords[][4] { { 0, 4, 7, 11 }, { 9, 12, 16, 19 }, { 5, 9, 12, 16 }, { 7, 11, 14, 17 } };
    for (int bar = 0; bar < 16; ++bar) {
        const auto& chord = chords[bar % 4];
        const float start = float(bar) * 4 * beat;
        for (const int step : { chord[0] - 12, chord[1], chord[2] })
            tones.push_back({ Kind::Hum, music.Pitch(step), 0, start, 4 * beat, 0.09f });
        for (int i = 0; i < 8; ++i)
            if (i % 4 == 0 || chance() % 3 != 0)
                tones.push_back({ bar % 8 < 4 ? Kind::Pluck : Kind::Bell, music.Pitch(chord[chance() % 4] + 12), 0,
                    start + float(i) * beat / 2, beat * 1.6f, i % 4 == 0 ? 0.22f : 0.14f });
    }
    return music.End(64 * beat);
}

/// One bar of drums. A boss has the low ones twice as often.
void Drum(Composer& music, float start, bool isBoss, bool isLast)
{
    const float half = music.beat / 2;
    const auto drum = [&](int at) { music.tones.push_back({ Kind::Pluck, 125, 42, start + float(at) * half, 0.2f, 0.75f }); };
    const auto snare
        = [&](int at, float volume) { music.tones.push_back({ Kind::Noise, 2300, 900, start + float(at) * half, 0.13f, volume }); };
    for (const int at : { 0, 3, 4 })
        drum(at);
    if (isBoss)
        for (const int at : { 1, 6, 7 })
            drum(at);
    for (const int at : { 2, 6 })
        snare(at, 0.5f);
    if (isLast)
        for (const int at : { 5, 7 })
            snare(at, 0.35f);
    for (int i = 0; i < 8; ++i)
        music.tones.push_back({ Kind::Noise, 9000, 0, start + float(i) * half, 0.04f, i % 2 ? 0.2f : 0.12f });
}

/// Sixteen bars in a minor key: drums, a driving bass, and a theme of two bars that comes back higher.
std::vector<Tone> Fight(Composer&& music, bool isBoss)
{
    auto& [chance, beat, ground, tones] = music;
    beat = (isBoss ? 0.38f : 0.41f) + float(chance() % 4) * 0.01f;
    ground = (isBoss ? 147 : 165) * std::pow(2.f, float(chance() % 4) / 12);
    const int calls[][3] { { 0, 3, 7 }, { -4, 0, 3 }, { 3, 7, 10 }, { -2, 2, 5 } },
        threats[][3] { { 0, 3, 7 }, { 5, 8, 12 }, { 0, 3, 7 }, { -2, 2, 5 } };
    const int scale[] { 0, 3, 5, 7, 10, 12, 15 };

    struct Note {
        int at, step, length; // in eighths
    };
    std::vector<Note> theme;
    for (int at = 0, place = 2; at < 16;) {
        const int length = at % 4 == 0 ? 1 + int(chance() % 3) : 1 + int(chance() % 2);
        if (at % 8 == 0 || chance() % 5 != 0)
            theme.push_back({ at, place, length });
        place = std::clamp(place + int(chance() % 5) - 2, 0, 6);
        at += length;
    }

    for (int bar = 0; bar < 16; ++bar) {
        const auto& chord = (isBoss ? threats : calls)[bar / (isBoss ? 1 : 2) % 4];
        const float start = float(bar) * 4 * beat;
        Drum(music, start, isBoss, bar % 4 == 3);
        for (int i = 0; i < 8; ++i)
            tones.push_back(
                { Kind::Pluck, music.Pitch(chord[0] - (i % 4 == 3 ? 0 : 12)), 0, start + float(i) * beat / 2, beat * 0.7f, 0.34f });
        for (const int step : { chord[1], chord[2] })
            tones.push_back({ Kind::Hum, music.Pitch(step), 0, start, 4 * beat, 0.08f });
        if (bar % 2 != 0 || bar % 8 == 6)
            continue;
        for (const Note& note : theme) {
            const bool isHigh = bar >= 8;
            tones.push_back({ isHigh ? Kind::Flute : Kind::Pluck, music.Pitch(scale[note.step] + (isHigh ? 24 : 12)), 0,
                start + float(note.at) * beat / 2, float(note.length) * beat / 2 * 1.1f, isHigh ? 0.16f : 0.3f });
        }
    }
    return music.End(64 * beat);
}

}

std::vector<Tone> ComposeTune(std::string_view name, Mood mood)
{
    return mood == Mood::Fight || mood == Mood::Boss ? Fight(Composer(name), mood == Mood::Boss) : Calm(Composer(name));
}

}
