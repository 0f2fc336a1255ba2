#pragma once

#include "platform/text/library.h"

namespace audio {

/// One stroke of a sound that the program makes: `bell 880 at=0.1 length=0.5 volume=0.6`.
struct Tone {
    enum class Kind : uint8_t { Bell, Pluck, Flute, Hum, Noise };

    Kind kind = Kind::Bell;
    float pitch = 440; // in Hz, or of the filter that noise passes
    float to = 0; // glides there; 0 keeps the pitch
    float at = 0;
    float length = 0.2f;
    float volume = 1;
};

/// What sounds under one name. Of several takes one is chosen by chance each time. Texts describe it:
///
///     sound Click2 bus=UI volume=0.5
///       take
///         pluck 900 length=0.05
///
/// or as a recording of an asset pack: `take file=audio/ui/click`. A sound that is named like one needs no text.
struct Sound {
    struct Take {
        std::string file;
        std::vector<Tone> tones;
        float Length() const;
    };

    static constexpr std::string_view kind = "sound";
    Sound() = default;
    explicit Sound(const text::Line& line);
    void Check() const { }

    std::string bus;
    float volume = 1;
    int32_t voices = 8; // at once; the oldest gives way
    bool isTune = false; // a piece of music without a recording: made up from its name
    std::vector<Take> takes;
};

extern text::Library<Sound> sounds;

/// The sound of that name; one that nobody described gets a short signal of its own.
const Sound& FindSound(const std::string& name);
/// The same for music: a whole piece.
const Sound& FindTune(const std::string& name);

/// Samples at 44,100 Hz, left and right by turns.
using Samples = std::vector<int16_t>;
constexpr int Rate = 44100;
Samples Render(const std::vector<Tone>& tones);
/// A quiet piece that can be played again and again; each name has its own.
std::vector<Tone> ComposeTune(std::string_view name);

}
