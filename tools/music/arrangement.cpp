#include "tools/music/arrangement.h"

#include "tools/music/instruments.h"

#include <algorithm>
#include <cmath>

namespace music {

namespace {

/// Drums of an orchestra, as keys of their channel.
enum Drum { Kettledrum = 41, Snare = 38, Tambourine = 54, Cymbal = 57 };

/// Returns the note of this name in the octave that begins with `lowest`. So chords follow each other with small steps.
int From(int lowest, int tone) { return lowest + ((tone - lowest) % 12 + 12) % 12; }

/// Who sings a part, and what the other of the two players does meanwhile: rest, follow in a second voice, or hold long notes.
enum Other { Rests, Follows, Holds };
struct Turn {
    Role singer;
    Other other;
};
using Turns = std::array<Turn, 6>;
constexpr Turns calm { { { Role::Melody, Rests }, { Role::Melody, Follows }, { Role::Second, Rests }, { Role::Melody, Holds },
    { Role::Melody, Rests }, { Role::Melody, Follows } } };
constexpr Turns fight { { { Role::Melody, Rests }, { Role::Melody, Follows }, { Role::Second, Holds }, { Role::Melody, Holds },
    { Role::Second, Rests }, { Role::Melody, Follows } } };

class Arranger {
public:
    explicit Arranger(const Tune& tune)
        : tune_(tune)
        , isFight_(!tune.drums.empty())
        , higher_(Suit(0))
        , secondHigher_(Suit(1))
        , isLow_(MeanKey() + higher_ < 68)
    {
    }

    /// Calm music has two bars before the melody, and repeats its last words at the end. Fights catch their breath in the middle.
    Arrangement Play()
    {
        const Part& first = tune_.parts.at('A');
        if (!isFight_)
            Accompany(first, 0, 2 * tune_.perBar, 0.75f);
        for (size_t i = 0; i < tune_.order.size(); ++i) {
            if (isFight_ && i == 4)
                Accompany(first, 0, first.length / 2, 0.7f, /*isBreath=*/true);
            PlayPart(tune_.parts.at(tune_.order[i]), i);
        }
        if (!isFight_) {
            Sing(Role::Melody, first, first.length / 2, 0.6f);
            Accompany(first, first.length / 2, first.length, 0.65f);
        }
        made_.length = now_ * tune_.eighth;
        return std::move(made_);
    }

private:
    /// Returns how many half tones a player adds to the melodies, so that they lie where the instrument sounds best.
    int Suit(size_t player) const { return 12 * int(std::lround((InstrumentOf(tune_.players.at(player)).middle - MeanKey()) / 12)); }

    double MeanKey() const
    {
        const std::vector<Note>& notes = tune_.parts.at('A').notes;
        double sum = 0;
        for (const Note& note : notes)
            sum += note.key;
        return sum / double(notes.size());
    }

    void Strike(Role role, double at, double length, int key, float strength)
    {
        made_.strokes.push_back({ role, (now_ + at) * tune_.eighth, length * tune_.eighth, key, strength });
    }

    void PlayPart(const Part& part, size_t time)
    {
        const Turn& turn = (isFight_ ? fight : calm)[time % 6];
        Sing(turn.singer, part, 0, time == 0 ? 0.9f : 1);
        if (turn.other == Follows)
            Follow(part, 0.4f);
        else if (turn.other == Holds)
            Hold(turn.singer == Role::Melody ? Role::Second : Role::Melody, part, 0.25f);
        if (isFight_)
            Beat(part.length);
        Accompany(part, 0, part.length, time == 0 ? 0.85f : 1);
    }

    /// Plays the melody from this eighth on. The first note of each bar is a little stronger.
    void Sing(Role role, const Part& part, int from, float strength)
    {
        const int higher = role == Role::Melody ? higher_ : secondHigher_;
        for (const Note& note : part.notes)
            if (note.at >= from)
                Strike(role, note.at - from, note.length, note.key + higher, strength * (note.at % tune_.perBar == 0 ? 1 : 0.88f));
    }

    /// Plays a second voice below the melody: the chord's next note, or in passing a third of the scale.
    void Follow(const Part& part, float strength)
    {
        for (const Note& note : part.notes) {
            const Chord& chord = part.ChordAt(note.at);
            int key = note.key - 3;
            while (chord.Has(note.key) ? !chord.Has(key) : !IsInScale(key))
                --key;
            Strike(Role::Second, note.at, note.length, key + std::min(higher_, secondHigher_), strength);
        }
    }

    /// Holds one note of each chord, as near as possible to the one before.
    void Hold(Role role, const Part& part, float strength)
    {
        int last = 67;
        for (const Chord& chord : part.chords) {
            int best = 127;
            for (int key = 60; key < 75; ++key)
                if (chord.Has(key) && std::abs(key - last) < std::abs(best - last))
                    best = key;
            last = best;
            Strike(role, chord.at, chord.length, last + std::min(higher_, secondHigher_), strength);
        }
    }

    /// Plays chords, bass and accompaniment from one eighth of a part to another, and goes on to there.
    void Accompany(const Part& part, int from, int to, float strength, bool isBreath = false)
    {
        for (int at = from; at < to; at += 1) {
            const Chord& chord = part.ChordAt(at);
            const bool isNew = at == chord.at || at % tune_.perBar == 0;
            if (isNew)
                PlayChord(chord, at - from, std::min(chord.at + chord.length, at - at % tune_.perBar + tune_.perBar) - at, strength);
            PlayBass(chord, at, at - from, isNew, strength);
            if (!isBreath)
                PlayFigure(chord, tune_.figure[size_t(at % tune_.perBar)], at - from, strength * (at % tune_.perBar == 0 ? 1 : 0.85f));
        }
        now_ += to - from;
    }

    void PlayChord(const Chord& chord, int at, int length, float strength)
    {
        for (size_t i = 0; i < 3; ++i)
            Strike(Role::Chords, at, length, From(isLow_ ? 67 : 55, chord.tones[i]), strength * (isLow_ ? 0.5f : 0.8f));
    }

    /// In fights, the bass drives on with each eighth. Else it plays the root and, in the middle of a bar, the fifth.
    void PlayBass(const Chord& chord, int eighth, int at, bool isNew, float strength)
    {
        const int root = From(36, chord.tones[0]), inBar = eighth % tune_.perBar;
        const bool isMiddle = inBar * 2 == tune_.perBar;
        if (isFight_)
            Strike(Role::Bass, at, 0.9, inBar % 4 == 3 ? root + 12 : root, strength * (isNew ? 1 : 0.8f));
        else if (isNew || (isMiddle && tune_.perBar == 8))
            Strike(Role::Bass, at, tune_.perBar == 8 ? 4 : 5, isNew ? root : From(36, chord.tones[2]), strength * (isNew ? 0.9f : 0.7f));
    }

    void PlayFigure(const Chord& chord, char sign, int at, float strength)
    {
        const int root = From(isLow_ ? 60 : 48, chord.tones[0]);
        const std::array keys { root, From(root, chord.tones[1]), From(root, chord.tones[2]), root + 12, From(root + 12, chord.tones[1]) };
        const double length = isFight_ ? 0.8 : 2;
        if (sign == 'x')
            for (const size_t i : { 1u, 2u })
                Strike(Role::Figure, at, 1, keys[i], strength * 0.8f);
        else if (sign != '.')
            Strike(Role::Figure, at, length, keys.at(size_t(sign - '1')), strength);
    }

    /// Plays the drums of a part. It begins with a cymbal, and each fourth bar ends with a roll.
    void Beat(int length)
    {
        Strike(Role::Drums, 0, 1, Cymbal, 0.5f);
        for (int at = 0; at < length; ++at) {
            const int inBar = at % tune_.perBar;
            const char sign = tune_.drums[size_t(inBar)];
            const bool isRoll = at / tune_.perBar % 4 == 3 && inBar >= tune_.perBar - 2;
            if (sign == 'k' || sign == 'b') // a kettledrum in the tune's key; they are tuned to the notes from F on
                Strike(Role::Drums, at, 1, From(Kettledrum, tune_.ground), inBar == 0 ? 0.9f : 0.7f);
            if (sign == 's' || sign == 'b' || isRoll)
                Strike(Role::Drums, at, 1, Snare, isRoll ? 0.45f : 0.55f);
            if (isRoll)
                Strike(Role::Drums, at + 0.5, 1, Snare, 0.35f);
            Strike(Role::Drums, at, 1, Tambourine, at % 2 == 0 ? 0.18f : 0.28f);
        }
    }

    bool IsInScale(int key) const { return std::ranges::count(tune_.scale, ((key - tune_.ground) % 12 + 12) % 12) > 0; }

    const Tune& tune_;
    const bool isFight_;
    const int higher_, secondHigher_; // for the melody's player and the second one
    const bool isLow_; // the melody is, so that chords and accompaniment lie above it
    Arrangement made_;
    int now_ = 0; // the eighth at which the next bar begins
};

}

Arrangement Arrange(const Tune& tune) { return Arranger(tune).Play(); }

}
