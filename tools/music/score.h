#pragma once

#include <algorithm>
#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

/// Music as composers write it. Times count sixteenths, keys are those of MIDI: 60 is the middle C.
namespace music {

struct Note {
    int at, length, key;
};

struct Chord {
    int at, length;
    std::vector<int> tones; // the root, the third, the fifth and perhaps the seventh, as keys from 0 to 11
    int bass; // the lowest note, from 0 to 11

    bool Has(int key) const;
};

/// A melody with its chords.
struct Part {
    std::vector<Note> notes; // those of an upbeat begin before 0
    std::vector<Chord> chords;
    std::map<std::string, std::string> patterns; // of the accompaniment, by their names, with a sign for each eighth
    int length = 0;

    const Chord& ChordAt(int at) const;
    int Upbeat() const { return notes.empty() ? 0 : std::max(0, -notes.front().at); }
};

struct Player {
    std::string instrument;
    std::string does; // a sign for each part of the tune's order
};

struct Tune {
    std::string name;
    std::string order; // of the parts, such as "AABA"
    std::string volume; // of each part of the order, from 1 to 9
    std::vector<Player> players;
    std::map<std::string, std::string> patterns; // for all parts that have no others
    int perBar = 16; // sixteenths in a bar
    bool ends = false; // another piece follows, so it slows down and rings out instead of ringing on at its own beginning
    bool isSignal = false; // it tells a player something, such as a victory, and isn't music for a scene
    double sixteenth = 0.125; // its length in seconds
    int ground = 0; // the key's own note, from 0 to 11
    std::array<int, 7> scale {}; // in half tones above `ground`
    std::map<char, Part> parts;

    bool IsFight() const { return patterns.contains("beat"); }
};

/// Reads tunes in ABC notation. tunes.abc explains the instructions that are the game's own. Throws if a bar is too long or too short.
std::vector<Tune> ReadTunes(std::string_view text);

}
