#include "assets/loading/loadmanager.h"
#include "platform/audio/mixer.h"
#include "platform/story/sequence.h"
#include "platform/world.h"

// Commands for the sounds of sequences, such as voices. Their asset packs are loaded when they are needed.

namespace command {

/// Plays a sound from a pack. The command's parameters come in the order of the class hierarchy: first the clip, then its source, then
/// volume and pitch.
class SoundCommand : public Command {
public:
    void OnStart() override
    {
        if (!pack.empty() && !clip.empty())
            Run(Play());
    }

    std::string pack, clip, bus;

protected:
    virtual bool Waits() const { return false; }
    virtual audio::How How() const = 0;
    /// Returns the object from which the sound is heard, or null if it has no position.
    virtual Ref<GameObject> Source() const { return nullptr; }

private:
    Routine Play()
    {
        co_await LoadManager::LoadAssetBundle(
            pack, /*runInBackground=*/true); // if the pack is missing, the story continues without the sound
        audio::Mixer& mixer = In().world.Get<audio::Mixer>();
        const audio::Voice voice = mixer.Play(clip, How());
        if (Waits())
            co_await Until([&mixer, voice] { return !mixer.IsPlaying(voice); });
    }
};

class PlacedSound : public SoundCommand {
public:
    std::string subject;

protected:
    Ref<GameObject> Source() const override { return Subject(subject); }
};

/// Adds the volume, the pitch and the delay to a command for sounds.
template <class Base>
class Tuned : public Base {
public:
    std::string key, variation; // have no effect, as the sound's own description contains this
    float volume = 1, pitch = 1;
    double delay = 0;
    bool destroyOnLoad = true;

protected:
    /// Sounds without a bus use the bus "Plot", since all others are silent during a plot.
    audio::How How() const override
    {
        return {
            .bus = this->bus.empty() ? "Plot" : this->bus, .volume = volume, .pitch = pitch, .delay = delay, .follows = this->Source()
        };
    }
};
using TunedSound = Tuned<SoundCommand>;
using TunedPlacedSound = Tuned<PlacedSound>;

/// A sound without a position.
class MLPAudioClip2D : public TunedSound { };

class MLPAudioClip2DWait : public TunedSound {
    bool Waits() const override { return true; }
};

/// A sound that is heard from the position of an object.
class MLPAudioClip3D : public TunedPlacedSound { };

class MLPAudioClip3DWait : public TunedPlacedSound {
    bool Waits() const override { return true; }
};

}

DESCRIBE(command::SoundCommand, pack, clip, bus)
DESCRIBE(command::PlacedSound, subject)
DESCRIBE(command::TunedSound, key, volume, pitch, delay, variation, destroyOnLoad)
DESCRIBE(command::TunedPlacedSound, key, volume, pitch, delay, variation, destroyOnLoad)
DESCRIBE(command::MLPAudioClip2D)
DESCRIBE(command::MLPAudioClip2DWait)
DESCRIBE(command::MLPAudioClip3D)
DESCRIBE(command::MLPAudioClip3DWait)
