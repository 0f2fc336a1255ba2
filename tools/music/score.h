#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

/// Music as composers write it. Times count eighths, keys are those of MIDI: 60 is the middle C.
namespace music {

struct Note {
    int at, length, key;
};

struct Chord {
    int at, length;
    std::vector<int> tones; // the root, the third, the fifth and perhaps the seventh, as keys from 0 to 11

    bool Has(int key) const;
};

/// A melody with its chords.
struct Part {
    std::vector<Note> notes;
    std::vector<Chord> chords;
    int length = 0;

    const Chord& ChordAt(int eighth) const;
};

struct Tune {
    std::string name;
    std::string order; // of the parts, such as "AABA"
    std::vector<std::string> players; // of the melody, the second voice, the accompaniment, the chords and the bass
    std::string figure, drums; // what the accompaniment and the drums play in each bar
    int perBar = 8; // eighths in a bar
    double eighth = 0.25; // its length in seconds
    int ground = 0; // the key's own note, from 0 to 11
    std::array<int, 7> scale {}; // in half tones above `ground`
    std::map<char, Part> parts;
};

/// Reads tunes in ABC notation. tunes.abc explains the instructions that are the game's own. Throws if a bar is too long or too short.
std::vector<Tune> ReadTunes(std::string_view text);

}
