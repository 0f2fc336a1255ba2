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

/// A named sound. If it has several takes, one is chosen at random each time. Content texts describe it:
///
///     sound Click2 bus=UI volume=0.5 ducking=0.4
///       take
///         pluck 900 length=0.05
///
/// or name a recording in an asset pack: `take file=audio/ui/click`. Those of the pack `music` are music.
struct Sound {
    struct Take {
        std::string file;
        std::vector<Tone> tones;
        float Length() const; // 0 for a recording, whose length is only known when it is loaded
    };

    static constexpr std::string_view kind = "sound";
    Sound() = default;
    explicit Sound(const text::Line& line);
    void Check() const { }
    bool IsMusic() const { return takes[0].file.starts_with("music/"); }

    std::string bus;
    float volume = 1;
    float ducking = 0; // how much quieter music gets while this is heard, from 0 to 1
    int32_t voices = 8; // how many of these may play at once; a further one stops the softest
    std::vector<Take> takes;
};

extern text::Library<Sound> sounds;

/// Returns the sound of that name. If no text describes it, returns a short signal that is derived from the name.
const Sound& FindSound(const std::string& name);
/// Returns the piece of music of that name. If no text describes it, it is the recording `music/NAME`.
const Sound& FindTune(const std::string& name);

/// Samples at 44,100 Hz, with left and right channel interleaved.
using Samples = std::vector<int16_t>;
constexpr int Rate = 44100;
/// Returns the samples of a sound as it is heard in a room.
Samples Render(const std::vector<Tone>& tones);

}
