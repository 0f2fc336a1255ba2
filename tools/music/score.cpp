#include "tools/music/score.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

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

/// Returns the tones of a chord such as `F#m` or `G7`.
std::vector<int> TonesOf(std::string_view name)
{
    const int root = TakeNote(name);
    const bool isMinor = name.starts_with('m');
    std::vector<int> tones { root, Within(root + (isMinor ? 3 : 4)), Within(root + 7) };
    if (name.ends_with('7'))
        tones.push_back(Within(root + 10));
    return tones;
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
            if (std::string_view("\"| ").find(sign) == std::string_view::npos) {
                ReadNote(line);
                continue;
            }
            if (sign == '"')
                ReadChord(line);
            else if (sign == '|')
                EndBar();
            line.remove_prefix(1);
        }
    }

private:
    // Leaves the closing quotation mark to the caller.
    void ReadChord(std::string_view& line)
    {
        const size_t end = line.find('"', 1);
        part_.chords.push_back({ part_.length, 0, TonesOf(line.substr(1, end - 1)) });
        line.remove_prefix(end);
    }

    void EndBar()
    {
        if (part_.length % tune_.perBar != 0)
            throw std::runtime_error(tune_.name + ": a bar ends at eighth " + std::to_string(part_.length));
        changes_.clear();
    }

    /// Reads a note such as `^c'2`: a sharp, the letter, an octave higher, two eighths.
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
            part_.notes.push_back({ part_.length, length, plain + (change == changes_.end() ? signs_[letter] : change->second) });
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

    static int TakeLength(std::string_view& line)
    {
        int length = 0;
        for (; !line.empty() && std::isdigit(line[0]); line.remove_prefix(1))
            length = length * 10 + line[0] - '0';
        return std::max(length, 1);
    }

    const Tune& tune_;
    const std::array<int, 7>& signs_; // how much the key raises each letter
    Part& part_;
    std::map<int, int> changes_; // by key; a sharp or flat holds until the bar ends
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

/// Reads an instruction such as `figure 13454353`.
void ReadInstruction(const std::string& text, Tune& tune)
{
    std::istringstream words(text);
    std::string word;
    words >> word;
    if (word == "players")
        while (words >> word)
            tune.players.push_back(word);
    else
        words >> (word == "figure" ? tune.figure : tune.drums);
}

/// Reads a speed such as `1/4=92`: how many of these notes a minute has.
double EighthOf(const std::string& speed)
{
    const double eighths = speed.starts_with("3/8") ? 3 : 2;
    return 60 / std::stod(speed.substr(speed.find('=') + 1)) / eighths;
}

/// Chords last until the next one.
void Finish(Part& part)
{
    for (size_t i = 0; i < part.chords.size(); ++i)
        part.chords[i].length = (i + 1 < part.chords.size() ? part.chords[i + 1].at : part.length) - part.chords[i].at;
}

}

bool Chord::Has(int key) const { return std::ranges::count(tones, Within(key)) > 0; }

const Chord& Part::ChordAt(int eighth) const
{
    return *std::ranges::find_if(chords, [=](const Chord& chord) { return eighth < chord.at + chord.length; });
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
        case 'M': tune.perBar = value == "4/4" ? 8 : 6; break;
        case 'Q': tune.eighth = EighthOf(value); break;
        case 'I': ReadInstruction(value, tune); break;
        case 'K': signs = ReadKey(value, tune), part = 'A'; break;
        case 'P': (part ? part = value[0] : (tune.order = value)[0]); break;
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
