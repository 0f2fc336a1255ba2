#include "tools/music/arrangement.h"

#include "tools/music/instruments.h"

#include <cmath>

namespace music {

namespace {

/// Strokes of an orchestra's drums, by their signs in a pattern.
struct Drum {
    char sign;
    int key;
    float strength;
    double later = 0; // in sixteenths
};
constexpr int kettledrum = 41, cymbal = 57; // the lowest kettledrum
constexpr Drum drums[] {
    { 'k', kettledrum, 0.8f },
    { 's', 38, 0.55f },
    { 'b', kettledrum, 0.8f },
    { 'b', 38, 0.55f },
    { 'r', 38, 0.4f },
    { 'r', 38, 0.3f, 1 },
    { 'd', 36, 0.9f },
    { 't', 54, 0.4f },
    { 'T', 54, 0.4f },
    { 'T', 54, 0.25f, 1 },
    { 'c', 39, 0.6f },
    { 'C', 39, 0.6f },
    { 'C', 39, 0.45f, 1 },
};

/// Returns the note of this name in the octave that begins with `lowest`. So chords follow each other with small steps.
int From(int lowest, int tone) { return lowest + ((tone - lowest) % 12 + 12) % 12; }

class Arranger {
public:
    explicit Arranger(const Tune& tune)
        : tune_(tune)
    {
        double sum = 0, count = 0;
        for (const auto& [name, part] : tune.parts)
            for (const Note& note : part.notes)
                sum += note.key * note.length, count += note.length;
        middle_ = sum / count;
    }

    Arrangement Play()
    {
        for (; time_ < tune_.order.size(); ++time_) {
            part_ = &tune_.parts.at(tune_.order[time_]);
            const auto singer = std::ranges::find_if(tune_.players, [&](const Player& each) { return each.does.at(time_) == 'm'; });
            higher_ = singer == tune_.players.end() ? 0 : Suit(*singer);
            isLow_ = middle_ + higher_ < 68;
            for (player_ = 0; player_ < tune_.players.size(); ++player_)
                PlayPart();
            now_ += part_->length;
        }
        made_.length = now_ * tune_.sixteenth;
        for (Stroke& stroke : made_.strokes)
            if (stroke.at < 0)
                stroke.at += made_.length; // the upbeat to the first part is heard before it is repeated
        if (tune_.ends && !tune_.isSignal)
            SlowDown();
        return std::move(made_);
    }

private:
    /// Returns how many half tones a player adds to the melodies, so that they lie where the instrument sounds best.
    int Suit(const Player& player) const { return 12 * int(std::lround((InstrumentOf(player.instrument).middle - middle_) / 12)); }

    /// Returns what a pattern of the present part says at this time.
    char SignAt(const char* pattern, int at) const
    {
        const std::string& signs = part_->patterns.at(pattern);
        return signs[size_t(at / 2) % signs.size()];
    }

    /// The accompaniment is a little stronger at the beginning of each bar.
    float Accent(int at) const { return at % tune_.perBar == 0 ? 0.9f : 0.75f; }

    /// Returns how loud the orchestra is at this time of the part. Towards its end, it approaches the volume of the next one.
    float Volume(double at) const
    {
        const auto of = [&](size_t time) { return 0.4f + 0.6f * float(tune_.volume.at(time) - '0') / 9; };
        const float now = of(time_), next = time_ + 1 < tune_.order.size() ? of(time_ + 1) : now;
        return now + (next - now) * std::max(0.f, float(at) / float(part_->length) * 4 - 3) * 0.6f;
    }

    void Strike(double at, double length, int key, float strength)
    {
        made_.strokes.push_back({ player_, tune_.players[player_].does[time_], (now_ + at) * tune_.sixteenth, length * tune_.sixteenth, key,
            std::min(1.f, strength * Volume(at)) });
    }

    /// Plays what `does` says, a letter for each part of the tune. Keys are those of MIDI, in which 60 is the middle C.
    void PlayPart()
    {
        const Player& player = tune_.players[player_];
        const int middle = InstrumentOf(player.instrument).middle;
        switch (player.does.at(time_)) {
        case 'm': return Sing(*part_, Suit(player));
        case 'o': return Sing(*part_, higher_ + 12);
        case 'c': return Sing(tune_.parts.at(char(std::tolower(tune_.order[time_]))), Suit(player));
        case 's': return Follow(std::min(Suit(player), higher_));
        case 'h': return Hold(std::min(middle, 67));
        case 'k': return PlayChords();
        case 'f': return PlayFigure(isLow_ || middle > 70 ? 60 : 48);
        case 'b': return PlayBass();
        case 'd': return Beat("beat", /*isMain=*/true);
        case 'p': return Beat("hand", /*isMain=*/false);
        default: return;
        }
    }

    /// Plays a melody. The first note of each bar is a little stronger, and so are high ones. It leaves room for the next part's upbeat.
    void Sing(const Part& part, int higher)
    {
        const Part& next = tune_.parts.at(tune_.order[(time_ + 1) % tune_.order.size()]);
        for (const Note& note : part.notes)
            if (const int length = std::min(note.length, part_->length - next.Upbeat() - note.at); length > 0)
                Strike(note.at, length, note.key + higher, float((note.at % tune_.perBar == 0 ? 0.9 : 0.8) + 0.012 * (note.key - middle_)));
    }

    /// Plays a second voice below the melody: the chord's next note, or in passing a third of the scale.
    void Follow(int higher)
    {
        for (const Note& note : part_->notes) {
            const Chord& chord = part_->ChordAt(note.at);
            const bool isPassing = !chord.Has(note.key) && note.length <= 2;
            int key = note.key - 3;
            while (isPassing ? !IsInScale(key) : !chord.Has(key))
                --key;
            Strike(note.at, note.length, key + higher, 0.8f);
        }
    }

    /// Holds one note of each chord around this key, as near as possible to the one before.
    void Hold(int middle)
    {
        int last = middle;
        for (const Chord& chord : part_->chords) {
            int best = 127;
            for (int key = middle - 7; key < middle + 8; ++key)
                if (chord.Has(key) && std::abs(key - last) < std::abs(best - last))
                    best = key;
            last = best;
            Strike(chord.at, chord.length, last, 0.8f);
        }
    }

    void PlayChords()
    {
        for (const Chord& chord : part_->chords)
            for (size_t i = 0; i < 3; ++i)
                Strike(chord.at, chord.length, From(isLow_ ? 67 : 55, chord.tones[i]), 0.8f);
    }

    /// Plays a pattern of the chords' notes: 1 is the chord's lowest, 6 its highest, x three at once, and a dot none. The roots lie in the
    /// octave that begins with `lowest`. Single notes sound on for a quarter, except in fights.
    void PlayFigure(int lowest)
    {
        for (int at = 0; at < part_->length; at += 2) {
            const char sign = SignAt("figure", at);
            const std::vector<int>& tones = part_->ChordAt(at).tones;
            const int root = From(lowest, tones[0]), fifth = From(root, tones[2]);
            const std::array keys { root, From(root, tones[1]), fifth, root + 12, From(root + 12, tones[1]), fifth + 12 };
            if (sign == 'x')
                for (const size_t i : { 1u, 2u, 3u })
                    Strike(at, 1.6, keys[i], Accent(at) * 0.8f);
            else if (sign != '.')
                Strike(at, tune_.IsFight() ? 1.6 : 4, keys.at(size_t(sign - '1')), Accent(at));
        }
    }

    /// Plays a pattern of single notes: 1 is the chord's lowest, 5 its fifth, 8 an octave above the lowest, and a dot lets the last one go
    /// on. Each chord begins with its lowest note, whatever the pattern says.
    void PlayBass()
    {
        for (int at = 0; at < part_->length; at += 2) {
            const Chord& chord = part_->ChordAt(at);
            const char sign = at == chord.at ? '1' : SignAt("bass", at);
            if (sign == '.')
                continue;
            int end = at + 2;
            while (end < chord.at + chord.length && SignAt("bass", end) == '.')
                end += 2;
            const int lowest = From(36, chord.bass);
            const int key = sign == '8' ? lowest + 12 : sign == '5' ? From(lowest, chord.tones[2]) : lowest;
            Strike(at, (end - at) * (tune_.IsFight() ? 0.75 : 0.95), key, Accent(at));
        }
    }

    /// Plays drums. In fights, a part that is louder than the one before begins with a cymbal, and each fourth bar ends with a roll.
    void Beat(const char* pattern, bool isMain)
    {
        if (isMain && (time_ == 0 || tune_.volume[time_] > tune_.volume[time_ - 1]))
            Strike(0, 2, cymbal, 0.6f);
        for (int at = 0; at < part_->length; at += 2) {
            const bool isRoll = isMain && (at + 4) % (4 * tune_.perBar) < 4;
            const char sign = isRoll ? 'r' : SignAt(pattern, at);
            for (const Drum& drum : drums)
                if (drum.sign == sign)
                    Strike(at + drum.later, 2, drum.key == kettledrum ? KettledrumAt(at) : drum.key,
                        drum.strength * (at % tune_.perBar == 0 ? 1 : 0.85f));
        }
    }

    /// Returns the kettledrum that suits the chord: one is tuned to the tune's own note, and one to its fifth.
    int KettledrumAt(int at) const
    {
        const Chord& chord = part_->ChordAt(at);
        const int fifth = tune_.ground + 7;
        return From(kettledrum, chord.Has(fifth) && !chord.Has(tune_.ground) ? fifth : tune_.ground);
    }

    /// Plays the last two bars ever slower.
    void SlowDown()
    {
        const double from = made_.length - 2 * tune_.perBar * tune_.sixteenth;
        const auto slow = [&](double at) { return at + std::pow(std::max(0., at - from), 2) * 0.06; };
        for (Stroke& stroke : made_.strokes) {
            const double end = slow(stroke.at + stroke.length);
            stroke.at = slow(stroke.at);
            stroke.length = end - stroke.at;
        }
        made_.length = slow(made_.length);
    }

    bool IsInScale(int key) const { return std::ranges::count(tune_.scale, ((key - tune_.ground) % 12 + 12) % 12) > 0; }

    const Tune& tune_;
    Arrangement made_;
    double middle_ = 0; // the mean key of the melodies
    const Part* part_ = nullptr; // the present one
    size_t time_ = 0; // its place in the tune's order
    int higher_ = 0; // how many half tones its first singer adds to the melody
    bool isLow_ = false; // the melody is, so that chords and accompaniment lie above it
    size_t player_ = 0; // the present one
    int now_ = 0; // the sixteenth at which the present part begins
};

}

Arrangement Arrange(const Tune& tune) { return Arranger(tune).Play(); }

}
