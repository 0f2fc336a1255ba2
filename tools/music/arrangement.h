#pragma once

#include "tools/music/score.h"

namespace music {

/// Who plays a note.
enum class Role { Melody, Second, Figure, Chords, Bass, Drums };

/// A key that is struck, with times in seconds and a strength from 0 to 1.
struct Stroke {
    Role role;
    double at, length;
    int key;
    float strength;
};

/// A piece for all its players. It can be repeated without a pause.
struct Arrangement {
    std::vector<Stroke> strokes;
    double length = 0;
};

Arrangement Arrange(const Tune& tune);

}
