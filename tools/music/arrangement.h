#pragma once

#include "tools/music/score.h"

namespace music {

/// A key that is struck, with times in seconds and a strength from 0 to 1.
struct Stroke {
    size_t player; // its place in the tune's list
    char does; // what the player does in this part: tunes.abc lists the signs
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
