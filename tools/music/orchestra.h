#pragma once

#include "tools/music/arrangement.h"
#include "tools/music/instruments.h"

#include <fluidsynth.h>

#include <memory>

namespace music {

/// Plays arrangements with recorded instruments.
class Orchestra {
public:
    /// `bank` is a file of instruments in the General MIDI order.
    explicit Orchestra(const std::string& bank);

    /// Returns a piece as an Ogg Vorbis file that can be repeated without a gap.
    std::string Play(const Tune& tune);

private:
    double DelayOf(int key, const Instrument& instrument);
    std::vector<float> PlayAlone(std::vector<Stroke> strokes, const Instrument& instrument, size_t length);

    std::unique_ptr<fluid_settings_t, void (*)(fluid_settings_t*)> settings_;
    std::unique_ptr<fluid_synth_t, void (*)(fluid_synth_t*)> synth_ { nullptr, delete_fluid_synth };
};

}
