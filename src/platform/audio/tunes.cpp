#include "platform/audio/sound.h"

#include <cmath>
#include <random>
#include <span>

// Composes music where there are no recordings. The same name always gives the same piece: its key, its tempo, its chords, its
// instruments and its themes.

namespace audio {

namespace {

using Kind = Tone::Kind;

constexpr int major[] { 0, 2, 4, 5, 7, 9, 11 }, minor[] { 0, 2, 3, 5, 7, 8, 10 };

/// The root notes of the chords of four bars, as steps of the scale.
using Chords = std::array<int, 4>;

struct Note {
    int at, step, length; // start and length in eighths, pitch in steps of the scale
};
using Theme = std::vector<Note>; // a melody of eight bars

/// Two melodies of eight bars that were written for a piece which players hear often. Other pieces invent theirs.
struct Song {
    struct Part {
        std::array<int, 8> chords;
        std::vector<std::array<int, 2>> notes; // pitch in steps of the scale, and length in eighths
    };

    Theme Read(int part) const
    {
        Theme theme;
        int at = 0;
        for (const auto& [step, length] : parts[size_t(part)].notes) {
            theme.push_back({ at, step, std::min(length, 6) }); // after a whole bar one breathes
            at += length;
        }
        return theme;
    }

    std::array<Part, 2> parts;
};

/// Returns the song of a piece, or null.
const Song* SongOf(std::string_view name)
{
    static const Song lantern { { {
        { { 0, 1, 3, 4, 0, 3, 4, 0 },
            { { 4, 3 }, { 7, 1 }, { 8, 2 }, { 9, 2 }, { 8, 3 }, { 7, 1 }, { 5, 4 }, { 5, 3 }, { 6, 1 }, { 7, 2 }, { 5, 2 }, { 4, 8 },
                { 4, 3 }, { 7, 1 }, { 8, 2 }, { 9, 2 }, { 10, 3 }, { 9, 1 }, { 7, 2 }, { 5, 2 }, { 8, 3 }, { 9, 1 }, { 8, 2 }, { 6, 2 },
                { 7, 8 } } },
        { { 3, 0, 3, 4, 3, 0, 4, 0 },
            { { 7, 3 }, { 8, 1 }, { 7, 2 }, { 5, 2 }, { 4, 4 }, { 9, 4 }, { 10, 3 }, { 9, 1 }, { 7, 2 }, { 5, 2 }, { 6, 8 }, { 7, 3 },
                { 8, 1 }, { 7, 2 }, { 5, 2 }, { 4, 4 }, { 9, 4 }, { 8, 3 }, { 7, 1 }, { 6, 2 }, { 4, 2 }, { 7, 8 } } },
    } } };
    static const Song fight { { {
        { { 0, 0, 5, 6, 0, 5, 6, 0 },
            { { 0, 3 }, { 0, 1 }, { 2, 2 }, { 4, 2 }, { 4, 3 }, { 3, 1 }, { 2, 4 }, { 5, 3 }, { 4, 1 }, { 2, 2 }, { 0, 2 }, { 1, 4 },
                { -1, 4 }, { 0, 3 }, { 0, 1 }, { 2, 2 }, { 4, 2 }, { 5, 3 }, { 4, 1 }, { 5, 2 }, { 7, 2 }, { 6, 3 }, { 5, 1 }, { 3, 2 },
                { 1, 2 }, { 0, 8 } } },
        { { 5, 6, 0, 0, 5, 6, 0, 0 },
            { { 2, 4 }, { 0, 4 }, { 1, 4 }, { 3, 4 }, { 4, 3 }, { 3, 1 }, { 2, 4 }, { 0, 8 }, { 2, 4 }, { 7, 4 }, { 6, 3 }, { 5, 1 },
                { 3, 4 }, { 4, 3 }, { 3, 1 }, { 2, 2 }, { 1, 2 }, { 0, 8 } } },
    } } };
    static const Song boss { { {
        { { 0, 5, 0, 6, 0, 3, 4, 0 },
            { { 0, 1 }, { 0, 1 }, { 0, 2 }, { 4, 4 }, { 5, 4 }, { 4, 2 }, { 2, 2 }, { 0, 1 }, { 0, 1 }, { 0, 2 }, { 7, 4 }, { 6, 4 },
                { 3, 4 }, { 0, 1 }, { 0, 1 }, { 0, 2 }, { 4, 4 }, { 5, 3 }, { 4, 1 }, { 3, 4 }, { 4, 4 }, { 1, 2 }, { -1, 2 }, { 0, 8 } } },
        { { 5, 5, 6, 6, 5, 5, 4, 0 },
            { { 2, 4 }, { 0, 4 }, { 2, 3 }, { 3, 1 }, { 2, 4 }, { 3, 4 }, { 1, 4 }, { 3, 3 }, { 4, 1 }, { 3, 4 }, { 5, 4 }, { 2, 4 },
                { 5, 3 }, { 4, 1 }, { 2, 4 }, { 4, 3 }, { 3, 1 }, { 1, 4 }, { 0, 8 } } },
    } } };
    return name == "TownDay" || name == "Cover" ? &lantern : name == "BgmStage1" ? &fight : name == "BgmBoss0" ? &boss : nullptr;
}

/// The FNV-1a hash of a name. std::hash would differ between platforms.
uint32_t SeedOf(std::string_view name)
{
    uint32_t seed = 2166136261;
    for (const char letter : name)
        seed = (seed ^ uint8_t(letter)) * 16777619;
    return seed % 2147483645 + 1;
}

class Composer {
public:
    explicit Composer(std::string_view name)
        : chance_(SeedOf(name))
    {
        chance_.discard(250); // skips numbers; this count makes the game's pieces differ as much as possible
    }

    // Returns a random number from 0 to count - 1.
    int Below(int count) { return int(chance_() / 7 % uint32_t(count)); }
    template <class List> const auto& OneOf(const List& list) { return list[size_t(Below(int(std::size(list))))]; }

    /// Returns the frequency of the note that is `step` steps of the scale above the key note.
    float Pitch(int step) const
    {
        const int octave = step >= 0 ? step / 7 : (step - 6) / 7;
        return ground * std::pow(2.f, float(octave) + float(scale[size_t(step - octave * 7)]) / 12);
    }

    void Play(Kind kind, int step, int bar, float eighth, float eighths, float volume)
    {
        tones.push_back({ kind, Pitch(step), 0, TimeOf(bar, eighth), eighths * beat / 2, volume });
    }
    void Drum(Tone tone, int bar, float eighth)
    {
        tone.at = TimeOf(bar, eighth);
        tones.push_back(tone);
    }

    /// Invents a melody of eight bars: four bars and their repetition, which ends on the key note.
    Theme Invent(const Chords& chords)
    {
        static constexpr std::array<std::array<int, 4>, 6> fours { { { 3, 1, 4 }, { 2, 2, 4 }, { 2, 1, 1, 4 }, { 4, 2, 2 }, { 3, 3, 2 },
            { 2, 2, 2, 2 } } },
            threes { { { 2, 2, 2 }, { 4, 2 }, { 3, 1, 2 }, { 2, 1, 1, 2 }, { 4, 1, 1 }, { 2, 4 } } };
        const auto& rhythms = perBar == 8 ? fours : threes;
        const std::array<int, 4> first = OneOf(rhythms), second = OneOf(rhythms);
        Theme theme;
        int place = 2 + Below(4);
        for (int bar = 0; bar < 4; ++bar) {
            int at = bar * perBar;
            place = OnChord(place, chords[size_t(bar)]);
            if (bar == 3) {
                theme.push_back({ at, place, perBar - 2 });
                continue;
            }
            int way = place > 5 ? -1 : place < 2 ? 1 : Below(2) * 2 - 1; // the direction of the melody: up or down
            for (const int length : bar == 1 ? second : first) {
                if (length == 0)
                    break;
                if (length > 2 || at % perBar * 2 == perBar) // a long note, or one in the middle of the bar
                    place = OnChord(place, chords[size_t(bar)]);
                theme.push_back({ at, place, length });
                at += length;
                place = std::clamp(place + way * (Below(5) == 0 ? 2 : 1), -1, 9);
                if (Below(3) == 0)
                    way = -way;
            }
        }
        const size_t half = theme.size();
        for (size_t i = 0; i < half; ++i)
            theme.push_back({ theme[i].at + 4 * perBar, theme[i].step, theme[i].length });
        theme.back().step = theme.back().step > 4 ? 7 : 0; // the nearer key note
        return theme;
    }

    // Plays a melody from this bar on, transposed by `higher` steps of the scale. Plucked notes ring a little longer.
    void Sing(const Theme& theme, Kind kind, int bar, int higher, float volume)
    {
        for (const Note& note : theme)
            Play(kind, note.step + higher, bar, float(note.at), float(note.length) * (kind == Kind::Flute ? 1 : 1.5f), volume);
    }

    /// Returns the notes of the piece, cut off after `bars` bars, so that it can be looped.
    std::vector<Tone> End(int bars)
    {
        const float length = TimeOf(bars, 0);
        std::erase_if(tones, [&](const Tone& tone) { return tone.at >= length; });
        for (Tone& tone : tones)
            tone.length = std::min(tone.length, length - tone.at);
        return std::move(tones);
    }

    float beat = 0.5f, ground = 196;
    std::span<const int, 7> scale = major;
    int perBar = 8; // eighths in a bar
    std::vector<Tone> tones;

private:
    float TimeOf(int bar, float eighth) const { return (float(bar * perBar) + eighth) * beat / 2; }

    /// Returns the note of the chord that is nearest to `step`.
    static int OnChord(int step, int chord)
    {
        for (const int away : { 0, -1, 1, -2, 2 })
            if (const int inChord = ((step + away - chord) % 7 + 7) % 7; inChord == 0 || inChord == 2 || inChord == 4)
                return step + away;
        return step;
    }

    std::minstd_rand chance_;
};

/// Composes calm music: soft chords, an accompaniment of broken chords, and two themes that alternate.
std::vector<Tone> Calm(Composer&& music, const Song* song)
{
    static constexpr Chords bright[] { { 0, 4, 5, 3 }, { 0, 5, 3, 4 }, { 0, 3, 0, 4 }, { 0, 2, 3, 4 }, { 3, 0, 4, 5 } },
        dark[] { { 0, 5, 2, 6 }, { 0, 3, 6, 2 }, { 0, 6, 5, 6 }, { 5, 6, 0, 0 } };
    // For each eighth of a bar, the note of the accompaniment in steps above the chord's root; -1 is a rest.
    static constexpr std::array<int, 8> ways[] { { 0, 2, 4, 7, 4, 2, 4, 2 }, { 0, 4, 2, 4, 0, 4, 2, 4 }, { 0, -1, 4, -1, 2, -1, 4, -1 },
        { 0, 4, 7, 9, 7, 4, 2, 4 } };
    static constexpr Kind leads[] { Kind::Flute, Kind::Pluck, Kind::Bell };
    music.perBar = music.Below(3) == 0 ? 6 : 8;
    music.beat = 0.44f + float(music.Below(6)) * 0.03f;
    music.ground = 175 * std::pow(2.f, float(music.Below(8)) / 12);
    const bool isDark = music.Below(3) == 0;
    music.scale = isDark ? minor : major;
    const Chords first = isDark ? music.OneOf(dark) : music.OneOf(bright);
    const Chords second = isDark ? music.OneOf(dark) : music.OneOf(bright);
    const std::array<int, 8>& way = music.OneOf(ways);
    const int leading = music.Below(3);
    const Kind lead = leads[leading], other = leads[(leading + 1 + music.Below(2)) % 3];
    if (song) {
        music.perBar = 8;
        music.scale = major;
        music.ground = 175;
    }
    const Theme theme = song ? song->Read(0) : music.Invent(first), answer = song ? song->Read(1) : music.Invent(second);
    const auto volume = [](Kind kind) { return kind == Kind::Flute ? 0.15f : 0.22f; };

    // An introduction of four bars, six parts of eight bars, and four bars to end.
    constexpr int bars = 56;
    const auto isSecond = [](int bar) { return (bar >= 20 && bar < 28) || (bar >= 36 && bar < 44); };
    for (int bar = 0; bar < bars; ++bar) {
        // each part of eight bars ends on the key's own chord
        const int chord = song        ? song->parts[isSecond(bar)].chords[size_t((bar + 4) % 8)]
            : bar % 8 == 3 && bar > 4 ? 0
                                      : (isSecond(bar) ? second : first)[size_t(bar % 4)];
        for (const int step : { chord - 7, chord + 2, chord + 4 })
            music.Play(Kind::Hum, step, bar, 0, float(music.perBar), 0.08f);
        for (int i = 0; i < music.perBar; ++i)
            if (way[size_t(i)] >= 0 && (bar < 52 || i % 4 == 0))
                music.Play(Kind::Pluck, chord + way[size_t(i)], bar, float(i), 3, i == 0 ? 0.13f : 0.09f);
    }
    music.Sing(theme, lead, 4, 7, volume(lead));
    music.Sing(theme, lead, 12, 7, volume(lead));
    music.Sing(theme, other, 12, 5, volume(other) * 0.5f);
    music.Sing(answer, other, 20, 7, volume(other));
    music.Sing(theme, lead, 28, 7, volume(lead));
    music.Sing(answer, lead, 36, 7, volume(lead) * 0.8f);
    music.Sing(theme, other, 44, 7, volume(other));
    music.Sing(theme, lead, 44, 0, volume(lead) * 0.6f);
    return music.End(bars);
}

/// Adds one bar of drums. For a boss there are twice as many low drums.
void Drum(Composer& music, int bar, bool isBoss, bool isLast, const std::array<int, 3>& beats)
{
    const auto drum = [&](int at) { music.Drum({ Kind::Pluck, 125, 42, 0, 0.2f, isBoss ? 0.5f : 0.75f }, bar, float(at)); };
    const auto snare = [&](int at, float volume) { music.Drum({ Kind::Noise, 2300, 900, 0, 0.13f, volume * 0.5f }, bar, float(at)); };
    for (const int at : beats)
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
        music.Drum({ Kind::Noise, 9000, 0, 0, 0.04f, i % 2 ? 0.16f : 0.1f }, bar, float(i));
}

/// Composes the music of a fight: drums, a driving bass, a theme that is repeated an octave higher, and a second theme in between.
std::vector<Tone> Fight(Composer&& music, bool isBoss, const Song* song)
{
    static constexpr Chords calls[] { { 0, 0, 5, 6 }, { 0, 5, 2, 6 }, { 0, 2, 3, 6 }, { 0, 6, 5, 6 }, { 5, 6, 0, 2 } },
        threats[] { { 0, 3, 0, 6 }, { 0, 1, 0, 6 }, { 0, 5, 3, 4 } };
    music.beat = (isBoss ? 0.35f : 0.38f) + float(music.Below(6)) * 0.012f;
    music.ground = (isBoss ? 131 : 147) * std::pow(2.f, float(music.Below(7)) / 12);
    music.scale = minor;
    const Chords first = isBoss ? music.OneOf(threats) : music.OneOf(calls), second = music.OneOf(calls);
    const Theme theme = song ? song->Read(0) : music.Invent(first), answer = song ? song->Read(1) : music.Invent(second);

    static constexpr std::array<int, 3> ways[] { { 0, 3, 4 }, { 0, 4, 5 }, { 0, 3, 6 }, { 0, 1, 4 } };
    const std::array<int, 3>& beats = isBoss ? ways[0] : music.OneOf(ways);

    constexpr int bars = 52; // six parts of eight bars, and a quiet one of four
    const auto isSecond = [](int bar) { return (bar >= 16 && bar < 24) || (bar >= 36 && bar < 44); };
    for (int bar = 0; bar < bars; ++bar) {
        const bool isEnd = bar > 36 ? bar % 8 == 3 : bar < 32 && bar % 8 == 7; // each part of eight bars ends on the key's own chord
        const int chord = song ? song->parts[isSecond(bar)].chords[size_t((bar < 32 ? bar : bar + 4) % 8)]
            : isEnd            ? 0
                               : (isSecond(bar) ? second : first)[size_t(bar % 4)];
        const bool isBreath = bar >= 32 && bar < 36;
        if (!isBreath)
            Drum(music, bar, isBoss, bar % 4 == 3, beats);
        for (int i = 0; i < 8; ++i)
            music.Play(Kind::Pluck, chord - (i % 4 == 3 ? 0 : 7), bar, float(i), 1.4f, isBreath ? 0.24f : 0.34f);
        for (const int step : { chord + 2, chord + 4 })
            music.Play(Kind::Hum, step, bar, 0, 8, 0.08f);
    }
    music.Sing(theme, Kind::Pluck, 0, 7, 0.28f);
    music.Sing(theme, Kind::Flute, 8, 14, 0.15f);
    music.Sing(answer, Kind::Pluck, 16, 7, 0.28f);
    music.Sing(theme, Kind::Pluck, 24, 7, 0.28f);
    music.Sing(answer, Kind::Flute, 36, 14, 0.15f);
    music.Sing(theme, Kind::Pluck, 44, 7, 0.24f);
    music.Sing(theme, Kind::Flute, 44, 14, 0.12f);
    return music.End(bars);
}

}

std::vector<Tone> ComposeTune(std::string_view name, Mood mood)
{
    return mood == Mood::Fight || mood == Mood::Boss ? Fight(Composer(name), mood == Mood::Boss, SongOf(name))
                                                     : Calm(Composer(name), SongOf(name));
}

}
