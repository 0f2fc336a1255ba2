#include "tools/music/score.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>
#include <utility>

namespace music {

namespace {

constexpr std::string_view letters = "CDEFGAB";
constexpr std::array<int, 7> major { 0, 2, 4, 5, 7, 9, 11 };

int Within(int key, int count = 12) { return (key % count + count) % count; }

/// Reads the name of a note, such as `F#` or `Bb`, and removes it from the text.
int TakeNote(std::string_view& text)
{
    const size_t letter = text.empty() ? letters.npos : letters.find(text[0]);
    if (letter == letters.npos)
        throw std::runtime_error("there is no note " + std::string(text));
    text.remove_prefix(1);
    const int change = text.starts_with('#') ? 1 : text.starts_with('b') ? -1 : 0;
    text.remove_prefix(change == 0 ? 0 : 1);
    return Within(major[letter] + change);
}

/// Reads a chord such as `F#m`, `G7` or `C/E`, which begins at this time. It consists of the root and the notes 4 (with an `m`, 3)
/// and 7 half tones above it. A `7` adds the note 10 half tones above it.
Chord ReadChord(std::string_view name, int at)
{
    const int root = TakeNote(name);
    const size_t slash = name.find('/');
    const std::string_view kind = name.substr(0, slash);
    Chord chord { at, 0, { root, Within(root + (kind.starts_with('m') ? 3 : 4)), Within(root + 7) }, root };
    if (kind.ends_with('7'))
        chord.tones.push_back(Within(root + 10));
    if (slash != name.npos)
        name.remove_prefix(slash + 1), chord.bass = TakeNote(name);
    return chord;
}

/// Reads the melody of one part.
class Reader {
public:
    Reader(const Tune& tune, const std::array<int, 7>& signs, Part& to)
        : tune_(tune)
        , signs_(signs)
        , part_(to)
    {
    }

    void Read(std::string_view line)
    {
        while (!line.empty()) {
            const char sign = line[0];
            if (std::string_view("\"|- ").find(sign) == std::string_view::npos) {
                ReadNote(line);
                continue;
            }
            if (sign == '"')
                TakeChord(line);
            else if (sign == '|')
                EndBar();
            else if (sign == '-')
                isTied_ = true;
            line.remove_prefix(1);
        }
    }

private:
    // Leaves the closing quotation mark to the caller.
    void TakeChord(std::string_view& line)
    {
        const size_t end = line.find('"', 1);
        part_.chords.push_back(ReadChord(line.substr(1, end - 1), part_.length));
        line.remove_prefix(end);
    }

    /// A part may begin with an upbeat, a shorter bar that is played during the part before.
    void EndBar()
    {
        if (part_.length < tune_.perBar) {
            for (Note& note : part_.notes)
                note.at -= part_.length;
            part_.length = 0;
        }
        if (part_.length % tune_.perBar != 0)
            throw std::runtime_error(tune_.name + ": a bar ends at sixteenth " + std::to_string(part_.length));
        changes_.clear();
    }

    /// Reads a note such as `^c'3/2`: a sharp, the letter, an octave higher, three halves of an eighth.
    void ReadNote(std::string_view& line)
    {
        const int sharps = Take(line, '^'), flats = Take(line, '_'), naturals = Take(line, '=');
        const char name = line.empty() ? ' ' : line[0];
        line.remove_prefix(std::min<size_t>(1, line.size()));
        const int octave = (name >= 'a' ? 6 : 5) + Take(line, '\'') - Take(line, ',');
        const int length = TakeLength(line);
        const size_t letter = letters.find(char(std::toupper(name)));
        if (letter != letters.npos) {
            const int plain = octave * 12 + major[letter];
            if (sharps + flats + naturals > 0)
                changes_[plain] = sharps - flats;
            const auto change = changes_.find(plain);
            const int key = plain + (change == changes_.end() ? signs_[letter] : change->second);
            if (std::exchange(isTied_, false))
                part_.notes.back().length += length;
            else
                part_.notes.push_back({ part_.length, length, key });
        } else if (name != 'z') {
            throw std::runtime_error(tune_.name + ": there is no note " + name);
        }
        part_.length += length;
    }

    // Removes this sign from the beginning of the line, and returns how often it stood there.
    static int Take(std::string_view& line, char sign)
    {
        const size_t count = std::min(line.find_first_not_of(sign), line.size());
        line.remove_prefix(count);
        return int(count);
    }

    static int TakeNumber(std::string_view& line)
    {
        int number = 0;
        for (; !line.empty() && std::isdigit(line[0]); line.remove_prefix(1))
            number = number * 10 + line[0] - '0';
        return number;
    }

    // Removes a length such as `3`, `3/2` or `/`, and returns how many sixteenths it means.
    static int TakeLength(std::string_view& line)
    {
        const int eighths = std::max(TakeNumber(line), 1);
        return Take(line, '/') > 0 ? eighths * 2 / std::max(TakeNumber(line), 2) : eighths * 2;
    }

    const Tune& tune_;
    const std::array<int, 7>& signs_; // how much the key raises each letter
    Part& part_;
    std::map<int, int> changes_; // by key; a sharp or flat holds until the bar ends
    bool isTied_ = false; // the next note prolongs the last one
};

/// Reads a key such as `Dm` or `FLyd`. Returns how many half tones it raises each letter.
std::array<int, 7> ReadKey(std::string_view text, Tune& tune)
{
    static const std::map<std::string_view, int> modes { { "", 0 }, { "Dor", 1 }, { "Phr", 2 }, { "Lyd", 3 }, { "m", 5 } };
    const size_t letter = letters.find(text[0]);
    tune.ground = TakeNote(text);
    const int mode = modes.at(text);
    std::array<int, 7> signs {};
    for (int i = 0; i < 7; ++i) {
        tune.scale[size_t(i)] = Within(major[size_t(mode + i) % 7] - major[size_t(mode)]);
        const size_t each = (letter + size_t(i)) % 7;
        signs[each] = Within(tune.ground + tune.scale[size_t(i)] - major[each] + 6) - 6;
    }
    return signs;
}

/// Reads an instruction for a whole tune, or for one of its parts: a pattern such as `figure 13454353`, or what a player does.
void ReadInstruction(const std::string& text, Tune& tune, char part)
{
    std::istringstream words(text);
    std::string word, value;
    words >> word >> value;
    if (word == "figure" || word == "bass" || word == "beat" || word == "hand")
        (part ? tune.parts[part].patterns : tune.patterns)[word] = value;
    else if (word == "volume")
        tune.volume = value;
    else if (word == "ends")
        tune.ends = true;
    else if (word == "signal")
        tune.ends = tune.isSignal = true;
    else
        tune.players.push_back({ word, value });
}

/// Reads a speed such as `1/4=92`: how many of these notes a minute has.
double SixteenthOf(const std::string& speed)
{
    const double sixteenths = speed.starts_with("3/8") ? 6 : 4;
    return 60 / std::stod(speed.substr(speed.find('=') + 1)) / sixteenths;
}

/// Chords last until the next one.
void Finish(Part& part)
{
    for (size_t i = 0; i < part.chords.size(); ++i)
        part.chords[i].length = (i + 1 < part.chords.size() ? part.chords[i + 1].at : part.length) - part.chords[i].at;
}

}

bool Chord::Has(int key) const { return std::ranges::count(tones, Within(key)) > 0; }

const Chord& Part::ChordAt(int at) const
{
    return *std::ranges::find_if(chords, [=](const Chord& chord) { return at < chord.at + chord.length; });
}

std::vector<Tune> ReadTunes(std::string_view text)
{
    std::vector<Tune> tunes;
    std::array<int, 7> signs {};
    char part = 0;
    std::istringstream lines { std::string(text) };
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line[0] == '%')
            continue;
        const std::string value = line.substr(std::min<size_t>(2, line.size()));
        const char field = line.size() > 1 && line[1] == ':' ? line[0] : ' ';
        if (field == 'X')
            tunes.emplace_back(), part = 0;
        Tune& tune = tunes.back();
        switch (field) {
        case 'T': tune.name = value; break;
        case 'M': tune.perBar = (value[0] - '0') * 16 / (value[2] - '0'); break;
        case 'Q': tune.sixteenth = SixteenthOf(value); break;
        case 'I': ReadInstruction(value, tune, part); break;
        case 'K': signs = ReadKey(value, tune); break;
        case 'P':
            if (tune.order.empty())
                tune.order = value;
            else
                tune.parts[part = value[0]].patterns = tune.patterns;
            break;
        case ' ':
            Reader(tune, signs, tune.parts[part]).Read(line);
            Finish(tune.parts[part]);
            break;
        default: break;
        }
    }
    return tunes;
}

}
