#pragma once

#include "platform/text/library.h"

namespace audio {

/// One synthesised note of a sound: `bell 880 at=0.1 length=0.5 volume=0.6`.
struct Tone {
    enum class Kind : uint8_t { Bell, Pluck, Flute, Hum, Noise };

    Kind kind = Kind::Bell;
    float pitch = 440; // in Hz; for noise, the frequency of its filter
    float to = 0; // the pitch at the end of a glide; 0 keeps `pitch`
    float at = 0;
    float length = 0.2f;
    float volume = 1;
};

/// What a piece of music is for.
enum class Mood : uint8_t { None, Calm, Fight, Boss };

/// A named sound. If it has several takes, one is chosen at random each time. Content texts describe it:
///
///     sound Click2 bus=UI volume=0.5 ducking=0.4
///       take
///         pluck 900 length=0.05
///
/// or name a recording in an asset pack: `take file=audio/ui/click`. If a recording has the sound's own name, no text is needed.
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
    float ducking = 0; // how much quieter music gets while this is heard, from 0 to 1
    int32_t voices = 8; // how many of these may play at once; a further one stops the oldest
    Mood tune = Mood::None; // for music without a recording: the mood in which it is composed from its name
    std::vector<Take> takes;
};

extern text::Library<Sound> sounds;

/// Returns the sound of that name. If no text describes it, returns a short signal that is derived from the name.
const Sound& FindSound(const std::string& name);
/// Returns the piece of music of that name.
const Sound& FindTune(const std::string& name);

/// Samples at 44,100 Hz, with left and right channel interleaved.
using Samples = std::vector<int16_t>;
constexpr int Rate = 44100;
Samples Render(const std::vector<Tone>& tones);
/// Composes a quiet piece of music that can be looped. Each name gives another piece.
std::vector<Tone> ComposeTune(std::string_view name, Mood mood);

}
