#pragma once

#include <string_view>

namespace music {

struct Instrument {
    int program; // its number in the General MIDI order, from 0
    int middle; // the key around which its melodies sound best
    bool swells = false; // a long note can grow and fade
};

/// Returns the instrument of this name. Throws if there is none.
const Instrument& InstrumentOf(std::string_view name);

}
